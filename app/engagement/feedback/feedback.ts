/*
 * Declares the feedback pages: what is asked when giving feedback, and what can be changed
 * afterwards. A feedback may refer to a record of a chosen type, and the types on offer are cut
 * down to a fixed set. On editing, the title, type and picture are only shown, the status is open
 * to staff, and the message to its author while the feedback is open. The date and the acting
 * person are shown for information and worked out on the spot.
 */
import { inject } from '@angular/core';
import { isStaff } from '../../../domain/admin/users/administrators.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { showDate, STORED_LOCALE } from '../../../domain/dates/date-text.ts';
import { moved } from '../../../domain/dates/utc-offset.ts';
import { feedback, type Feedback, isOwnAndOpen } from '../../../domain/engagement/feedback/feedback.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { fullName } from '../../../domain/records/person.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { session } from '../../core/session/session.ts';
import { objectReferenceFields, objectTypes } from '../../framework/field-groups/object-reference-fields.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';

/**
 * Shared by the shown date and the stored one, so a change here also changes what is sent on
 * creation.
 */
const DAY = 'DD-MMM-YYYY';
/**
 * The current instant is moved by the person's offset before it is cut to a day; near midnight the
 * day could otherwise be a different one. Needs an injection context.
 */
const today = (locale?: string) => showDate(moved(new Date(), inject(DatesService).ownOffset()), DAY, locale);

/** The records that people have opinions about; many more pages have a table. */
const SUBJECTS: readonly PageKind[] = [
  'DIGITAL_ASEETS',
  'EVENTS',
  'FACILITIES',
  'FAQS',
  'FUNFACTS',
  'GROUP',
  'MESSAGES',
  'POLLS',
  'POST',
  'SURVEYS',
  'TEAM',
  'TOURNAMENTS',
  'TOURNAMENT_EVENTS',
  'TREASURE_HUNTS',
  'TUTORIALS',
];
/**
 * Keeps the types whose page_name is among the subjects, in the order in which they arrive. The
 * cast only satisfies the wider parameter type.
 */
const subjects = async (context: FormContext<Feedback>) =>
  (await objectTypes(context as unknown as FormContext)).filter((type) =>
    SUBJECTS.includes(valueAt(type, 'page_name') as PageKind),
  );

/**
 * Puts the last name first, as in "Doe, Jane". Without a user in the session both parts are empty
 * and the comma remains.
 */
function ownName(): string {
  const { l_name = '', f_name = '' } = session.user ?? {};
  return `${l_name}, ${f_name}`;
}

export const feedbacks = kind(feedback, {
  title: 'COMMON_PAGE_TITLES.FEEDBACK',
  base: '/feedback/feedback',
  paths: {
    list: '/feedback/list',
    create: '/feedback/feedback/feedback-create',
    edit: '/feedback/feedback/:id/feedback-edit',
  },
  fields: {
    $today: { ...shown<Feedback>('COMMON_FIELDS.DATE', () => today()), in: ['create'] },
    feedback_date: { label: 'COMMON_FIELDS.DATE', control: 'shown', view: { pattern: DAY }, in: ['edit', 'view'] },
    $author: {
      ...shown<Feedback>('FEEDBACK.GIVEN_BY', ({ record }) => fullName(record?.created_by)),
      in: ['edit', 'view'],
    },
    ...objectReferenceFields<Feedback>({
      fields: {
        'object.object_type': { options: subjects },
        'object.object_id': {
          required: false,
          // A record can be picked only after its type, since the type decides where to look. It
          // stays optional, so a feedback may name a type alone.
          locked: ({ values }) => !values.object?.object_type,
        },
      },
    }),
    feedback_type: { label: 'NEW_VARIABLES.FEEDBACK_TYPE', pick: 0 },
    feedback_message_title: { label: 'NEW_VARIABLES.FEEDBACK_MESSAGE_TITLE' },
    feedback_status: {
      label: 'COMMON_FIELDS.STATUS',
      in: ['edit', 'view'],
      required: true,
      // The status is still shown to everybody on these pages; only staff can change it.
      locked: () => !isStaff(session.role),
    },
    feedback_message: { label: 'COMMON_PAGE_TITLES.MESSAGE' },
    feedback_message_file_path: {
      label: 'FEEDBACK.PICTURE',
      frame: 'none',
      // When creating there is always room for a picture; later the field appears only if one was
      // stored, so no empty frame is left.
      when: ({ mode, record }) => mode === 'create' || !!record?.feedback_message_file_name,
    },
    $history: {
      // The dynamic import fetches the table when the block is asked for, not together with this
      // declaration.
      block: () => import('./feedback-history.component.ts').then((file) => file.FeedbackHistoryComponent),
      title: 'FEEDBACK.HISTORY',
      in: ['edit', 'view'],
    },
    ...inSection<Feedback>('FEEDBACK.NEW_ACTION', {
      $actedOn: { ...shown<Feedback>('COMMON_FIELDS.DATE', () => today()), in: ['edit'] },
      $actedBy: { ...shown<Feedback>('ACTION_HISTORY.ACTED_BY', ownName), in: ['edit'] },
      action_taken: { label: 'NEW_VARIABLES.ACTION_TAKEN', in: ['edit'] },
    }),
  },
  actions: { EDIT: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getFeedbackHeaders',
    lines: ['feedback_message_title', ['feedback_type', 'object.object_name'], ['feedback_status', 'feedback_date']],
    links: ['feedback_message_title'],
    empty: 'FEEDBACK.EMPTY',
  },
  create: {
    fields: { feedback_message: { label: 'FEEDBACK.MESSAGE' } },
    // The date field of the create form is only shown, so the value to be sent is made here. The
    // pattern spells out the month, which varies with the language, hence the fixed locale for
    // storage.
    body: () => ({ feedback_date: today(STORED_LOCALE) }),
    exit: 'list',
  },
  edit: {
    fields: {
      feedback_type: { control: 'shown' },
      feedback_message_title: { control: 'shown' },
      feedback_message: { locked: ({ record, me }) => !record || !isOwnAndOpen(record, me) },
      feedback_message_file_path: { control: 'shown' },
    },
  },
  view: {},
});
