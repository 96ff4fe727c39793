/*
 * Derives from the general activities a kind that belongs to one record, such as an event or a
 * poll. The subject is then fixed by the parent, so its type and name are shown instead of chosen,
 * and the list is narrowed to the record's page. Records named in CONSOLIDATED also get their own
 * create address and a button to the view with all memos in one piece. The routes call
 * activitiesOf with the page taken from the route and register the addresses built here.
 */
import type { PageKind } from '../../../domain/constants/pages.ts';
import { activitiesPath } from '../../../domain/crm/activities/activity-hosts.ts';
import { activity, type ActivityMemo, type ActivitySubject } from '../../../domain/crm/activities/activity.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { objectTypeText } from '../../framework/field-groups/object-reference-fields.ts';
import type { Kind } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { activities } from './activities.ts';

/** The kinds of record whose memos can be read in one piece, with the address of that view and their own word. */
export const CONSOLIDATED = {
  EVENTS: { word: 'events', path: '/events/:parentId/activities/eventactivity-consolidated-view' },
  FACILITIES: { word: 'facilities', path: '/facilities/facilities/:parentId/facility-activity-consolidated-view' },
  POLLS: { word: 'poll', path: '/polls/polls/:parentId/pollactivity-consolidated-view' },
  RESERVATIONS: {
    word: 'reservations',
    path: '/reservations/:parentId/reservations/reservationactivity-consolidated-view',
  },
} as const satisfies Partial<Record<PageKind, { word: string; path: string }>>;

/**
 * Cuts the last letter whatever it is: events gives /events/:parentId/event-memo-create, and poll
 * gives /poll/:parentId/pol-memo-create. The mount and the routes both call this, which keeps link
 * and route equal.
 */
export const memoCreatePath = (word: string): string => `/${word}/:parentId/${word.slice(0, -1)}-memo-create`;

const underSubject = under<ActivitySubject>(activity as never, {
  key: 'object.object_id',
  // Copies the subject's object reference into the values of the memo, where $objectType below
  // reads it.
  values: ({ object }) => ({ object }),
  name: ({ object }) => object.object_name,
});

/** The activities of one record of a page. Any page may take them, so the mount is made when it is opened. */
export function activitiesOf(page: string): Kind<ActivityMemo> {
  // The placeholder :parentId stays in the path; the real id belongs to the page that is opened.
  const base = activitiesPath(page, ':parentId');
  // The page can be any text from an address, so only own keys count; a plain lookup would also
  // find inherited names such as toString.
  const own = Object.hasOwn(CONSOLIDATED, page) ? CONSOLIDATED[page as keyof typeof CONSOLIDATED] : undefined;
  // Takes the two fields that choose a subject out of the form, and leaves the rest for the mount.
  const { 'object.object_type': _type, 'object.object_id': _id, ...fields } = activities.fields;
  return mount(activities, {
    base,
    paths: {
      create: own ? memoCreatePath(own.word) : `${base}/create`,
      edit: `${activities.base}/:id/edit`,
      consolidated: own?.path,
    },
    parent: underSubject,
    fields: {
      ...fields,
      $objectType: {
        ...shown<ActivityMemo>('COMMON_FIELDS.OBJECT_TYPE'),
        // Gives empty text as long as the values hold no object, and is derived again when
        // `object` changes.
        derive: ({ values }) => (values.object ? objectTypeText({ object: values.object }) : ''),
        dependsOn: ['object'],
      },
      'object.object_name': shown('COMMON_FIELDS.OBJECT_NAME'),
    },
    list: {
      title: () => 'COMMON_PAGE_TITLES.ACTIVITIES',
      // Adds the kind of record to the parent's object_id, which on its own does not say what kind
      // it belongs to.
      query: () => [['object.object_type.page_name', page]],
      lines: ['description', ['type', 'status', 'CREATION_DATE']],
      header: own && {
        CONSOLIDATED: {
          label: 'MEMO.CONSOLIDATED_VIEW',
          icon: 'align-left',
          right: 'VIEW',
          // The button exists only where `own` does, so the consolidated path is defined here.
          go: ({ pathTo }) => pathTo('consolidated'),
        },
      },
    },
  });
}
