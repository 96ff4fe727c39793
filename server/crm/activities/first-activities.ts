import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { activity } from '../../../domain/crm/activities/activity.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { personOf } from '../../engine/session/sessions.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { collectionOf, objectTypeOf } from '../../notifications/index.ts';

/** About the first record of the page. Days are counted from the first start; what was due before it is completed. */
type Sample = readonly [page: PageKind, type: string, action: string, written: number, due: number, text: string];

const SAMPLES: Readonly<Record<string, readonly [enterprise: number, activities: readonly Sample[]]>> = {
  Keller: [
    3,
    [
      [
        'CRM_ACCOUNTS',
        'VISIT',
        'SEND_INFORMATION',
        -75,
        -70,
        'Walked the fleet with Birgit Lund. Three hulls need work before spring.',
      ],
      [
        'CRM_OPPORTUNITIES',
        'MEETING',
        'SEND_QUOTE',
        -20,
        -16,
        'They can spare one ship at a time, for nine days at most.',
      ],
      ['CRM_QUOTES', 'CALL', 'CALL_BACK', -2, 3, 'Asked for five per cent off the coating. We answer this week.'],
      ['CRM_SALESREPS', 'NOTE', 'ARRANGE_MEETING', -5, -4, 'Went through the open opportunities for the quarter.'],
      ['CLIENT', 'CALL', 'ARRANGE_MEETING', -1, 6, 'Jonas Brandt wants to talk about next year’s maintenance early.'],
      ['WORK_PROJECTS', 'EMAIL', 'SEND_INFORMATION', -9, -7, 'The client asked for the revised schedule in writing.'],
    ],
  ],
  Vance: [
    1,
    [
      ['CRM_QUOTES', 'CALL', 'CALL_BACK', -3, 2, 'Anil Menon likes the offer and is waiting for his budget.'],
      [
        'FACILITIES',
        'CALL',
        'ARRANGE_MEETING',
        -40,
        -36,
        'The electrician wants to see the wiring before he quotes for new lights.',
      ],
      ['FACILITIES', 'VISIT', 'CALL_BACK', -4, 4, 'The wiring is sound. His offer should come within the week.'],
      ['EVENTS', 'EMAIL', 'SEND_INFORMATION', -12, -10, 'The caterer needs the final number of guests two days ahead.'],
    ],
  ],
};

export default seed('activities', 46, async ({ work, addAll, enterprise, lookup, daysFromNow }) => {
  const made = [];
  for (const [l_name, [id, samples]] of Object.entries(SAMPLES)) {
    const inEnterprise = { path: 'enterprise.enterprise_id', is: id };
    const writer = await work.records.first(userProfile, { all: [inEnterprise, { path: 'l_name', is: l_name }] });
    if (!writer) continue;
    const { _id, f_name } = writer;
    for (const [page, type, action, written, due, description] of samples) {
      const { core } = collectionOf(work, page)!;
      const [record] = await work.records.find<StoredRecord>(core, inEnterprise, { sort: '_id$1', limit: 1 });
      if (!record) continue;
      const object_name = String(valueAt(record, core.display));
      made.push({
        enterprise: enterprise(id),
        object: { object_type: objectTypeOf(work, page), object_id: record._id, object_name },
        description,
        type: lookup('ACTIVITY_TYPES', type),
        call_type: lookup('ACTIVITY_CALL_TYPES', type === 'CALL' ? 'INCOMING' : 'OUTGOING'),
        script: lookup('ACTIVITY_SCRIPT_TYPES', written < -30 ? 'INTRODUCTION' : 'FOLLOW_UP'),
        action: lookup('ACTIVITY_ACTIONS', action),
        status: lookup('ACTIVITY_STATUSES', due < 0 ? 'COMPLETED' : 'OPEN'),
        required_date: daysFromNow(due, 12),
        assigned_to: { user_profile_id: _id, f_name, l_name },
        created_by: personOf(writer, undefined),
        createdAt: daysFromNow(written, 9),
      });
    }
  }
  await addAll(activity, made);
});
