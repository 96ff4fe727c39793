import { secret, type ValuesOf } from '../../../domain/records/fields.ts';
import { hasPasswordLength } from '../../../domain/admin/users/password-length.ts';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { notAllowed, notValid } from '../../engine/http/refusal.ts';
import { action, type Action } from '../../engine/records/collection.ts';
import { hashPassword } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';
import { endCodes } from './one-time-codes.ts';
import { proveOwner } from './owner-proof.ts';

export const NEW_PASSWORD = { newPassword: secret(), confirmnewPassword: secret() };

/** The new password of a request that names it twice. */
export function newPasswordIn({ newPassword, confirmnewPassword }: ValuesOf<typeof NEW_PASSWORD>): string {
  if (newPassword === undefined || newPassword !== confirmnewPassword || !hasPasswordLength(newPassword))
    throw notValid('newPassword');
  return newPassword;
}

/** Sets the password, and ends the codes to choose one and all open sessions except the given one. */
export async function setPassword(work: Work, userId: number, password: string, staying?: string): Promise<void> {
  await work.tx.query(
    'insert into credentials values ($1, $2) on conflict (user_id) do update set password_hash = excluded.password_hash',
    [userId, await hashPassword(password)],
  );
  await endCodes(work, userId);
  const profiles = (await work.records.find(userProfile, { path: 'user_id', is: userId })).map(
    (profile) => profile._id,
  );
  await work.server.sessions.closeAllOf(work, profiles, staying);
  work.afterCommit(() => work.server.sockets.disconnect(profiles));
}

/** The session stays until the app has noted its end. */
export const changePassword: Action<UserAccount> = action({
  openTo: 'external',
  foreignId: true,
  takes: { ...NEW_PASSWORD, currentPassword: secret() },
  async run({ work, id, values }) {
    if (id !== work.caller.userId) throw notAllowed();
    const password = newPasswordIn(values);
    await proveOwner(work, values.currentPassword);
    await setPassword(work, id, password, work.caller.sessionId);
    return { _id: id };
  },
});
