import { hasPasswordLength } from '../../../domain/admin/users/password-length.ts';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { notAllowed, notValid } from '../../engine/http/refusal.ts';
import type { Action } from '../../engine/records/collection.ts';
import { hashPassword } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';
import { proveOwner } from './owner-proof.ts';

/** The new password of a request that names it twice. */
export function newPasswordIn({ newPassword, confirmnewPassword }: Record<string, unknown>): string {
  if (typeof newPassword !== 'string' || newPassword !== confirmnewPassword || !hasPasswordLength(newPassword))
    throw notValid('newPassword');
  return newPassword;
}

/** Sets the password and ends all open sessions except the given one. */
export async function setPassword(work: Work, userId: number, password: string, staying?: string): Promise<void> {
  await work.tx.query(
    'insert into credentials values ($1, $2) on conflict (user_id) do update set password_hash = excluded.password_hash',
    [userId, await hashPassword(password)],
  );
  const profiles = (await work.records.find(userProfile, { path: 'user_id', is: userId })).map(
    (profile) => profile._id,
  );
  await work.server.sessions.closeAllOf(work, profiles, staying);
  work.afterCommit(() => work.server.sockets.disconnect(profiles));
}

/** The session stays until the app has noted its end. */
export const changePassword: Action<UserAccount> = {
  openTo: 'external',
  foreignId: true,
  async run({ work, id, body }) {
    if (id !== work.caller.userId) throw notAllowed();
    const password = newPasswordIn(body);
    await proveOwner(work, body['currentPassword']);
    await setPassword(work, id, password, work.caller.sessionId);
    return { _id: id };
  },
};
