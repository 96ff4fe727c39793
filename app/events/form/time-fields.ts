import { endAfter, isReversed } from '../../../domain/dates/time-window.ts';
import { offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import type { Event } from '../../../domain/events/event.ts';
import { repeats, repeatsByWeekday } from '../../../domain/events/recurrence.ts';
import { languageTag } from '../../../domain/admin/config/languages.ts';
import { session } from '../../core/session/session.ts';
import { timeWindow, windowZone } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';

const CLOSES_AFTER_START =
  'COMMON_VALIDATION_MESSAGES.VALID_REGISTRATION_CLOSE_TIME_SHOULD_LESSTHAN_EQUAL_EVENT_STARTTIME';
const IN_FORMS = { in: ['create', 'edit'] } as const;

/** Of a copy, registration closes before the start already. */
const copyClosesEarly = ({ values, variant }: FormContext<Event>) =>
  variant === 'copy' && isReversed(values.registration_close_datetime, values.start_datetime)
    ? CLOSES_AFTER_START
    : undefined;

/** Until it is chosen it follows the start: left at the present moment, it would let nobody register. */
function proposedClose({ values, mode, variant }: FormContext<Event>) {
  if (mode === 'edit' || values['$isCloseChosen']) return values.registration_close_datetime;
  return endAfter(values.start_datetime, variant === 'copy' ? -60 : 0);
}

function weekdays() {
  const language = languageTag(session.language);
  const names = new Intl.DateTimeFormat(language, { weekday: 'long', timeZone: 'UTC' });
  // The first of January 2023 was a Sunday.
  return Array.from({ length: 7 }, (_, ID) => ({ ID, NAME: names.format(Date.UTC(2023, 0, 1 + ID)) }));
}

export const timeFields: KindLayout<Event> = {
  ...timeWindow<Event>({
    start: 'start_datetime',
    end: 'end_datetime',
    zone: true,
    alsoNow: ['registration_close_datetime'],
    duration: { name: 'duration', first: 0, parts: true, only: true },
    fields: {
      start_datetime: IN_FORMS,
      duration: IN_FORMS,
      end_datetime: IN_FORMS,
      registration_close_datetime: {
        ...IN_FORMS,
        label: 'COMMON_FIELDS.REGISTRATION_CLOSE_DATE',
        dependsOn: ['start_datetime'],
        derive: proposedClose,
        changed: () => ({ $isCloseChosen: true }),
        check: copyClosesEarly,
        checksAtOnce: true,
      },
    },
  }),
  period: { label: 'EVENTS.PERIOD', pick: 0, in: ['create', 'view'] },
  repeat_until: {
    label: 'EVENTS.REPEAT_UNTIL',
    in: ['create', 'view'],
    when: ({ values }) => repeats(values),
    send: (context) => ({
      repeat_until: context.values.repeat_until,
      utc_offset: offsetMinutes(offsetText(windowZone(context))),
    }),
  },
  weekdays: {
    label: 'EVENTS.WEEKDAYS',
    in: ['create'],
    control: 'checks',
    options: weekdays,
    when: ({ values }) => repeatsByWeekday(values),
  },
};
