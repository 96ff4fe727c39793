/*
 * Works out which default rights a role has on a page by joining the lists of its access, from the
 * role's own level downwards. The union of all lists, which `fieldsOf` takes from the highest
 * role, tells which rights the page knows at all.
 */
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { PageAccess } from './page.ts';

/** The administrators' rights that technical help gets too. */
const TECH_HELP_FIELDS: readonly RightsField[] = ['VIEW', 'EDIT', 'FILTERS', 'STATS', 'PREVIEW', 'DOWNLOAD'];

/** What a role may do on a page at first; administrators change it afterwards. */
export function firstRights(role: string, access: PageAccess): ReadonlySet<RightsField> {
  const { platform = [], admin = [], member = [], external = [], guest = [] } = access;
  const administrators = [...admin, ...member, ...external, ...guest];
  switch (role) {
    case 'SUPER_ADMIN':
    case 'SUB_ADMIN':
      return new Set([...platform, ...administrators]);
    case 'TECH_HELP':
      // The filter also applies to the platform's rights, so a right outside the list is dropped
      // wherever it was declared.
      return new Set([...platform, ...administrators].filter((field) => TECH_HELP_FIELDS.includes(field)));
    case 'ADMIN':
    case 'ENTERPRISE_ADMIN':
      return new Set(administrators);
    case 'ENTERPRISE_END_USER':
      return new Set([...member, ...external, ...guest]);
    case 'ENTERPRISE_EXTERNAL_USER':
      return new Set([...external, ...guest]);
    // Roles with any other name get no more than guests.
    default:
      return new Set(guest);
  }
}

/**
 * Sorted, so that the order in which a page declares its rights doesn't matter.
 */
export const fieldsOf = (access: PageAccess): RightsField[] => [...firstRights('SUPER_ADMIN', access)].sort();
