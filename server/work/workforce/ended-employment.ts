import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { job } from '../../engine/jobs/job.ts';
import { tellOthers } from '../../engine/records/tell-others.ts';

const HOUR = 3_600_000;
/** A last day is stored as its midnight in UTC. So much later it is evening in the west of America, too. */
const HOURS_TO_EVENING = 28;
/** Enough for a server that was off over a long weekend. */
const HOURS_BACK = 7 * 24;

/** A last day passes without a write, and what waits for that person's answer is then for somebody else. */
export default job('ended employment', 3600, (server) =>
  server.write(server.itself, async (work) => {
    const before = (hours: number) => new Date(work.now.getTime() - hours * HOUR).toISOString();
    const ended = {
      path: 'employment_profile.effective_end_date',
      from: before(HOURS_TO_EVENING + HOURS_BACK),
      to: before(HOURS_TO_EVENING),
    };
    for (const record of await work.records.find(workResource, ended))
      await tellOthers({ record, before: record, core: workResource, work });
  }),
);
