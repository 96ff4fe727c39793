import { sportspeople } from '../../../domain/sports/athletes/sportsperson.ts';
import { userCompliment, type UserCompliment } from '../../../domain/sports/athletes/user-compliment.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { WriteRequest } from '../../engine/records/hooks.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { starCards } from '../teams/star-cards.ts';

const authorWith =
  (right: 'EDIT' | 'DELETE') =>
  async ({ work: { caller, server }, enterpriseId, record }: WriteRequest<UserCompliment>) =>
    record?.created_by?._id === caller.profileId && server.rights.can(caller, 'USER_COMPLIMENTS', right, enterpriseId);

export default collection(userCompliment, {
  access: { change: authorWith('EDIT'), remove: authorWith('DELETE'), fields: ['compliment'] },
  defaults: () => ({ is_enabled: true }),
  sort: 'createdAt$-1',
  visible: ({ work: { caller } }) => ({
    any: [
      { path: 'is_enabled', is: true },
      { path: 'created_by._id', is: caller.profileId },
    ],
  }),
  async beforeWrite({ draft, work, before }) {
    if (before) delete draft.user_profile_id;
    else if (!Number.isSafeInteger(draft.user_profile_id)) throw notValid('user_profile_id');
    else await findReadable(work.server.collection(sportspeople.ATHLETES.path)!, draft.user_profile_id!, work);
  },
  async present({ records: rows, work }) {
    const authors = await starCards(
      work,
      rows.flatMap(({ created_by }) => created_by?._id ?? []),
    );
    for (const row of rows) Object.assign(row, { created_by: authors.get(row.created_by?._id ?? 0) ?? row.created_by });
  },
});
