import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { sportspeople, type Sportsperson } from '../../../domain/sports/athletes/sportsperson.ts';
import { userCompliment, type UserCompliment } from '../../../domain/sports/athletes/user-compliment.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Visible, WriteRequest } from '../../engine/records/hooks.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { isPlatform } from '../../engine/session/caller.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import { starCards } from '../teams/star-cards.ts';

const authorWith =
  (right: 'EDIT' | 'DELETE') =>
  async ({ work: { caller, server }, enterpriseId, record }: WriteRequest<UserCompliment>) =>
    record?.created_by?._id === caller.profileId && server.rights.can(caller, 'USER_COMPLIMENTS', right, enterpriseId);

/**
 * Whoever an enterprise has switched off says nothing there any more, with whichever of their profiles they wrote it:
 * nobody but its author can remove a compliment.
 */
async function bySwitchedOff({ work: { records }, query, record }: Visible): Promise<Condition> {
  const athlete = record ? (record as UserCompliment).user_profile_id : query?.['user_profile_id'];
  const among: Condition = athlete === undefined ? { all: [] } : { path: 'user_profile_id', is: athlete };
  const authors = await records.findValues<[number]>(userCompliment, among, ['created_by.user_id']);
  const off = await records.find(userProfile, {
    all: [
      { path: 'user_id', is: [...new Set(authors.flat())] },
      { path: 'status.lookup_name', is: 'INACTIVE' },
    ],
  });
  return {
    any: off.map((profile) => ({
      all: [
        { path: 'enterprise.enterprise_id', is: profile.enterprise.enterprise_id },
        { path: 'created_by.user_id', is: accountIdOf(profile) },
      ],
    })),
  };
}

export default collection(userCompliment, {
  access: { change: authorWith('EDIT'), remove: authorWith('DELETE'), fields: ['compliment'] },
  defaults: () => ({ is_enabled: true }),
  sort: 'createdAt$-1',
  visible: async (asked) => ({
    any: [
      { all: [{ path: 'is_enabled', is: true }, { not: await bySwitchedOff(asked) }] },
      { path: 'created_by._id', is: asked.work.caller.profileId },
    ],
  }),
  async beforeWrite({ draft, work, before }) {
    if (before) delete draft.user_profile_id;
    else if (!Number.isSafeInteger(draft.user_profile_id)) throw notValid('user_profile_id');
    else {
      const athletes = work.server.collection(sportspeople.ATHLETES.path)!;
      const { enterprise } = (await findReadable(athletes, draft.user_profile_id!, work)) as Sportsperson;
      // Kept under the platform, it would be shown to the platform's people alone.
      if (isPlatform(work.caller)) draft.enterprise = enterprise;
    }
  },
  async present({ records: rows, work }) {
    const authors = await starCards(
      work,
      rows.flatMap(({ created_by }) => created_by?._id ?? []),
    );
    for (const row of rows) Object.assign(row, { created_by: authors.get(row.created_by?._id ?? 0) ?? row.created_by });
  },
});
