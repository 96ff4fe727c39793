import { once } from 'node:events';
import { createServer, type AddressInfo } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';
import type { ClientBill } from '../../../domain/crm/clients/client-billing.ts';
import type { WorkClient } from '../../../domain/crm/clients/work-client.ts';
import type { CrmAccount } from '../../../domain/crm/sales/crm-account.ts';
import type { CrmQuote } from '../../../domain/crm/sales/deals.ts';
import { emailClosing } from '../../../domain/messaging/email-closing.ts';
import type { Email } from '../../../domain/messaging/email.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { TenantRecord } from '../../../domain/records/references.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import { newDataFolder } from '../../engine/testing/first-data.ts';
import { mailsTo } from '../../engine/testing/outbox.ts';
import { startServerProcess } from '../../engine/testing/server-process.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

const [server, offline] = await Promise.all([startTestServer(), startTestServer({ SMTP_URL: 'smtp://127.0.0.1:1' })]);
const admin = await server.signIn('ridge.admin');
const [group] = await admin.get<{ ID: number }[]>('groups?type=drop&search=basketball');
const draft = {
  object: { object_type: { page_name: 'GROUP' }, object_id: group!.ID },
  from: 'coach@ridge.example.org',
  cc: 'driver@example.org',
  subject: 'Away game',
  email_message: '<p>Bus at eight</p><script>alert(1)</script>',
};
const statusOf = async (who: Visitor, id: number) => (await who.get<Email>(`emails/${id}`)).email_status.lookup_name;

it('keeps a draft, and on publishing mails it with its files to the group and the copy address', async () => {
  // Somebody who has closed the account stays in its groups.
  const leaver = await server.signIn('ridge.athlete');
  const [profile] = (await leaver.list('userprofiles')).rows;
  const { USER_STATUSES } = await leaver.get<Record<string, LookupRef[]>>(
    '/assets/enterprises/1/lookup_codes/list/en.json',
  );
  const status = USER_STATUSES!.find(({ lookup_name }) => lookup_name === 'DEACTIVATE');
  expect((await leaver.ask('PATCH', `userprofiles/${profile!._id}`, { status })).status).toBe(200);
  const form = admin.form(['emailData', { ...draft, type: 'DRAFT' }], ['emailFiles', 'route.pdf', '%PDF-1.4 route']);
  const { _id, email_status } = await admin.post<Email>('emails/', form);
  expect(email_status.lookup_name).toBe('DRAFT');
  expect(await mailsTo(server.dataFolder, draft.cc, 0)).toEqual([]);

  const sent = await admin.put<Email>(`emails/${_id}`, { subject: 'Away game on Saturday', type: 'PUBLISH' });
  expect(sent).toMatchObject({
    email_status: { lookup_name: 'SENDING' },
    attachments: [{ original_name: 'route.pdf' }],
  });
  expect(sent).not.toHaveProperty('delivery');
  await expect.poll(() => statusOf(admin, _id)).toBe('SENT');
  expect(await mailsTo(server.dataFolder, draft.cc)).toHaveLength(1);
  const [mail] = await mailsTo(server.dataFolder, 'ridge.member@example.org');
  for (const part of [
    'From: no-reply@localhost',
    `Reply-To: ${draft.from}`,
    'Bus at eight',
    'route.pdf',
    btoa('%PDF-1.4 rou'),
  ])
    expect(mail).toContain(part);
  expect(mail).not.toMatch(/<script|ridge\.athlete/);
  for (const other of ['fan', 'athlete'])
    expect(await mailsTo(server.dataFolder, `ridge.${other}@example.org`, 0)).toEqual([]);
});

it('mails what is about a customer to its contact persons, and what is about an employee to them', async () => {
  const [known] = (await admin.list('crmquotes?type=list')).rows;
  const { contact_details } = await admin.get<CrmQuote>(`crmquotes/${known!._id}`);
  const person = { ...contact_details[0]!, _id: undefined, email: 'buyer@example.org' };
  await admin.put(`crmquotes/${known!._id}`, { contact_details: [...contact_details, person] });
  // An imported client has no primary contact.
  const [client] = (await admin.list('clients?type=list')).rows;
  const { address } = await admin.get<WorkClient>(`clients/${client!._id}`);
  const contacts = ['one', 'two'].map((name) => ({ fname: name, lname: name, email: `${name}@example.org` }));
  await admin.put(`clients/${client!._id}`, { contacts, address: { ...address, email: '' } });
  const [coach] = (await admin.list('workresources?type=list&search=bennett')).rows;
  const recipients = async (page_name: string, object_id: number) => {
    const object = { object_type: { page_name }, object_id };
    const mail = { ...draft, object, cc: '', subject: `About ${page_name}`, type: 'PUBLISH' };
    const { count_recipients } = await admin.post<Email>('emails', mail);
    const sent = async () =>
      (await mailsTo(server.dataFolder, '', 0)).filter((one) => one.includes(`Subject: ${mail.subject}`));
    await expect.poll(async () => (await sent()).length).toBe(count_recipients);
    return (await sent()).map((one) => /To: (.*)/.exec(one.replace(/Reply-To.*/, ''))?.[1]);
  };
  expect((await recipients('CRM_QUOTES', known!._id)).toSorted()).toEqual(
    [...contact_details.map(({ email }) => email), 'buyer@example.org'].toSorted(),
  );
  expect((await recipients('CLIENT', client!._id)).toSorted()).toEqual(contacts.map(({ email }) => email));
  const { rows: bills } = await admin.list<ClientBill>('clientbillsandpayments?type=list&limit=100');
  const bill = bills.find(({ client_id }) => client_id === client!._id);
  expect((await recipients('CLIENT_BILLS_AND_PAYMENTS', bill!._id)).toSorted()).toEqual(
    contacts.map(({ email }) => email),
  );
  expect(await recipients('WORK_RESOURCES', coach!._id)).toEqual(['ridge.coach@example.org']);
  // Without an address, it goes to who has entered it, while they still have the page.
  const { _id: _, ...stored } = await admin.get<CrmAccount>(
    `crmaccounts/${(await admin.list('crmaccounts')).rows[0]!._id}`,
  );
  const office = await server.signIn('ridge.office');
  const names = { account_name: 'Larch', account_short_name: 'Larch', account_num: 'L1' };
  const larch = { ...stored, ...names, contact_details: [], address: { ...stored.address, email: '' } };
  const { _id: entered } = await office.post<CrmAccount>('crmaccounts', larch);
  expect(await recipients('CRM_ACCOUNTS', entered)).toEqual(['ridge.office@example.org']);
  const giveBack = await setRights(admin, 'ADMIN', { 'CRM_ACCOUNTS/actions/view': false });
  await expect(recipients('CRM_ACCOUNTS', entered)).rejects.toThrow('400');
  await giveBack();
  // Whoever has reported a post can't open the reports.
  const report = (await admin.list<TenantRecord>('flaggedposts?type=list')).rows[0]!;
  expect(await recipients('FLAGGED_POSTS', report._id)).toHaveLength(1);
});

it('shows an office only what is about records that it can open, and sends nothing to the people of others', async () => {
  const office = await server.signIn('ridge.office');
  const { organizer, privacy_type } = (await admin.list<Group>('groups?type=list&search=Staff Room')).rows[0]!;
  const found = async (group_name: string) =>
    (await admin.post<Group>('groups', { group_name, organizer: organizer.user_profile_id, privacy_type }))._id;
  const [hidden, gone] = [await found('Counselling'), await found('Mediation')];
  const about = (object_id: number) => ({ object: { object_type: { page_name: 'GROUP' }, object_id } });
  const ids: number[] = [];
  for (const object of [{}, about(hidden), about(gone)])
    ids.push((await admin.post<Email>('emails', { ...draft, ...object, type: 'DRAFT' }))._id);
  expect((await admin.ask('DELETE', `groups/${gone}`)).status).toBe(200);
  const seen = async () => {
    const { rows } = await office.list<Email>('emails?type=list&limit=100');
    const opened = await Promise.all(ids.map((id) => office.ask('GET', `emails/${id}`)));
    return ids.map((id, i) => [rows.some(({ _id }) => _id === id), opened[i]!.status]);
  };
  const [shown, closed] = [
    [true, 200],
    [false, 404],
  ];
  expect(await seen()).toEqual([shown, shown, shown]);
  const giveBack = await setRights(admin, 'ADMIN', { 'GROUP/actions/edit': false });
  expect(await seen()).toEqual([shown, closed, closed]);
  const mail = { ...draft, ...about(hidden), type: 'PUBLISH' };
  expect((await office.ask('POST', 'emails', mail)).status).toBe(403);
  await giveBack();
});

it('refuses a second header line, and a record of another enterprise', async () => {
  expect((await admin.ask('POST', 'emails', { ...draft, subject: 'Hi\r\nBcc: all@example.org' })).status).toBe(400);
  expect((await (await server.signIn('harbour.admin')).ask('POST', 'emails', draft)).status).toBe(400);
});

it('refuses an e-mail that nobody would get, and leaves the draft as it was', async () => {
  const poll = (await admin.list<{ _id: number }>('polls?limit=1')).rows[0]!;
  const object = { object_type: { page_name: 'POLLS' }, object_id: poll._id };
  const { _id } = await admin.post<Email>('emails', { ...draft, object, type: 'DRAFT' });
  expect((await admin.ask('DELETE', `polls/${poll._id}`)).status).toBe(200);
  const sent = await admin.ask('PUT', `emails/${_id}`, { type: 'PUBLISH' });
  expect(sent).toMatchObject({ status: 400, body: { text: 'EMAILS.NO_RECIPIENTS' } });
  expect(await statusOf(admin, _id)).toBe('DRAFT');
});

it('says so when the mail server did not take it', async () => {
  const sender = await offline.signIn('ridge.admin');
  const { _id } = await sender.post<Email>('emails', { ...draft, type: 'PUBLISH' });
  await expect.poll(() => statusOf(sender, _id)).toBe('FAILED');
});

it('goes on with the rest after a stop', async () => {
  // A mail server that never greets holds the first mail up.
  const silent = createServer((socket) => socket.on('error', () => undefined)).listen(0, '127.0.0.1');
  await once(silent, 'listening');
  const folder = await newDataFolder();
  let running = await startServerProcess(folder, {
    SMTP_URL: `smtp://127.0.0.1:${(silent.address() as AddressInfo).port}`,
  });
  onTestFinished(() => running.stop().finally(() => silent.close()));
  const signIn = () => new Visitor(running.address).signIn('ridge.admin', 'secret');
  const { _id, count_recipients } = await (await signIn()).post<Email>('emails', { ...draft, type: 'PUBLISH' });
  await running.kill();

  running = await startServerProcess(folder);
  const sender = await signIn();
  await expect.poll(() => statusOf(sender, _id)).toBe('SENT');
  const mails = await mailsTo(folder, '', 0);
  expect(mails.filter((mail) => mail.includes(`Subject: ${draft.subject}`))).toHaveLength(count_recipients!);
});

it('closes with escaped names and a single greeting', () => {
  expect(emailClosing('With regards', 'Ann <i>', 'R & D', 'With regards With regards <u>Office</u>')).toBe(
    `${'<div><br></div>'.repeat(4)}With regards, <br> <b>Ann &lt;i&gt;</b><br> <b>R &amp; D</b><br><u>Office</u>`,
  );
});
