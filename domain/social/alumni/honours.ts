import { userAttribute, type UserAttribute } from '../../admin/users/user-attribute.ts';
import type { PageKind } from '../../constants/pages.ts';
import { core } from '../../records/record-core.ts';

/** The attribute whose holders each page lists. */
export const HONOURS = { DIST_ALUMNI: 'DISTINCTION', RANKERS: 'RANK_NUMBER' } as const satisfies {
  [page in PageKind]?: string;
};
export type HonoursPage = keyof typeof HONOURS;

export const holderIs = (status: 'ACTIVE' | 'INACTIVE') => ({ 'userdata.status.lookup_name': status });

const listedOn = (page: HonoursPage) =>
  core<UserAttribute>({
    ...userAttribute,
    page,
    tiles: {
      [`TOTAL_${page}`]: {},
      [`TOTAL_${page}_ACTIVE`]: holderIs('ACTIVE'),
      [`TOTAL_${page}_INACTIVE`]: holderIs('INACTIVE'),
    },
  });

export const distinction = listedOn('DIST_ALUMNI');
export const rank = listedOn('RANKERS');
