/*
 * Turns stored wellness records into an `EventBoard` and writes its changes back. `openBoard`
 * reads the rows of each kind and restores them as counters by fan, team and star. `storeBoard`
 * inserts counters that have no record yet, updates those that have one, and adds a record for
 * each shared heart rate. The `recordId` and `stored` of a counter link the two: they tell which
 * row belongs to it and how much of it is already written. `nameFans` fills in missing profiles on
 * the fans themselves.
 */
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { event } from '../../../domain/events/event.ts';
import type { BoardPlace } from '../../../domain/health/boards/board-messages.ts';
import { isNewHeartRate } from '../../../domain/health/boards/fan-tally.ts';
import type { FanMetricKind } from '../../../domain/health/boards/fan-metric.ts';
import {
  CHEERS,
  CLAPS,
  HEART_RATE,
  WAVES,
  wellnessElement,
  WHISTLES,
} from '../../../domain/health/wellness-element.ts';
import { wellnessTransaction, type WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { notFound } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Server } from '../../engine/server.ts';
import type { Work } from '../../engine/work.ts';
import { EventBoard, type Counter, type Fan } from './event-board.ts';

/** The names of the elements under which the boards' counts are stored. */
export const ELEMENTS: Readonly<Record<FanMetricKind, string>> = { CHEERS, WHISTLES, CLAPS, WAVES, HEART_RATE };

/**
 * The order must match the list of paths given to `findValues` in `openBoard`.
 */
type Row = [
  recordId: number,
  fanId: number,
  value: number,
  used: number | null,
  eventId: number | null,
  teamId: number | null,
  starId: number | null,
  capturedAt: string,
];

/** Reads what has been counted so far. */
export async function openBoard(work: Work, { enterprise_id, event_id = 0 }: BoardPlace): Promise<EventBoard> {
  const own: Condition = { path: 'enterprise.enterprise_id', is: enterprise_id };
  const match = event_id ? await work.records.get(event, event_id) : undefined;
  // An event of another enterprise is answered exactly like one that doesn't exist.
  if (event_id && match?.enterprise.enterprise_id !== enterprise_id) throw notFound();
  const board = new EventBoard({
    enterprise: await enterpriseOf(work, enterprise_id),
    ...(match && { iot_event: { iot_event_id: event_id, iot_event_name: match.event_name } }),
    ...(match?.tournament && { tournament: match.tournament }),
  });
  // Without an event the query finds rows of the whole enterprise, so the loop below sorts out
  // those of events: event 12 is not 0 and is skipped, while null becomes 0 and counts.
  const ofEvent: Condition[] = match ? [{ path: 'object.iot_event.iot_event_id', is: event_id }] : [];
  for (const kind of Object.keys(ELEMENTS) as FanMetricKind[]) {
    if (!match && (kind === 'HEART_RATE' || kind === 'WHISTLES')) continue;
    const rows = await work.records.findValues<Row>(
      wellnessTransaction,
      { all: [own, ...ofEvent, { path: 'wellness_element.wellness_element_name', is: ELEMENTS[kind] }] },
      [
        '_id',
        'user_profile_id',
        'value',
        'secondary_value',
        'object.iot_event.iot_event_id',
        'object.team.team_id',
        'object.star_profile.star_profile_id',
        'captured_time',
      ],
    );
    const lastShared = new Map<number, number>();
    // Ascending record ids put the heart rates of a fan in the order in which `lastShared` has to
    // follow them.
    for (const [recordId, fanId, value, used, eventId, team, star, time] of rows.sort(([a], [b]) => a - b)) {
      if (Number(eventId ?? 0) !== event_id) continue;
      if (kind === 'HEART_RATE') {
        // People can also enter readings by hand: these count as if they had been shared.
        const at = Date.parse(time);
        if (!isNewHeartRate(Number(value), at, lastShared.get(fanId) ?? 0)) continue;
        lastShared.set(fanId, at);
      }
      // A heart rate counts as one, and its reading is passed on separately. Whistles count by the
      // secondary value: a row with value 40 and secondary value 15 gives 15, and null gives 0.
      const count = kind === 'HEART_RATE' ? 1 : Number((kind === 'WHISTLES' ? used : value) ?? 0);
      const counter: Counter = { kind, team_id: Number(team ?? 0), star_id: Number(star ?? 0), count, stored: count };
      // A fan's app keeps the whistles itself, and each heart rate is a record of its own.
      const isCounter = kind !== 'HEART_RATE' && kind !== 'WHISTLES';
      // With a `recordId`, `storeBoard` updates this row later instead of inserting another.
      board.restore(
        Number(fanId),
        isCounter ? { ...counter, recordId } : counter,
        kind === 'HEART_RATE' ? Number(value) : 0,
      );
    }
  }
  // Whoever joins first is shown the published totals before any round of sending, so the restored
  // cheers are published here.
  board.publishCheers();
  return board;
}

/** Writes what has changed since the last time. */
export async function storeBoard(server: Server, board: EventBoard): Promise<void> {
  // The count is copied because reports may raise it during the write. If 12 is written while the
  // counter goes on to 15, `stored` becomes 12 and the other 3 remain to be written.
  const changed = board.unstored().map((one) => ({ ...one, count: one.counter.count }));
  // Emptied in place, so heart rates that arrive during the write collect for the next one.
  const shared = board.shared.splice(0);
  if (!changed.length && !shared.length) return;
  try {
    const ids = await server.write(server.itself, async (work) => {
      const elements = await work.records.find(wellnessElement, {
        path: 'wellness_element_name',
        is: Object.values(ELEMENTS),
      });
      const recordOf = (fan: Fan, kind: FanMetricKind, value: number, about: object): Partial<WellnessTransaction> => ({
        enterprise: board.about.enterprise,
        object: { ...board.about, ...about },
        user_profile_id: fan.id,
        f_name: fan.profile?.f_name,
        l_name: fan.profile?.l_name,
        wellness_element: referenceTo(
          wellnessTransaction.fields!.wellness_element,
          elements.find((one) => one.wellness_element_name === ELEMENTS[kind])!,
        ),
        value,
        captured_time: work.now.toISOString(),
      });
      const fresh = changed.filter(({ counter }) => !counter.recordId);
      // One block of ids serves both lists, counters first: with 2 new counters and 3 heart rates,
      // the counters take positions 0 and 1 and the heart rates 2 to 4.
      const newIds = await work.records.nextIds(fresh.length + shared.length);
      await work.records.insertAll(wellnessTransaction, [
        ...fresh.map(({ fan, counter: { kind, team_id, star_id }, count }, i) => ({
          _id: newIds[i]!,
          ...recordOf(fan, kind, count, {
            ...(team_id && { team: { team_id } }),
            ...(star_id && { star_profile: { star_profile_id: star_id } }),
          }),
        })),
        ...shared.map(({ fan, value, at }, i) => ({
          _id: newIds[fresh.length + i]!,
          ...recordOf(fan, 'HEART_RATE', value, fan.team_id ? { team: { team_id: fan.team_id } } : {}),
          captured_time: new Date(at).toISOString(),
        })),
      ]);
      await work.records.updateAll(
        wellnessTransaction,
        new Map(
          changed
            .filter(({ counter }) => counter.recordId)
            .map(({ counter, count }) => [
              counter.recordId!,
              { value: count, captured_time: work.now.toISOString() } as Partial<WellnessTransaction>,
            ]),
        ),
      );
      // Keyed by the counter object itself. The ids reach the counters only once the write has
      // succeeded, so after a failure they still count as new.
      return new Map(fresh.map(({ counter }, i) => [counter, newIds[i]!]));
    });
    for (const { counter, count } of changed)
      Object.assign(counter, { stored: count, recordId: counter.recordId ?? ids.get(counter) });
  } catch (error) {
    // Put back in front of those that came meanwhile, which keeps their order. Counters need no
    // such step, as their `stored` is still the old one.
    board.shared.unshift(...shared);
    throw error;
  }
}

/** The boards show the names and pictures of the best fans, also of those who are away. */
export async function nameFans({ records }: Work, fans: readonly Fan[]): Promise<void> {
  // A profile once found stays on the fan, so later calls skip the reads. A fan without a profile
  // record is looked up again each time.
  const nameless = fans.filter(({ profile }) => !profile);
  if (!nameless.length) return;
  const profiles = await records.find(userProfile, { path: '_id', is: nameless.map(({ id }) => id) });
  const accounts = await records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) });
  for (const profile of profiles) {
    const account = accounts.find(({ _id }) => _id === accountIdOf(profile));
    nameless.find(({ id }) => id === profile._id)!.profile = profileOf(personOf(profile, account));
  }
}

/**
 * Picks just these fields, so nothing else known about the person gets onto a board.
 */
export const profileOf = ({
  user_profile_id,
  f_name,
  l_name,
  user_image_path,
  user_image_name,
}: ReturnType<typeof personOf>) => ({
  user_profile_id,
  f_name,
  l_name,
  user_image_path,
  user_image_name,
});
