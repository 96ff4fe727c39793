import { isMe } from '../records/actor.ts';
import { datetime, lookup, number, object, person, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { EnterpriseRef, LookupRef, TenantRecord } from '../records/references.ts';
import { COUNTED_BY_SERVER, measuredElement, type WellnessElementRef, WHISTLES } from './wellness-element.ts';

/** One person's reading of one element. */
export interface WellnessTransaction extends TenantRecord {
  /** What the reading belongs to. */
  object: {
    enterprise: EnterpriseRef;
    iot_event?: { iot_event_id: number; iot_event_name?: string };
    tournament?: { tournament_id: number; tournament_name?: string };
    team?: { team_id: number; team_name?: string; team_short_name?: string };
    star_profile?: { star_profile_id: number };
  };
  user_profile_id: number;
  f_name?: string;
  l_name?: string;
  /** The device of an automated reading. */
  source?: { source_name?: string; source_type?: string; source_id?: string };
  wellness_element: WellnessElementRef;
  /** A number, or a text such as a blood pressure's "120:80". */
  value: number | string;
  /** Of whistles: how many were used. */
  secondary_value?: number;
  entry_mode?: LookupRef;
  captured_time: string;
}

const MOST = 1_000_000;
const name = text({ max: 240 });

/** The reading to store for what was entered; nothing when it can't be one. */
export function readingOf(entered: number | string): number | string | undefined {
  const reading = String(entered).trim();
  const figure = Number(reading);
  if (!/\d/.test(reading)) return undefined;
  // Nothing could count "5 km", or "7,200", which is a fraction to some. The form has read what its person means.
  if (Number.isNaN(figure)) return /^[\d.]+([:/][\d.]+)+$/.test(reading) ? reading : undefined;
  return figure >= 0 && figure <= MOST ? figure : undefined;
}

const isCounted = ({ wellness_element }: Partial<WellnessTransaction>) =>
  COUNTED_BY_SERVER.includes(wellness_element?.wellness_element_name ?? '');
const isWhistles = ({ wellness_element }: Partial<WellnessTransaction>) =>
  wellness_element?.wellness_element_name === WHISTLES;

export const wellnessTransaction = core<WellnessTransaction>({
  path: 'wellnesstrx',
  display: 'wellness_element.wellness_element_name',
  search: ['wellness_element.wellness_element_name', 'f_name', 'l_name'],
  page: 'WELLNESS_TRX',
  owners: ['user_profile_id'],
  fields: {
    object: object({ fixed: 'kept' }),
    'object.iot_event': object(),
    'object.iot_event.iot_event_id': number({ required: isWhistles }),
    'object.iot_event.iot_event_name': name,
    'object.tournament': object(),
    'object.tournament.tournament_id': number(),
    'object.tournament.tournament_name': name,
    'object.team': object(),
    'object.team.team_id': number(),
    'object.team.team_name': name,
    'object.team.team_short_name': name,
    'object.star_profile': object(),
    'object.star_profile.star_profile_id': number(),
    user_profile_id: person({ fixed: 'kept', flat: true, separator: ', ' }),
    source: object(),
    'source.source_name': name,
    'source.source_type': name,
    'source.source_id': name,
    wellness_element: { ...measuredElement, fixed: 'kept' },
    value: text({ required: true, max: 40 }),
    secondary_value: number({ min: 0, max: MOST, decimals: true }),
    entry_mode: lookup('WELLNESS_ELEMENT_TRX_TYPES'),
    captured_time: datetime({ owned: true }),
  },
  rules: [
    ({ value }) =>
      value !== undefined && readingOf(value) === undefined
        ? { text: 'WELLNESS_ELEMENTS.NOT_A_READING', field: 'value' }
        : undefined,
    (reading) => (isCounted(reading) ? { text: 'WELLNESS_ELEMENTS.COUNTED', field: 'wellness_element' } : undefined),
  ],
  actions: {
    EDIT: {
      // What somebody else has entered isn't the person's to change. The boards store what devices share, in nobody's name.
      who: ({ created_by }, actor) => !created_by || isMe(created_by, actor) || actor.can('EDIT'),
      when: (reading) => !isCounted(reading),
    },
  },
  indexed: [
    'user_profile_id',
    'object.iot_event.iot_event_id',
    'wellness_element.wellness_element_name',
    'captured_time',
  ],
});
