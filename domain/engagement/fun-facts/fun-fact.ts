import { durationParts } from '../../dates/duration.ts';
import { datetime, flag, text } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

export interface FunFact extends TenantRecord {
  funfact: string;
  description?: string;
  is_enabled: boolean;
  display_start_datetime: string;
  display_end_datetime: string;
  /** Its first, third and fifth words are the days, the hours and the minutes. */
  duration: string;
  days: string;
  hours: string;
  minutes: string;
}

export const funFact = core<FunFact>({
  path: 'funfacts',
  display: 'funfact',
  search: ['funfact', 'description'],
  page: 'FUNFACTS',
  fields: {
    funfact: text({ required: true, max: 300 }),
    description: text({ max: 2000 }),
    display_start_datetime: datetime({ required: true }),
    display_end_datetime: datetime({ required: true }),
    is_enabled: flag(true),
    duration: text({ owned: true }),
    days: text({ owned: true }),
    hours: text({ owned: true }),
    minutes: text({ owned: true }),
  },
  rules: [
    endsAfter('display_start_datetime', 'display_end_datetime'),
    // A start may be moved anywhere but further into the past.
    ({ display_start_datetime: start }, { now, before }) =>
      before && start && Date.parse(start) < Math.min(now.getTime(), Date.parse(before.display_start_datetime))
        ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_START_END_DATE', field: 'display_start_datetime' }
        : undefined,
  ],
  indexed: ['display_start_datetime', 'display_end_datetime'],
});

const twoDigits = (count: number) => String(count).padStart(2, '0');

/** The fields that follow from a window of so many minutes. */
export function durationFields(length: number): Pick<FunFact, 'duration' | 'days' | 'hours' | 'minutes'> {
  const parts = durationParts(length);
  const [days, hours, minutes] = [twoDigits(parts.days), twoDigits(parts.hours), twoDigits(parts.minutes)];
  return { days, hours, minutes, duration: `${days} days ${hours} hours ${minutes} minutes` };
}
