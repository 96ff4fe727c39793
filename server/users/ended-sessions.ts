import { job } from '../engine/jobs/job.ts';

/** Sessions that can't be renewed any more, old codes and old tries are worth nothing. */
export default job('ended sessions', 3600, async ({ database }) => {
  const [now, week] = [new Date(), new Date(Date.now() - 7 * 86_400_000)];
  await database.query('delete from sessions where expires_at < $1', [week]);
  await database.query('delete from one_time_codes where expires_at < $1', [now]);
  await database.query('delete from failed_tries where at < $1', [week]);
});
