/*
 * Describes activities as a kind of record: its form fields, row actions, list, calendar and
 * pages, for the framework to build from. The description is plain data with small functions that
 * receive the page's context when they are needed. calendarOf derives a second kind from a given
 * one, with the same base and paths but a list that starts as a month. The routes use both, and
 * the activities of a single record are mounted from the same description.
 */
import { inject } from '@angular/core';
import { takesActivities } from '../../../domain/crm/activities/activity-hosts.ts';
import { activity, type ActivityMemo } from '../../../domain/crm/activities/activity.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { actions, enterprise, figure, lookup, text } from '../../framework/columns/column.ts';
import { objectReferenceFields, objectTypes } from '../../framework/field-groups/object-reference-fields.ts';
import { publishedPages } from '../../framework/field-groups/page-cascade.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { kind, type Kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';

/**
 * Loads pages and types side by side, then keeps a type if at least one published page has its ID
 * as module.page_id and takes activities. A type whose pages all refuse them is not offered.
 */
async function typesThatTakeActivities(context: FormContext) {
  const [pages, types] = await Promise.all([publishedPages(context), objectTypes(context)]);
  return types.filter(({ ID }) => pages.some((page) => page.module.page_id === ID && takesActivities(page)));
}

/**
 * Creating and editing share this, so both bodies carry the enterprise of the form's context under
 * the name enterpriseData.
 */
const withEnterprise = ({ enterprise: enterpriseData }: FormContext<ActivityMemo>) => ({ enterpriseData });

export const activities = kind(activity, {
  title: 'COMMON_PAGE_TITLES.ACTIVITIES',
  recordTitle: 'ACTIVITIES.ACTIVITY',
  base: '/activities/activities',
  paths: { create: '/memos/memo-create' },
  fields: {
    ...objectReferenceFields<ActivityMemo>({
      fields: { 'object.object_type': { options: typesThatTakeActivities as never } },
    }),
    description: { label: 'MEMOS.MEMO' },
    type: { label: 'MEMO.MEMO_TYPE' },
    call_type: { label: 'MEMO.CALL_TYPE' },
    script: { label: 'MEMO.SCRIPT' },
    action: { label: 'MEMO.REQUIRED_ACTION' },
    required_date: { label: 'MEMO.REQUIRED_DATE' },
    assigned_to: { label: 'MEMO.ASSIGNED_TO' },
    status: { label: 'COMMON_FIELDS.STATUS' },
  },
  actions: {
    VIEWCALENDER: {
      label: 'COMMON_BLOCK_TITLES.CALENDAR',
      icon: 'calendar-days',
      only: 'sheet',
      // routes.ts registers the calendar under the same ending, so the two have to change
      // together.
      go: (_, { pathTo }) => `${pathTo('list')}/calendar`,
    },
    EDIT: {},
    VIEW: {},
  },
  list: {
    columns: [
      enterprise,
      text('object.object_type.page_display_name', 'COMMON_FIELDS.OBJECT_TYPE'),
      text('object.object_name', 'COMMON_FIELDS.OBJECT_NAME'),
      text('description', 'ACTIVITIES.ACTIVITY'),
      lookup('type', 'ACTIVITIES.ACTIVITY_TYPE', 'types.lookup_name'),
      figure('CREATION_DATE', 'NEW_VARIABLES.DATE_AND_TIME'),
      actions('memos'),
    ],
    cells: {
      // The row is formatted from createdAt, whatever the column is called. inject works only in
      // an injection context, so this function has to be called in one.
      CREATION_DATE: ({ createdAt }) => inject(DatesService).getTimezoneFormatWithHours(createdAt),
    },
    lines: ['object.object_name', 'description', ['type', 'status', 'CREATION_DATE']],
    tiles: true,
    calendar: { title: ({ object }) => object.object_name, endsDue: true },
    // A view named in the menu's query settles the matter before the profile is requested.
    // Undefined means that this function has no preference.
    async startView({ me, menuQuery }) {
      if (menuQuery['defaultView']) return undefined;
      // inject runs before the await, while the injection context still exists; after an await it
      // would throw. A truthy default_view in the profile opens the calendar.
      return (await inject(RecordLookups).getUserProfileDetails(me)).default_view ? 'CALENDAR_VIEW' : undefined;
    },
  },
  create: {
    fields: { type: { pick: 0, required: true }, status: { pick: 3 } },
    body: withEnterprise,
  },
  edit: {
    title: ({ object }) => object.object_name,
    order: ['description', 'call_type', 'script', 'assigned_to'],
    body: withEnterprise,
  },
  view: { title: ({ object }) => object.object_name },
});

/** The same activities, opened as a month. */
export const calendarOf = (listed: Kind<ActivityMemo>): Kind<ActivityMemo> =>
  mount(listed, {
    base: listed.base,
    paths: listed.paths,
    list: {
      title: () => 'ACTIVITIES.CALENDAR',
      track: 'TASK_CALENDAR',
      // A fixed answer in place of the look into the profile, so this address opens as a month
      // whatever the person prefers.
      startView: () => Promise.resolve('CALENDAR_VIEW'),
      header: {
        LIST: {
          label: 'COMMON_BUTTONS.BUTTON_LIST',
          icon: 'list',
          right: true,
          go: ({ pathTo }) => `${pathTo('list')}?default_view=LIST_VIEW`,
        },
      },
    },
  });
