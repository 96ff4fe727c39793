/*
 * Declares everything the app knows of emails as one kind: fields, actions, list, and the forms to
 * create and edit them. A new mail starts from the enterprise's stored settings, with a closing in
 * the writer's language. While it is written, the line of recipients is derived from the type of
 * record it is about. Sending is possible from the form's button or as an action on a stored mail,
 * and both show the same toast.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { emailClosing } from '../../../domain/messaging/email-closing.ts';
import { email, type Email, type EmailSettings } from '../../../domain/messaging/email.ts';
import { LoggerService } from '../../core/logger.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { objectReferenceFields } from '../../framework/field-groups/object-reference-fields.ts';
import { publishedPages } from '../../framework/field-groups/page-cascade.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { FormDeclaration } from '../../framework/forms/form-declaration.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { whileAnyRow } from '../../framework/lists/polling.ts';

/** By collection, as the server chooses them: several pages list the same records. */
const RECIPIENTS: Readonly<Record<string, string>> = {
  groups: 'TO_GROUP',
  events: 'TO_EVENT',
  liveevents: 'TO_EVENT',
  buyliveevents: 'TO_EVENT',
  publicevents: 'TO_EVENT',
  tournamentevents: 'TO_EVENT',
  userprofiles: 'TO_PERSON',
  athletes: 'TO_PERSON',
  coaches: 'TO_PERSON',
  workresources: 'TO_PERSON',
  crmsalesreps: 'TO_PERSON',
  clientcontracts: 'TO_CUSTOMER',
  clientbillsandpayments: 'TO_CUSTOMER',
  sponsorcontracts: 'TO_CUSTOMER',
  sponsorbillsandpayments: 'TO_CUSTOMER',
};

/**
 * Finds the published page whose name matches the mail's object type, then looks up the first
 * underlying table of its module in RECIPIENTS. A page on athletes gives EMAILS.TO_PERSON. No
 * object type, no such page or an unlisted table all end in EMAILS.TO_CONTACT.
 */
async function recipientsText(context: FormContext<Email>): Promise<string> {
  // Has to come before the await, since inject() works only while the injection context is active.
  const texts = inject(TranslateService);
  const name = context.values.object?.object_type?.page_name;
  const page = (await publishedPages(context as FormContext)).find(({ module }) => module.page_name === name);
  return texts.instant(
    `EMAILS.${RECIPIENTS[page?.module.underlying_tables?.[0]?.name ?? ''] ?? 'TO_CONTACT'}`,
  ) as string;
}

/**
 * Gives the first values of a new mail: sender, subject and a message that holds the closing.
 * Missing settings or a failed request give an empty object instead of a rejection.
 */
async function getEmailSettings({ enterprise }: FormContext<Email>): Promise<Partial<Email>> {
  // Both services are fetched up front: after the await below, and so in the catch block too,
  // inject() would throw.
  const logger = inject(LoggerService);
  const texts = inject(TranslateService);
  try {
    const query = [
      ['configoption_name', 'emailSettings'],
      ['enterprise.enterprise_id', enterprise.enterprise_id],
    ] as const;
    const { rows } = await inject(Collections).of(configOption).list(query, true);
    // Only the first row counts. No row, or one without emailConfigOptions, leaves settings
    // undefined.
    const settings = (rows[0]?.configoption_json as EmailSettings | undefined)?.emailConfigOptions;
    if (!settings) return {};
    const user = session.user;
    // The closing is put together from the translated regards, the user's name, the enterprise and
    // the signature, which may be missing and then counts as empty text.
    const email_message = emailClosing(
      texts.instant('EMAILS.REGARDS') as string,
      `${user?.f_name} ${user?.l_name}`,
      enterprise.enterprise_name,
      settings.signature ?? '',
    );
    return { from: settings.from, subject: settings.subject, email_message };
  } catch (error) {
    logger.setLoggerError('EmailCreateComponent', 'getEmailSettings', error);
    return {};
  }
}

/** Mails leave after the reply; the list shows what has become of them. */
const SENDING = 'EMAILS.SENDING';

/**
 * Shared by the create and edit forms. The buttons differ in the type they add to the body, DRAFT
 * or PUBLISH; only the second shows the sending toast.
 */
const form: FormDeclaration<Email> = {
  buttons: [
    { label: 'EMAILS.SAVE_DRAFT', body: { type: 'DRAFT' } },
    {
      label: 'EMAILS.SEND',
      body: { type: 'PUBLISH' },
      // Saving a draft has no such condition: without the right to publish, a person can still
      // write mails but isn't offered to send them.
      when: () => inject(RightsService).can('EMAILS', 'PUBLISH'),
      toast: SENDING,
    },
  ],
};

/**
 * The common part of the PUBLISH and SEND actions, which differ only in where and under what label
 * they appear. A change here reaches both.
 */
const publish: RecordAction<Email> = {
  right: 'PUBLISH',
  confirm: 'COMMON_CONFIRM_MESSAGES.CONFIRM_EMAIL_PUBLISH',
  declined: 'reload',
  // Publishing is an update of the stored record that sends nothing but the new type, so the
  // mail's text isn't touched.
  send: ({ _id }, _context, _answers, seen) =>
    inject(Collections).of(email).update(_id, { type: 'PUBLISH' }, undefined, seen),
  toast: SENDING,
  logAs: 'publish',
};

/**
 * The list keeps itself up to date while a row has the status SENDING, and rests once none has.
 * The create form asks for the object first; the edit form orders only cc and subject. Deleting
 * and publishing reload when they are declined.
 */
export const emails = kind(email, {
  title: 'COMMON_PAGE_TITLES.EMAILS',
  base: '/emails',
  paths: { list: '/emails/emails/list', view: '/emails/emails/:id/view' },
  fields: {
    ...objectReferenceFields<Email>(),
    $to: {
      label: 'EMAILS.TO',
      control: 'shown',
      derive: recipientsText,
      dependsOn: ['object.object_type'],
      // Without an object type there is nothing to derive the recipients from, so the line stays
      // away.
      when: ({ values }) => !!values.object?.object_type,
      wide: true,
    },
    from: { label: 'EMAILS.FROM' },
    cc: { label: 'EMAILS.CC' },
    email_status: { label: 'COMMON_FIELDS.STATUS', in: ['view'] },
    count_recipients: {
      label: 'EMAILS.RECIPIENTS',
      in: ['view'],
      // Compares with undefined on purpose: a count of 0 is still shown.
      when: ({ record }) => record?.count_recipients !== undefined,
    },
    subject: { label: 'EMAIL_SETTINGS.SUBJECT', wide: true },
    email_message: {
      label: 'COMMON_PAGE_TITLES.MESSAGE',
      inputs: { placeholder: 'RICH_TEXT.ENTER', height: '15rem' },
    },
    attachments: { label: 'ATTACHMENTS.ATTACHMENTS' },
  },
  actions: {
    DELETE: { declined: 'reload', logAs: 'delete' },
    EDIT: {},
    PUBLISH: { ...publish, sheet: false },
    // The sheet offers it whatever the status, so it goes by a name without the catalogue's rule for drafts.
    SEND: { ...publish, only: 'sheet', label: 'COMMON_BUTTONS.BUTTON_PUBLISH', icon: 'upload' },
    VIEW: {},
  },
  list: {
    columns: 'getEmailHeaders',
    cells: { 'object.object_name': ({ object }) => object.object_name },
    lines: ['subject', ['object.object_name', 'email_status'], 'createdAt'],
    links: ['subject'],
    empty: 'EMAILS.EMPTY',
    track: 'NOTIFICATION_LIST',
    rowPage: 'email',
    live: whileAnyRow<Email>(({ email_status }) => email_status.lookup_name === 'SENDING'),
  },
  create: {
    ...form,
    track: 'NOTIFICATION_CREATE',
    start: getEmailSettings,
    order: ['object.object_type', 'object.object_id', 'from', 'cc', 'subject'],
  },
  edit: { ...form, title: ({ subject }) => subject, order: ['cc', 'subject'] },
  view: { track: 'NOTIFICATION_CREATE', title: () => '' },
});
