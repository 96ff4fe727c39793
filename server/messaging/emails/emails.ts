import { email, type Email } from '../../../domain/messaging/email.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Server } from '../../engine/server.ts';
import type { Work } from '../../engine/work.ts';
import { checkedObject } from '../../notifications/index.ts';
import { recipientsOf } from './recipients.ts';

const statusOf = (work: Work, name: 'DRAFT' | 'SENT' | 'FAILED') => lookupRef(work, 'EMAIL_STATUSES', name);

/** One mail each, so that nobody learns the others' addresses. The record says afterwards when one did not go out. */
async function send(server: Server, record: Email, addresses: readonly string[]): Promise<void> {
  const mail = {
    replyTo: record.from,
    subject: record.subject,
    html: record.email_message ?? '',
    attachments: (record.attachments ?? []).map(({ original_name, file_path, file_name }) => ({
      filename: original_name,
      path: `${server.privateFiles.folder}/${file_path}/${file_name}`,
    })),
  };
  const failures: unknown[] = [];
  for (const to of addresses) await server.mailer.send({ ...mail, to }).catch((error: unknown) => failures.push(error));
  if (!failures.length) return;
  server.log('mail', failures[0]);
  await server.write(server.itself, async (work) =>
    work.records.update(email, record._id, {
      email_status: await statusOf(work, 'FAILED'),
      updated_by: record.updated_by,
    }),
  );
}

/** The addresses of the e-mail that a request publishes, on their way from `beforeWrite` to `afterWrite`. */
const outgoing = new WeakMap<Work, readonly string[]>();

export default [
  page('EMAILS', {
    names: { en: 'E-mails', hd: 'ई-मेल', sp: 'Correos' },
    application: 'MESSAGING',
    route: '/emails/emails/list',
    tables: ['emails'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'PUBLISH'] },
    places: [{ menu: 'MESSAGES', icon: 'envelope', order: 50 }],
  }),

  collection(email, {
    owned: ['email_status', 'count_recipients'],
    async beforeWrite(draft, work, before) {
      const { type } = draft;
      delete draft.type;
      if (before) delete draft.object;
      else draft.object = await checkedObject(work, draft.object);
      const { object, enterprise, from, cc, subject } = { ...before, ...draft } as Email;
      if (/[\r\n]/.test(`${from}${cc}${subject}`)) throw badRequest('A header has one line');
      if (type !== 'PUBLISH') {
        if (type || !before) draft.email_status = await statusOf(work, 'DRAFT');
        return;
      }
      if (!(await work.server.rights.can(work.caller, 'EMAILS', 'PUBLISH', enterprise.enterprise_id)))
        throw notAllowed();
      const addresses = [...new Set([...(await recipientsOf(work, object)), ...(cc ? [cc] : [])])];
      draft.email_status = await statusOf(work, addresses.length ? 'SENT' : 'FAILED');
      draft.count_recipients = addresses.length;
      outgoing.set(work, addresses);
    },
    afterWrite(record, work) {
      const { server } = work;
      const addresses = outgoing.get(work);
      const stored = structuredClone(record);
      if (addresses)
        work.afterCommit(
          () => void send(server, stored, addresses).catch((error: unknown) => server.log('mail', error)),
        );
    },
  }),
];
