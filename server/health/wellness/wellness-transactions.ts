import { event } from '../../../domain/events/event.ts';
import { mostRewards } from '../../../domain/health/boards/fan-metric.ts';
import { CHEERS, CLAPS, WAVES, WHISTLES } from '../../../domain/health/wellness-element.ts';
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
import { badRequest, Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';

async function checkSubjects(work: Work, { enterprise, ...object }: WellnessTransaction['object']) {
  const own: Condition = { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id };
  const has = async (core: AnyCore, ...conditions: Condition[]) =>
    (await work.records.ids(core, { all: [own, ...conditions] })).length > 0;
  const refuseUnless = (isKnown: boolean, what: string) => {
    if (!isKnown) throw badRequest(`Not ${what} of the enterprise`);
  };
  const { iot_event, tournament: series, team: side, star_profile } = object;
  const byId = (id = 0): Condition => ({ path: '_id', is: id });
  if (iot_event) refuseUnless(await has(event, byId(iot_event.iot_event_id)), 'an event');
  if (series) refuseUnless(await has(tournament, byId(series.tournament_id)), 'a tournament');
  if (star_profile) refuseUnless(await has(star, byId(star_profile.star_profile_id)), 'a star');
  if (!side) return;
  const plays = (id = 0): Condition[] => [
    { path: 'team.team_id', is: side.team_id ?? 0 },
    { path: 'iot_event.iot_event_id', is: id },
  ];
  // The teams of a match may come from other enterprises.
  const isKnown =
    (await has(team, byId(side.team_id))) || (await has(eventParticipant, ...plays(iot_event?.iot_event_id)));
  refuseUnless(isKnown, 'a team');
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
  const value = Math.floor(Math.min(Number(sent.value) || 0, mostRewards('WHISTLES', cheers)));
  return { value, secondary_value: Math.floor(Math.min(sent.secondary_value ?? 0, value)) };
}

/** Everybody sees them on the boards, so only the boards count them. */
const COUNTED = [CHEERS, CLAPS, WAVES];

export default collection(wellnessTransaction, {
  access: {
    read: 'own',
    create: 'external',
    change: 'own',
    remove: 'nobody',
    fields: ['object', 'source', 'wellness_element', 'value', 'secondary_value', 'entry_mode'],
  },
  sort: 'captured_time$-1',
  async beforeWrite({ draft, work, before }) {
    if (draft.value !== undefined) {
      const value = readingOf(draft.value);
      if (value === undefined) throw badRequest('Not a valid value: value');
      draft.value = value;
    }
    const element = (before ?? draft).wellness_element!.wellness_element_name;
    if (COUNTED.includes(element)) throw badRequest('Live boards count these');
    if (before) {
      const { object, user_profile_id, f_name, l_name, wellness_element } = before;
      Object.assign(draft, { object, user_profile_id, f_name, l_name, wellness_element });
    } else {
      draft.object = { ...draft.object, enterprise: await enterpriseOf(work, draft.enterprise?.enterprise_id) };
      await checkSubjects(work, draft.object);
      draft.captured_time = work.now.toISOString();
      // Who may keep everybody's readings names the person; nobody whistles for somebody else.
      const { profileId, person } = work.caller;
      if (element === WHISTLES || !draft.user_profile_id)
        Object.assign(draft, { user_profile_id: profileId, f_name: person.f_name, l_name: person.l_name });
    }
    if (element === WHISTLES)
      Object.assign(draft, await whistleCounts(work, { ...before, ...draft } as WellnessTransaction, !before));
  },
});
