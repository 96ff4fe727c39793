import { group, number, reference, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { EnterpriseRef, TenantRecord } from '../records/references.ts';
import type { WellnessElement } from './wellness-element.ts';

const COPIED = [
  'wellness_element_name',
  'wellness_element_short_name',
  'wellness_element_type',
  'unit_of_measure',
] as const;

export type WellnessElementRef = { wellness_element_id: number } & Pick<WellnessElement, (typeof COPIED)[number]>;

/** One person's reading of one element. */
export interface WellnessTransaction extends TenantRecord {
  /** What the reading belongs to. */
  object: {
    enterprise: EnterpriseRef;
    iot_event?: { iot_event_id: number; iot_event_name?: string };
    tournament?: { tournament_id: number };
    team?: { team_id: number };
    star_profile?: { star_profile_id: number };
  };
  user_profile_id: number;
  wellness_element: WellnessElementRef;
  value: number;
  /** Of whistles: how many were used. */
  secondary_value?: number;
  captured_time: string;
}

const READING = { min: 0, max: 1_000_000 };

export const wellnessTransaction = core<WellnessTransaction>({
  path: 'wellnesstrx',
  display: 'wellness_element.wellness_element_name',
  owners: ['user_profile_id'],
  fields: {
    object: group(),
    'object.iot_event': group(),
    'object.iot_event.iot_event_id': number(),
    'object.iot_event.iot_event_name': text({ max: 240 }),
    'object.tournament': group(),
    'object.tournament.tournament_id': number(),
    'object.team': group(),
    'object.team.team_id': number(),
    'object.star_profile': group(),
    'object.star_profile.star_profile_id': number(),
    wellness_element: reference('wellnesselements', { id: 'wellness_element_id', copy: COPIED, required: true }),
    value: number({ required: true, ...READING }),
    secondary_value: number(READING),
  },
  indexed: ['user_profile_id', 'object.iot_event.iot_event_id', 'wellness_element.wellness_element_name'],
});
