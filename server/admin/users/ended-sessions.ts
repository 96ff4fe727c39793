import { job } from '../../engine/jobs/job.ts';
import { KNOWN_DAYS } from './sign-in-tries.ts';

const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000);

/** Purges expired sessions, one-time codes and tries. */
export default job('ended sessions', 3600, async ({ database }) => {
  await database.query('delete from sessions where expires_at < $1', [daysAgo(7)]);
  await database.query('delete from one_time_codes where expires_at < $1', [daysAgo(0)]);
  await database.query('delete from failed_tries where at < $1', [daysAgo(KNOWN_DAYS)]);
});
