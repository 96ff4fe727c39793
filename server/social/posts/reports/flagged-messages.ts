import { lookup, number } from '../../../../domain/records/fields.ts';
import { userProfile } from '../../../../domain/admin/users/user-profile.ts';
import type { TenantRecord } from '../../../../domain/records/references.ts';
import { isBy } from '../../../../domain/social/posts/comments/comment-rules.ts';
import { flaggedMessage } from '../../../../domain/social/posts/reports/flagged-message.ts';
import { notAllowed, notFound } from '../../../engine/http/refusal.ts';
import { collection, action } from '../../../engine/records/collection.ts';
import { findReadable } from '../../../engine/records/read-records.ts';
import { upsert } from '../../../engine/records/upsert.ts';
import { addUserReport } from './flagged-users.ts';
import { tellOfUserReport } from './report-notices.ts';

const MESSAGE_ID = 'conversationmessage.conversation_message_id';

export default collection(flaggedMessage, {
  access: { write: 'nobody' },
  // As with posts, moderators don't learn who has reported them.
  visible: ({ work: { caller } }) => ({ not: { path: 'sent_by._id', is: caller.ownProfileIds } }),
  actions: {
    report: action({
      openTo: 'external',
      takes: {
        [MESSAGE_ID]: number({ required: true }),
        message_report_reason: lookup('REASONS_REPORT_POST', { required: true }),
      },
      async run({ work, values: { conversationmessage, message_report_reason } }) {
        // Looked up by name, since the chat's area builds on this one. Only participants may read a message.
        const messages = work.server.collection('conversationmessages');
        if (!messages) throw notFound();
        const message = (await findReadable(
          messages,
          conversationmessage!.conversation_message_id!,
          work,
        )) as TenantRecord & {
          plain_text?: string;
        };
        if (isBy(message, work.caller.profileId)) throw notAllowed('The message is the reporter’s own');
        const message_text = message.plain_text ?? '';
        // Moderators find it among the reports of its sender.
        const sender = await work.records.hold(userProfile, message.created_by?._id ?? 0);
        if (sender) {
          const report = await addUserReport(work, sender, work.caller.person, message_report_reason!, {
            message_text,
          });
          await tellOfUserReport(work, report, sender);
        }
        await upsert(work, flaggedMessage, [MESSAGE_ID, 'created_by._id'], {
          enterprise: message.enterprise,
          created_by: work.caller.person,
          conversationmessage: { conversation_message_id: message._id },
          message_report_reason,
          message_text,
          sent_by: message.created_by,
        });
        return { reported: true };
      },
    }),
  },
});
