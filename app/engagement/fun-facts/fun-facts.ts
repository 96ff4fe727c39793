/*
 * Declares the fun fact pages, once on their own and once under an enterprise. Each fact has a
 * display window, which the form handles as a start, an end and a length in minutes. On editing, a
 * new start takes the end along, so the length is kept. The list and the view page state the
 * length through the same function.
 */
import { inject } from '@angular/core';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { endAfter, minutesBetween, upToGrid } from '../../../domain/dates/time-window.ts';
import { funFact, type FunFact } from '../../../domain/engagement/fun-facts/fun-fact.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { timeWindow } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { FieldTexts } from '../../framework/views/field-texts.ts';

/**
 * Minutes, used both as the grid for the times and as the length of a new window.
 */
const STEP = 5;

/**
 * The length is never read from the record but worked out from its two instants, so it can't
 * disagree with them.
 */
const lengthText = ({ display_start_datetime, display_end_datetime }: FunFact) =>
  inject(FieldTexts).ofValue(minutesBetween(display_start_datetime, display_end_datetime), 'duration').text;

/**
 * Adds the zone code to a formatted instant, so that the view page tells which zone the time is
 * in. The instant must be set.
 */
const withZone = (name: 'display_start_datetime' | 'display_end_datetime') => ({
  text: ({ values }: FormContext<FunFact>) => {
    const dates = inject(DatesService);
    return `${dates.dbTimezoneFormatWithHours(values[name]!)} ${dates.getLoginUserTimeZoneDateFormat().timeZoneCode}`;
  },
});

/**
 * The mount below reuses this declaration, so a field or column changed here changes under an
 * enterprise as well.
 */
export const funFacts = kind(funFact, {
  title: 'FUN_FACTS.PAGE',
  recordTitle: 'COMMON_PAGE_TITLES.FUNFACT',
  base: '/enterprises/funfacts',
  paths: { list: '/enterprises/funfacts/list', create: '/enterprises/:enterpriseId/funfacts/create' },
  fields: {
    funfact: { label: 'NEW_VARIABLES.FUNFACT', wide: true },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...timeWindow<FunFact>({
      start: 'display_start_datetime',
      end: 'display_end_datetime',
      zone: true,
      length: STEP,
      step: STEP,
      duration: { name: '$minutes' },
      fields: {
        // The zone says only how the times are entered; the window stays.
        $zone: { changed: undefined },
        $minutes: { in: ['create', 'edit'] },
        display_start_datetime: { view: withZone('display_start_datetime') },
        display_end_datetime: { view: withZone('display_end_datetime') },
      },
    }),
    duration: {
      ...shown<FunFact>('COMMON_FIELDS.DURATION', ({ record }) => record && lengthText(record)),
      in: ['view'],
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  actions: { DELETE: { declined: 'reload' }, EDIT: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getFunfactColumnHeaders',
    cells: { duration: lengthText },
    lines: ['funfact', 'description', ['display_start_datetime', 'duration']],
    links: ['funfact'],
    wraps: true,
    track: 'FUNFACT_LIST',
  },
  create: {},
  edit: {
    fields: {
      display_start_datetime: {
        // Puts the start on the 5-minute grid and moves the end after it. A start of 10:05 with 30
        // in $minutes gives an end of 10:35. If $minutes is empty, zero or not a number, the
        // fallback is 5 and the end is 10:10. Without a start nothing is changed, and the end
        // computed from it is dropped.
        changed: ({ values }) => {
          const start = upToGrid(values.display_start_datetime, STEP);
          const end = endAfter(start, Number(values['$minutes']) || STEP);
          return start ? { display_start_datetime: start, display_end_datetime: end } : undefined;
        },
        checksAtOnce: true,
      },
    },
  },
  view: { track: 'FUNFACT_VIEW', title: () => '' },
});

/**
 * The same pages below one enterprise. The page has its own name, but rights are still looked up
 * under FUNFACTS. Editing and viewing have addresses without the parent's id, because the id of
 * the fact is enough there.
 */
export const funFactsOfEnterprise = mount(funFacts, {
  page: 'ENTERPRISE_FUNFACTS',
  rightsPage: 'FUNFACTS',
  base: '/enterprises/:parentId/funfacts',
  paths: { edit: '/enterprises/funfacts/:id/edit', view: '/enterprises/funfacts/:id/view' },
  parent: under(enterprise, {
    key: 'enterprise.enterprise_id',
    // Turns the parent record into the short form that a fact holds: an enterprise with _id 7
    // becomes enterprise_id 7 plus its two names.
    enterprise: ({ _id, enterprise_name, short_name }) => ({ enterprise_id: _id, enterprise_name, short_name }),
  }),
});
