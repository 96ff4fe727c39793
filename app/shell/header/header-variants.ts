import type { StateWords } from '../../../domain/admin/users/user-type-states.ts';

/** In what the headers of the two frames differ, apart from their looks. */
export interface HeaderVariant {
  /** The query key that carries the default view to the person's own profile. */
  readonly profileViewKey: string;
  readonly granted: StateWords;
  readonly pending: StateWords;
}

export const headerVariants = {
  web: {
    profileViewKey: 'defaultView',
    granted: { displayKey: '', class: 'fas fa-check-circle text-success' },
    pending: { displayKey: 'NEW_VARIABLES.IN_PROGRESS', class: 'text-danger' },
  },
  phone: {
    profileViewKey: 'default_view',
    granted: { displayKey: 'COMMON_BLOCK_TITLES.ACTIVE' },
    pending: { displayKey: 'NEW_VARIABLES.IN_PROGRESS' },
  },
} satisfies Record<string, HeaderVariant>;
