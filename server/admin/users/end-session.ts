import { loginHistory } from '../../../domain/admin/users/login-history.ts';
import type { Work } from '../../engine/work.ts';

/** Ends the caller's own session and notes when. False when another request has just done so. */
export async function endSession(work: Work): Promise<boolean> {
  const { sessionId } = work.caller;
  const ended = await work.server.sessions.close(work, sessionId);
  if (ended?.login_id) await work.records.update(loginHistory, ended.login_id, { logout_time: work.now.toISOString() });
  work.afterCommit(() => work.server.sockets.end(sessionId));
  return ended !== undefined;
}
