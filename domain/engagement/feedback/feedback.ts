import { isStaff } from '../../admin/users/administrators.ts';
import type { ObjectReference } from '../../notifications/object-reference.ts';
import { date, image, lookup, object, text, list } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, PersonRef, TenantRecord } from '../../records/references.ts';

export interface FeedbackAction {
  action_taken: string;
  action_taken_date: string;
  action_taken_by: Pick<PersonRef, 'user_id' | 'f_name' | 'l_name'>;
}

/** What somebody says about one record, and what was done about it. */
export interface Feedback extends TenantRecord {
  feedback_date: string;
  object: ObjectReference;
  feedback_type: LookupRef;
  feedback_message_title: string;
  feedback_message: string;
  feedback_status: LookupRef;
  feedback_message_file_path?: string;
  feedback_message_file_name?: string;
  actions: FeedbackAction[];
  /** Sent with an update: the text of the history's next entry. */
  action_taken?: string;
}

/** Its author may reword feedback until somebody has taken it up. */
export const isOwnAndOpen = ({ created_by, feedback_status }: Feedback, me: number): boolean =>
  created_by?._id === me && feedback_status.lookup_name === 'OPEN';

export const feedback = core<Feedback>({
  path: 'feedback',
  display: 'feedback_message_title',
  search: ['feedback_message_title', 'feedback_message', 'object.object_name'],
  page: 'FEEDBACK',
  json: 'FeedbackData',
  fields: {
    feedback_date: date(),
    object: object({ required: true }),
    feedback_type: lookup('FEEDBACK_TYPES', { required: true }),
    feedback_message_title: text({ required: true, max: 150 }),
    feedback_message: text({ required: true, max: 4000 }),
    feedback_status: lookup('FEEDBACK_STATUSES'),
    feedback_message_file_path: image('feedbackImage', 'feedback_message_file_name'),
    action_taken: text({ max: 2000 }),
    actions: list({ owned: true }),
  },
  rules: [
    ({ object: about }, { before }) =>
      before || about?.object_id ? undefined : { text: 'FEEDBACK.NO_OBJECT', field: 'object.object_id' },
  ],
  actions: {
    EDIT: {
      when: (one, { me, role }) =>
        one.feedback_status.lookup_name !== 'CLOSED' && (isStaff(role) || isOwnAndOpen(one, me)),
    },
  },
  indexed: ['feedback_status.lookup_name', 'feedback_type.lookup_name'],
});
