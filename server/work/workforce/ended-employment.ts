import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { midnightOf } from '../../../domain/work/workforce/time-record.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { offsetsOf } from '../../admin/users/people-preferences.ts';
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
    const staff = await work.records.find(workResource, ended);
    const profileIds = staff.map(({ user_profile }) => user_profile.user_profile_id);
    const people = await work.records.find(userProfile, { path: '_id', is: profileIds });
    const offsetOf = await offsetsOf(work, people);
    for (const record of staff) {
      const person = people.find(({ _id }) => _id === record.user_profile.user_profile_id);
      // West of here they may still be at work.
      if (!isEmployed(record, dayIn(work.now, person && offsetOf(person))))
        await tellOthers({ record, before: record, core: workResource, work });
    }
  }),
);
