import { midnightOf } from '../../../domain/work/workforce/time-record.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { job } from '../../engine/jobs/job.ts';
import { tellOthers } from '../../engine/records/tell-others.ts';

/** Enough for a server that was off over a long weekend. */
const DAYS_BACK = 7;

/** A last day passes without a write, and what waits for that person's answer is then for somebody else. */
export default job('ended employment', 3600, (server) =>
  server.write(server.itself, async (work) => {
    const today = work.now.toISOString();
    const ended = {
      path: 'employment_profile.effective_end_date',
      from: midnightOf(today, -DAYS_BACK),
      to: midnightOf(today),
    };
    for (const record of await work.records.find(workResource, ended))
      await tellOthers({ record, before: record, core: workResource, work });
  }),
);
