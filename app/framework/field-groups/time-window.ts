import { inject } from '@angular/core';
import type { DateValue } from '../../../domain/dates/date-text.ts';
import { durationParts } from '../../../domain/dates/duration.ts';
import { endAfter, isReversed, minutesBetween, upToGrid, wholeMinute } from '../../../domain/dates/time-window.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { FieldName, FormContext } from '../forms/form-context.ts';
import type { KindField, KindLayout } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';
import { type FieldGroup, groupOf } from './field-group.ts';

const ZONE = '$zone';

export interface TimeWindow<T> extends FieldGroup<T> {
  readonly start: FieldName<T>;
  readonly end: FieldName<T>;
  /** Minutes from start to end in a new window, and while the duration is 0. 120 when not given. */
  readonly length?: number;
  /** Offers a choice of time zone. Choosing one starts the window anew at the present moment. */
  readonly zone?: boolean;
  /** Further moments that start at the present one, at first and with each choice of zone. Label them in `fields`. */
  readonly alsoNow?: readonly FieldName<T>[];
  readonly duration?: {
    /** Holds the minutes. */
    readonly name: FieldName<T>;
    /** The duration of a new window; `length` when not given. */
    readonly first?: number;
    /** Sends `days`, `hours` and `minutes` too. */
    readonly parts?: boolean;
    /** The end follows from the duration alone. */
    readonly only?: boolean;
  };
  /** A picked end, and the duration that follows from it, are rounded up to so many minutes. */
  readonly step?: number;
  /** The text key for an end that is not after the start. */
  readonly fault?: string;
}

/** The description of the zone that is chosen in the form: the `zone` of a date-time field beside the window. */
export const windowZone = ({ values }: { readonly values: object }): string | undefined =>
  valueAt(values, `${ZONE}.description`) as string | undefined;

/** What a time zone is called in lists of them. */
export const zoneName = (code: string, description = '') => [code, description].filter(Boolean).join(' - ');

const zoneField: KindField = {
  label: 'PREFERENCES.TIMEZONE',
  control: 'search',
  in: ['create', 'edit'],
  store: ({ ID, NAME, description }: { ID: unknown; NAME: string; description?: string }) => ({
    ID,
    NAME,
    description,
  }),
  options: async ({ enterprise }) => {
    const zones = await inject(ConfigurationService).lookupOptions('TIME_ZONES', '', enterprise.enterprise_id);
    return zones.map((zone) => ({ ...zone, NAME: zoneName(zone.NAME, zone.description) }));
  },
  derive: () => {
    const own = inject(DatesService).getLoginUserTimeZoneDateFormat();
    const description = own.timeZoneDescription;
    return own.timeZoneID ? { ID: own.timeZoneID, NAME: zoneName(own.timeZoneCode, description), description } : null;
  },
};

/** Start and end as UTC instants, with a duration and a time zone if wanted, each following the others. */
export function timeWindow<T = Values>(declared: TimeWindow<NoInfer<T>>): KindLayout<T> {
  const { start, end, length = 120, zone, alsoNow = [], duration, step = 1, ...more } = declared as TimeWindow<Values>;
  const { fault = 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_START_END_DATE' } = more;
  const at = ({ values }: FormContext, name: string) => valueAt(values, name) as DateValue;
  const now = () => wholeMinute(new Date());
  const firstMinutes = (context: FormContext) =>
    minutesBetween(at(context, start), at(context, end)) ?? duration?.first ?? length;
  const minutes = (context: FormContext) => Number(duration && at(context, duration.name)) || length;
  const endOf = (context: FormContext, from = at(context, start)) => ({ [end]: endAfter(from, minutes(context)) });
  /** A `derive` that depends on nothing proposes a value once, for a field that is empty. */
  const proposed = { dependsOn: [], locked: false } as const;
  const moment = (first: (context: FormContext) => DateValue): Omit<KindField, 'label'> => ({
    control: 'datetime',
    zone: windowZone,
    ...proposed,
    derive: (context) => (context.mode === 'create' ? first(context) : null),
  });

  const entries: Record<string, Partial<KindField>> = {};
  if (zone)
    entries[ZONE] = {
      ...zoneField,
      ...proposed,
      changed: (context) => {
        // Emptying the picker is only the first half of choosing another zone.
        if (!context.values[ZONE]) return undefined;
        const from = now();
        return { ...Object.fromEntries([start, ...alsoNow].map((name) => [name, from])), ...endOf(context, from) };
      },
    };
  entries[start] = {
    label: 'COMMON_FIELDS.START_DATE',
    required: true,
    ...moment(now),
    changed: (context) => (duration && at(context, start) ? endOf(context) : undefined),
  };
  if (duration)
    entries[duration.name] = {
      label: 'COMMON_FIELDS.DURATION',
      control: 'duration',
      inputs: { proposed: duration.first },
      ...proposed,
      derive: (context) => (at(context, end) ? firstMinutes(context) : (duration.first ?? length)),
      changed: endOf,
      send: (context) => ({
        ...(!duration.name.startsWith('$') && { [duration.name]: minutes(context) }),
        ...(duration.parts && durationParts(minutes(context))),
      }),
    };
  entries[end] = {
    label: 'COMMON_FIELDS.END_DATE',
    required: true,
    ...moment((context) => endAfter(at(context, start) ?? now(), minutes(context))),
    locked: !!duration?.only,
    // A locked field is derived anew when a stored record is loaded.
    ...(duration?.only && {
      derive: (context) => at(context, end) ?? endAfter(at(context, start) ?? now(), minutes(context)),
    }),
    check: (context) => (isReversed(at(context, start), at(context, end)) ? fault : undefined),
    checksAtOnce: true,
    changed: (context) => {
      const between = minutesBetween(at(context, start), at(context, end), step);
      return { [end]: upToGrid(at(context, end), step), ...(duration && between && { [duration.name]: between }) };
    },
  };
  for (const name of alsoNow) entries[name] = moment(now);
  return groupOf<T>(entries, declared);
}
