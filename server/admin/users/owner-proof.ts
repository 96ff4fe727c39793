import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import { ruleBroken } from '../../engine/http/refusal.ts';
import { oncePer } from '../../engine/once-per.ts';
import type { Server } from '../../engine/server.ts';
import { passwordMatches } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';
import { Tries } from './tries.ts';

const tries = new Tries('own password', 5, 15);
/** Whose proof is under way, so that guesses sent at once are counted one by one. */
const underWayOf = oncePer((_server: Server) => new Set<number>());

const tooMany = () => ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many tries');

/** A borrowed session must not become the account: what opens the account changes only with its present password. */
export async function proveOwner(work: Work, password: unknown): Promise<void> {
  const { tx, now, caller, server } = work;
  const [id, subject] = [caller.userId, `user ${caller.userId}`];
  const underWay = underWayOf(server);
  if (underWay.has(id)) throw tooMany();
  underWay.add(id);
  let isWrong = false;
  try {
    if (await tries.spent(tx, subject, now)) throw tooMany();
    const [known] = await tx.query<{ password_hash: string }>(
      'select password_hash from credentials where user_id = $1',
      [id],
    );
    isWrong = typeof password !== 'string' || !(await passwordMatches(password.slice(0, 1000), known?.password_hash));
  } finally {
    if (!isWrong) underWay.delete(id);
  }
  if (!isWrong) return;
  work.afterRefusal(() => tries.add(server.database, subject, now).finally(() => underWay.delete(id)));
  throw ruleBroken(ACCOUNT_REFUSALS.WRONG_PASSWORD, 'Not the present password');
}
