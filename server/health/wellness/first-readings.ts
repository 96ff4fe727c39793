import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { LumoraSettingsEntry } from '../../../domain/health/board-settings.ts';
import { CHEERS, wellnessElement, WHISTLES, type WellnessElement } from '../../../domain/health/wellness-element.ts';
import { wellnessElementSetting } from '../../../domain/health/wellness-element-setting.ts';
import { wellnessTransaction, type WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { seed } from '../../engine/seeds/seed.ts';

interface Person {
  readonly account: string;
  readonly in: number;
  /** The resting heart rate at the season's start and now. */
  readonly rates: readonly [first: number, now: number];
  /** On an ordinary day. */
  readonly steps: number;
  /** Days of the week with training, and the steps that it adds. */
  readonly training?: readonly [days: readonly number[], steps: number];
  readonly pressure?: string;
}

const [TEAM_DAYS, OFFICE_DAYS] = [
  [2, 4, 6],
  [1, 3, 5],
];

const PEOPLE: readonly Person[] = [
  { account: 'ridge.athlete', in: 1, rates: [66, 57], steps: 7400, training: [TEAM_DAYS, 6900] },
  { account: 'ridge.coach', in: 1, rates: [65, 62], steps: 6800, training: [TEAM_DAYS, 3900], pressure: '118:76' },
  { account: 'ridge.member', in: 1, rates: [74, 69], steps: 6200, training: [OFFICE_DAYS, 2100] },
  { account: 'ridge.office', in: 1, rates: [78, 77], steps: 4100, pressure: '134:86' },
  { account: 'ridge.fan', in: 1, rates: [72, 71], steps: 5600 },
  { account: 'harbour.employee', in: 3, rates: [76, 70], steps: 5900, training: [OFFICE_DAYS, 2600] },
];

const [WEEKS, DAYS] = [14, 10];
const KM_PER_STEP = 0.00074;
const KCAL_PER_STEP = 0.042;

/** Seconds between two readings that devices send. */
const SYNCED: Readonly<Record<string, number>> = {
  'Heart Rate': 60,
  'Blood Pressure': 3600,
  Steps: 300,
  'Distance Covered': 300,
  Calories: 900,
};

/** Small and without a pattern that people see, yet alike at every start. */
const drift = (person: number, day: number, most: number) =>
  ((person * 7 + day * 13 + ((day * day) % 5)) % 11) * (most / 10) - most / 2;

export default [
  seed('wellness readings', 60, async ({ addAll, daysFromNow, enterprise, lookup, work }) => {
    const elements = new Map((await work.records.find(wellnessElement)).map((one) => [one.wellness_element_name, one]));
    const profiles = await work.records.find(userProfile, {
      path: 'user_account',
      is: PEOPLE.map(({ account }) => account),
    });
    const nameOf = (name: string) =>
      referenceTo<WellnessTransaction['wellness_element']>(
        wellnessTransaction.fields!.wellness_element,
        elements.get(name)!,
      );
    const readings = PEOPLE.flatMap((person, place) => {
      const profile = profiles.find(
        (one) => one.user_account === person.account && one.enterprise.enterprise_id === person.in,
      );
      if (!profile) return [];
      const reading = (name: string, value: number | string, captured_time: string): Partial<WellnessTransaction> => ({
        enterprise: enterprise(person.in),
        object: { enterprise: enterprise(person.in) },
        user_profile_id: profile._id,
        f_name: profile.f_name,
        l_name: profile.l_name,
        wellness_element: nameOf(name),
        value,
        entry_mode: lookup('WELLNESS_ELEMENT_TRX_TYPES', name === 'Blood Pressure' ? 'MANUAL' : 'AUTOMATED'),
        captured_time,
      });
      const [first, now] = person.rates;
      const weekly = Array.from({ length: WEEKS }, (_, week) => {
        const rate = first + ((now - first) * week) / (WEEKS - 1) + drift(place, week, 3);
        return reading('Heart Rate', Math.round(rate), daysFromNow((week + 1 - WEEKS) * 7 - 1, 7));
      });
      const walked = (steps: number, time: string) => [
        reading('Steps', steps, time),
        reading('Distance Covered', Number((steps * KM_PER_STEP).toFixed(2)), time),
        reading('Calories', Math.round(steps * KCAL_PER_STEP), time),
      ];
      const daily = Array.from({ length: DAYS }, (_, day) => {
        const evening = daysFromNow(day - DAYS, 21);
        const [days, more] = person.training ?? [[], 0];
        const trained = days.includes(new Date(evening).getUTCDay()) ? more : 0;
        return walked(Math.round(person.steps + trained + drift(place, day, 1400)), evening);
      });
      const measured = person.pressure ? [reading('Blood Pressure', person.pressure, daysFromNow(-3, 8))] : [];
      const lately = new Date(work.now.getTime() - (place + 1) * 17 * 60_000).toISOString();
      const today = [
        reading('Heart Rate', now + 9 + place, lately),
        ...walked(Math.round(person.steps * 0.4 + drift(place, DAYS, 1400)), lately),
      ];
      return [...weekly, ...measured, ...daily.flat(), ...today];
    });
    for (const { user_account, _id } of profiles) {
      const { steps } = PEOPLE.find(({ account }) => account === user_account)!;
      await work.records.update(userProfile, _id, {
        activity_goals: { steps: Math.ceil(steps / 1000) * 1000 + 1000, sleep: 8 },
      });
    }
    await addAll(
      wellnessTransaction,
      readings.toSorted((a, b) => a.captured_time!.localeCompare(b.captured_time!)),
    );
    await addAll(
      wellnessElementSetting,
      [1, 3].flatMap((id) =>
        Object.entries(SYNCED).map(([name, data_sync_frequency_in_sec]) => ({
          enterprise: enterprise(id),
          wellness_element: nameOf(name),
          settings: { data_sync_frequency_in_sec },
          is_enabled: id === 1 || name !== 'Blood Pressure',
        })),
      ),
    );
  }),
  seed('play board weightages', 60, async ({ work }) => {
    const elements = await work.records.find(wellnessElement, { path: 'enterprise.enterprise_id', is: 0 });
    const option = await work.records.first(configOption, {
      all: [
        { path: 'enterprise.enterprise_id', is: 1 },
        { path: 'configoption_name', is: configOptionNamesEnum.LUMORA_SETTINGS },
      ],
    });
    const weights = new Map([
      [CHEERS, 1],
      [WHISTLES, 2],
      ['CLAPS', 2],
      ['WAVES', 2],
      ['Heart Rate', 4],
    ]);
    const entry = ({
      _id: ID,
      wellness_element_name: NAME,
    }: WellnessElement & { _id: number }): LumoraSettingsEntry => ({
      widget_element_obj: { ID, NAME },
      weightage: weights.get(NAME)!,
      enabled: true,
      widgetElement: ID,
      widgetElementName: NAME,
      enabledFlag: 'Yes',
    });
    const entries = elements.filter((one) => weights.has(one.wellness_element_name)).map(entry);
    if (option) await work.records.update(configOption, option._id, { configoption_json: entries });
  }),
];
