import { event } from '../../../domain/events/event.ts';
import { mostRewards } from '../../../domain/health/boards/fan-metric.ts';
import { CHEERS, type WellnessElementRef, WHISTLES } from '../../../domain/health/wellness-element.ts';
import {
  readingOf,
  wellnessTransaction,
  type WellnessTransaction,
} from '../../../domain/health/wellness-transaction.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { star } from '../../../domain/social/profiles/star.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { notValid, Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { enterpriseOf, findShown } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import { elementsOff } from './elements-off.ts';
import { recordedDays } from './recorded-days.ts';

async function checkSubjects(work: Work, { enterprise, ...object }: WellnessTransaction['object']) {
  const own: Condition = { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id };
  const has = async (core: AnyCore, ...conditions: Condition[]) =>
    (await work.records.ids(core, { all: [own, ...conditions] })).length > 0;
  const refuseUnless = (isKnown: boolean, subject: keyof typeof object) => {
    if (!isKnown) throw notValid(`object.${subject}`);
  };
  const { iot_event, tournament: series, team: side, star_profile } = object;
  const byId = (id = 0): Condition => ({ path: '_id', is: id });
  if (iot_event) {
    refuseUnless(await has(event, byId(iot_event.iot_event_id)), 'iot_event');
    await findShown(event, iot_event.iot_event_id, work);
  }
  if (series) refuseUnless(await has(tournament, byId(series.tournament_id)), 'tournament');
  if (star_profile) refuseUnless(await has(star, byId(star_profile.star_profile_id)), 'star_profile');
  if (!side) return;
  const plays = (id = 0): Condition[] => [
    { path: 'team.team_id', is: side.team_id ?? 0 },
    { path: 'iot_event.iot_event_id', is: id },
  ];
  // The teams of a match may come from other enterprises.
  const isKnown =
    (await has(team, byId(side.team_id))) || (await has(eventParticipant, ...plays(iot_event?.iot_event_id)));
  refuseUnless(isKnown, 'team');
}

/** A person has one record of whistles for each event, with no more of them than their cheers there have earned. */
async function whistleCounts(work: Work, sent: WellnessTransaction, isNew: boolean) {
  const eventId = sent.object.iot_event!.iot_event_id;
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
  const value = Math.floor(Math.min(Number(sent.value) || 0, mostRewards('WHISTLES', cheers)));
  return { value, secondary_value: Math.floor(Math.min(sent.secondary_value ?? 0, value)) };
}

async function refuseUnmeasured(work: Work, { wellness_element_id }: WellnessElementRef, enterpriseId: number) {
  const off = await elementsOff(work, enterpriseId);
  if (off.some(({ _id }) => _id === wellness_element_id))
    throw new Refusal(400, 'The enterprise has switched this element off', {
      text: 'WELLNESS_ELEMENTS.SWITCHED_OFF',
      field: 'wellness_element',
    });
}

export default collection(wellnessTransaction, {
  access: {
    read: 'own',
    create: 'external',
    change: 'own',
    remove: 'nobody',
    fields: ['object', 'source', 'wellness_element', 'value', 'secondary_value', 'entry_mode'],
  },
  sort: 'captured_time$-1',
  reads: { days: { openTo: 'external', run: ({ work, query }) => recordedDays(work, query) } },
  async beforeWrite({ draft, work, before, enterpriseId }) {
    if (draft.value !== undefined) draft.value = readingOf(draft.value);
    const measured = (before ?? draft).wellness_element!;
    const isWhistles = measured.wellness_element_name === WHISTLES;
    if (!before || isWhistles) await refuseUnmeasured(work, measured, enterpriseId);
    if (before) {
      // A device that reports again within its interval renews its reading.
      if (draft.entry_mode?.lookup_name === 'AUTOMATED') draft.captured_time = work.now.toISOString();
    } else {
      draft.object = { ...draft.object, enterprise: await enterpriseOf(work, draft.enterprise?.enterprise_id) };
      await checkSubjects(work, draft.object);
      draft.captured_time = work.now.toISOString();
      // Who may keep everybody's readings names the person; nobody whistles for somebody else.
      const { profileId, person } = work.caller;
      if (isWhistles || !draft.user_profile_id)
        Object.assign(draft, { user_profile_id: profileId, f_name: person.f_name, l_name: person.l_name });
    }
    if (isWhistles)
      Object.assign(draft, await whistleCounts(work, { ...before, ...draft } as WellnessTransaction, !before));
  },
});
