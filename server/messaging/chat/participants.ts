import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { Participant } from '../../../domain/messaging/chat/conversation.ts';
import { isClosedTo } from '../../admin/users/profile-privacy.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

/** People as chats show them, with their present names and pictures, by profile id. */
export async function participantsById(work: Work, ids: readonly number[]): Promise<Map<number, Participant>> {
  if (!ids.length) return new Map();
  const records = work.records.settled;
  const profiles = await records.find(userProfile, { path: '_id', is: [...new Set(ids)] }, { sort: 'f_name$1' });
  const accounts = await records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) });
  const accountsById = new Map(accounts.map((account) => [account._id, account]));
  return new Map(
    profiles.map((profile) => {
      const account = accountsById.get(accountIdOf(profile));
      return [
        profile._id,
        {
          ...personOf(profile, account),
          nick_name: account?.nick_name,
          user_role: profile.user_role,
          is_closed: isClosedTo(profile, work.caller),
        },
      ];
    }),
  );
}
