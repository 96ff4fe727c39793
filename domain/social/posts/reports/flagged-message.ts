import { lookup } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef, PersonRef, TenantRecord } from '../../../records/references.ts';

export interface MessageReport {
  conversationmessage: { conversation_message_id: number };
  message_report_reason: LookupRef;
}

/** One person's report of a chat message. It keeps the text, which its sender could delete. */
export interface FlaggedMessage extends TenantRecord, MessageReport {
  message_text: string;
  sent_by?: PersonRef;
}

export const flaggedMessage = core<FlaggedMessage>({
  path: 'flaggedmessages',
  display: 'message_text',
  page: 'FLAGGED_POSTS',
  fields: { message_report_reason: lookup('REASONS_REPORT_POST') },
  indexed: ['conversationmessage.conversation_message_id'],
});
