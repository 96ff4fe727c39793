import { feedback, isOwnAndOpen } from '../../../domain/engagement/feedback/feedback.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { whereCallerOversees } from '../../engine/records/where-caller.ts';
import { inCircle } from '../../engine/session/caller.ts';
import { checkedObject } from '../../notifications/index.ts';

export default [
  page('FEEDBACK', {
    names: { en: 'Feedback', hd: 'प्रतिक्रिया', sp: 'Opiniones', te: 'అభిప్రాయం' },
    application: 'ENGAGEMENT',
    route: '/feedback/list',
    tables: ['feedback'],
    searchFields: ['feedback_message_title', 'feedback_message', 'feedback_type', 'feedback_status', 'feedback_date'],
    access: { external: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'TAKE_PART', icon: 'comment-dots', order: 500 }],
    search: { view: '/feedback/feedback/:id/view' },
  }),
  collection(feedback, {
    access: { remove: 'nobody' },
    visible: async ({ work }) => ({
      any: [{ path: 'created_by._id', is: work.caller.profileId }, await whereCallerOversees(work, 'FEEDBACK', 'EDIT')],
    }),
    async beforeWrite({ draft, work, before }) {
      const action_taken = draft.action_taken?.trim();
      delete draft.action_taken;
      if (!before) {
        draft.object = await checkedObject(work, draft.object);
        draft.feedback_status = await lookupRef(work, 'FEEDBACK_STATUSES', 'OPEN');
        draft.feedback_date ||= `${work.now.toISOString().slice(0, 10)}T00:00:00.000Z`;
        draft.actions = [];
        return;
      }
      const { caller, now } = work;
      for (const field of ['object', 'feedback_date', 'feedback_type', 'feedback_message_title'] as const)
        delete draft[field];
      if (!isOwnAndOpen(before, caller.profileId)) delete draft.feedback_message;
      if (!draft.feedback_status || !inCircle(caller, 'admins', before.enterprise.enterprise_id))
        delete draft.feedback_status;
      if (!action_taken) return;
      const { user_id, f_name, l_name } = caller.person;
      const entry = {
        action_taken,
        action_taken_date: now.toISOString(),
        action_taken_by: { user_id, f_name, l_name },
      };
      draft.actions = [...before.actions, entry];
    },
  }),
];
