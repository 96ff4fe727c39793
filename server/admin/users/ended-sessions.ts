import { job } from '../../engine/jobs/job.ts';

/** Purges expired sessions, one-time codes and failed tries. */
export default job('ended sessions', 3600, async ({ database }) => {
  const [now, week] = [new Date(), new Date(Date.now() - 7 * 86_400_000)];
  await database.query('delete from sessions where expires_at < $1', [week]);
  await database.query('delete from one_time_codes where expires_at < $1', [now]);
  await database.query('delete from failed_tries where at < $1', [week]);
});
