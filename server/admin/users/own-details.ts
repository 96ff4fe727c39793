import type { ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { notAllowed, notValid } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import type { Draft } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { keepAttributes } from './profile-attributes.ts';

type Details = Draft<ShownProfile> & { newUserAttributes?: unknown };

/** What people change of their own profile. Role, types, status and enterprise are the administrators'. */
export const OWN_DETAILS: readonly (keyof Details)[] = [
  'f_name',
  'l_name',
  'address',
  'preferences',
  'sports',
  'activity_goals',
  'alternative_user_image_path',
  'alternative_user_image_name',
  'userAttributes',
  'newUserAttributes',
];

export async function knownSports(sent: readonly unknown[], work: Work) {
  const ids = new Set(sent.map((entry) => (isObject(entry) ? Number(entry['sport_id']) : NaN)));
  const sports = await work.records.find(sport);
  return [...ids].map((id) => {
    const found = sports.find(({ _id }) => _id === id);
    if (!found) throw notValid('sports');
    return { sport_id: id, sport_name: found.sport_name };
  });
}

export async function changeDetails(draft: Details, work: Work, before: ShownProfile): Promise<void> {
  const { enterprise_id } = before.enterprise;
  if (!(await work.server.rights.can(work.caller, 'MY_PROFILE', 'EDIT', enterprise_id))) throw notAllowed();
  const attributes = [draft.userAttributes ?? [], draft.newUserAttributes ?? []].flat();
  for (const name of Object.keys(draft) as (keyof Details)[])
    if (!OWN_DETAILS.includes(name) || name.endsWith('Attributes')) delete draft[name];
  await keepAttributes(before, attributes, work, true);

  if ('sports' in draft) draft.sports = await knownSports(draft.sports || [], work);
  followName(draft, before);
}

/** A display name that somebody has chosen stays. */
export function followName(draft: Details, before: ShownProfile): void {
  const { f_name, l_name } = { ...before, ...draft };
  if (before.display_name === `${before.f_name} ${before.l_name}`) draft.display_name = `${f_name} ${l_name}`;
}
