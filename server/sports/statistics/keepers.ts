import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { coaches } from '../../../domain/sports/statistics/coaching.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import type { WriteRequest } from '../../engine/records/hooks.ts';

/** Who keeps a sport's figures in an enterprise: those with the right, and its coaches of that sport who see the page. */
export const keepersOf =
  (sportName: string, page: PageKind, right: RightsField) =>
  async ({
    work: { caller, records, server },
    enterpriseId,
  }: Pick<WriteRequest<object>, 'work' | 'enterpriseId'>): Promise<boolean> => {
    if (await server.rights.can(caller, page, right, enterpriseId)) return true;
    if (caller.enterprise.enterprise_id !== enterpriseId) return false;
    if (!(await server.rights.can(caller, page, 'VIEW', enterpriseId))) return false;
    const played = await records.first(sport, { path: 'sport_name', is: sportName });
    return !!played && coaches(await records.get(userProfile, caller.profileId), played._id);
  };
