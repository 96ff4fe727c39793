import { fanMetricPointsEnum } from '../../../domain/constants/figures.ts';
import { event } from '../../../domain/events/event.ts';
import { CHEERS, WHISTLES } from '../../../domain/health/wellness-element.ts';
import { wellnessTransaction, type WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { star } from '../../../domain/social/profiles/star.ts';
import { badRequest, Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';

async function checkSubjects(work: Work, { enterprise, iot_event, star_profile }: WellnessTransaction['object']) {
  const own: Condition = { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id };
  const has = async (core: AnyCore, id = 0) =>
    (await work.records.ids(core, { all: [own, { path: '_id', is: id }] })).length > 0;
  if (iot_event && !(await has(event, iot_event.iot_event_id))) throw badRequest('Not an event of the enterprise');
  if (star_profile && !(await has(star, star_profile.star_profile_id)))
    throw badRequest('Not a star of the enterprise');
}

/** A person has one record of whistles for each event, with no more of them than their cheers there have earned. */
async function whistleCounts(work: Work, sent: WellnessTransaction, isNew: boolean) {
  const eventId = sent.object.iot_event?.iot_event_id;
  if (!eventId) throw badRequest('Whistles belong to an event');
  const valuesOf = (element: string) =>
    work.records.findValues<[number]>(
      wellnessTransaction,
      {
        all: [
          { path: 'user_profile_id', is: sent.user_profile_id },
          { path: 'object.iot_event.iot_event_id', is: eventId },
          { path: 'wellness_element.wellness_element_name', is: element },
        ],
      },
      ['value'],
    );
  if (isNew) {
    await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`whistles ${sent.user_profile_id}`]);
    if ((await valuesOf(WHISTLES)).length) throw new Refusal(409, 'The whistles of this event are already recorded');
  }
  const cheers = (await valuesOf(CHEERS)).reduce((sum, [value]) => sum + Number(value), 0);
  const value = Math.floor(Math.min(sent.value, cheers / fanMetricPointsEnum.WHISTLES));
  return { value, secondary_value: Math.floor(Math.min(sent.secondary_value ?? 0, value)) };
}

export default collection(wellnessTransaction, {
  access: {
    read: 'own',
    create: 'external',
    change: 'own',
    remove: 'nobody',
    fields: ['object', 'wellness_element', 'value', 'secondary_value'],
  },
  owned: ['user_profile_id', 'captured_time'],
  async beforeWrite(draft, work, before) {
    if (before) Object.assign(draft, { object: before.object, wellness_element: before.wellness_element });
    else {
      draft.object = { ...draft.object, enterprise: await enterpriseOf(work, draft.enterprise?.enterprise_id) };
      await checkSubjects(work, draft.object);
      Object.assign(draft, { user_profile_id: work.caller.profileId, captured_time: work.now.toISOString() });
    }
    // Everybody sees these two on the boards, so their figures are not the sender's to choose.
    const reading = { ...before, ...draft } as WellnessTransaction;
    const element = reading.wellness_element.wellness_element_name;
    if (element === CHEERS) draft.value = before?.value ?? 1;
    if (element === WHISTLES) Object.assign(draft, await whistleCounts(work, reading, !before));
  },
});
