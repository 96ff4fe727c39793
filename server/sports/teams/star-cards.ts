import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { starIdOf, type SquadMember, type StarCard } from '../../../domain/sports/teams/squad-member.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

/** The names and pictures of these profiles, by their id. */
export async function starCards({ records }: Work, ids: readonly number[]): Promise<Map<number, StarCard>> {
  if (!ids.length) return new Map();
  const profiles = await records.find(userProfile, { path: '_id', is: [...new Set(ids)] });
  const accounts = await records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) });
  const byId = new Map(accounts.map((account) => [account._id, account]));
  return new Map(
    profiles.map((profile) => {
      const account = byId.get(accountIdOf(profile));
      const { _id, f_name, l_name, user_image_path, user_image_name } = personOf(profile, account);
      return [_id, { _id, f_name, l_name, nick_name: account?.nick_name, user_image_path, user_image_name }];
    }),
  );
}

/** Gives the members in a field of these records their cards in place of their ids. */
export async function presentSquads<Field extends string>(
  rows: readonly Record<Field, SquadMember[]>[],
  field: Field,
  work: Work,
): Promise<void> {
  const cards = await starCards(work, rows.flatMap((row) => row[field] ?? []).map(starIdOf));
  for (const row of rows)
    row[field] = (row[field] ?? []).map((member) => {
      const [ID, { f_name, l_name }] = [starIdOf(member), member];
      return {
        ...member,
        star_profile_id: cards.get(ID) ?? { _id: ID, f_name, l_name },
        ID,
        NAME: `${f_name} ${l_name}`,
      };
    });
}
