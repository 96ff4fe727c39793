import type { ObjectReference } from '../notifications/object-reference.ts';
import { files, flag, object, richText, text, type StoredFile, number } from '../records/fields.ts';
import { core, type SettingsCore } from '../records/record-core.ts';
import { NOT_VALID } from '../records/rules.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** An e-mail to the people of one record, such as a group's members. */
export interface Email extends TenantRecord {
  object: ObjectReference;
  /** Where replies go; mails leave from the installation's own address. */
  from: string;
  cc?: string;
  subject: string;
  email_message?: string;
  attachments?: StoredFile[];
  /** What a request asks for; it is not stored. */
  type?: 'DRAFT' | 'PUBLISH';
  email_status: LookupRef;
  /** How many addresses it went to when it was last published. */
  count_recipients?: number;
  /** Only while it is going out, and only for the server: who is still to get it, and whether one mail has failed. */
  delivery?: { waiting: string[]; failed?: boolean };
  is_enabled: boolean;
}

export const email = core<Email>({
  path: 'emails',
  display: 'subject',
  search: ['subject', 'object.object_name'],
  page: 'EMAILS',
  json: 'emailData',
  fields: {
    object: object({ required: true, fixed: 'kept' }),
    from: text({ required: true, fixed: true, max: 120, format: 'email' }),
    cc: text({ max: 120, format: 'email' }),
    subject: text({ required: true, max: 200 }),
    email_message: richText(),
    attachments: files('emailFiles', { most: 10, anyKind: true }),
    type: text({ max: 20 }),
    is_enabled: flag(true),
    email_status: object({ owned: true }),
    count_recipients: number({ owned: true }),
    delivery: object({ owned: true }),
  },
  // A mail's header has one line.
  rules: [({ subject }) => (/[\r\n]/.test(subject ?? '') ? { text: NOT_VALID, field: 'subject' } : undefined)],
  indexed: [
    'subject',
    'email_status.lookup_name',
    'object.object_name',
    'object.object_type.page_name',
    'object.object_id',
  ],
});

/** The enterprise's option "emailSettings". */
export interface EmailSettings {
  emailConfigOptions?: { from?: string; subject?: string; signature?: string };
}

export const emailSettingsCore: SettingsCore<EmailSettings> = {
  fields: {
    'emailConfigOptions.from': text({ format: 'email', max: 120 }),
    'emailConfigOptions.subject': text({ max: 200 }),
    'emailConfigOptions.signature': richText(),
  },
};
