import { email, type Email } from '../../../domain/messaging/email.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { job } from '../../engine/jobs/job.ts';
import { oncePer } from '../../engine/once-per.ts';
import { Queues } from '../../engine/queues.ts';
import type { Mail } from '../../engine/mail/mailer.ts';
import type { Server } from '../../engine/server.ts';
import type { Work } from '../../engine/work.ts';

export const statusOf = (work: Work, name: 'DRAFT' | 'SENDING' | 'SENT' | 'FAILED') =>
  lookupRef(work, 'EMAIL_STATUSES', name);

const mailOf = (server: Server, { from, subject, email_message, attachments }: Email, to: string): Mail => ({
  to,
  replyTo: from,
  subject,
  html: email_message ?? '',
  attachments: (attachments ?? []).map(({ original_name, file_path, file_name }) => ({
    filename: original_name,
    path: `${server.privateFiles.folder}/${file_path}/${file_name}`,
  })),
});

/** Strikes an address off; the last one settles the status. */
async function noteMail(work: Work, id: number, to: string, wentOut: boolean): Promise<void> {
  const record = await work.records.hold(email, id);
  if (!record?.delivery) return;
  const waiting = record.delivery.waiting.filter((address) => address !== to);
  const failed = record.delivery.failed || !wentOut;
  if (waiting.length) return work.records.updateQuietly(email, id, { delivery: { waiting, failed } });
  await work.records.update(email, id, {
    delivery: undefined,
    email_status: await statusOf(work, failed ? 'FAILED' : 'SENT'),
    updated_by: record.updated_by,
  });
}

/** One mail each, so that nobody learns the others' addresses. A stop repeats at most the mail that was on its way. */
async function sendWaiting(server: Server, id: number): Promise<void> {
  while (!server.isClosing) {
    const record = await server.read(server.itself, ({ records }) => records.get(email, id));
    const to = record?.delivery?.waiting[0];
    if (!record || !to) return;
    let wentOut = true;
    try {
      await server.mailer.send(mailOf(server, record, to));
    } catch (error) {
      // The next start repeats it.
      if (server.isClosing) return;
      wentOut = false;
      if (!record.delivery?.failed) server.log('mail', error);
    }
    await server.write(server.itself, (work) => noteMail(work, id, to, wentOut));
  }
}

const underWayOf = oncePer((_server: Server) => new Set<number>());
/** Each mail is noted in a change, so somebody's hundred e-mails wait for each other. */
const queuesOf = oncePer((_server: Server) => new Queues());

/** Sends in the background, unless that e-mail is being sent already. */
export function deliver(server: Server, { _id: id, updated_by: sender }: Email): void {
  const underWay = underWayOf(server);
  if (underWay.has(id)) return;
  underWay.add(id);
  void queuesOf(server)
    .run(String(sender?._id), 1, () => sendWaiting(server, id))
    .catch((error: unknown) => server.log('mail', error))
    .finally(() => underWay.delete(id));
}

export default job('interrupted e-mails', 10, async (server) => {
  const unfinished = await server.read(server.itself, ({ records }) =>
    records.find(email, { path: 'email_status.lookup_name', is: 'SENDING' }),
  );
  for (const one of unfinished) deliver(server, one);
});
