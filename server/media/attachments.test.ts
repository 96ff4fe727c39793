import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import type { Attachment } from '../../domain/media/attachment.ts';
import type { StoredRecord } from '../../domain/records/references.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import type { Visitor } from '../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, owner, member, stranger] = (await Promise.all(
  ['ridge.admin', 'ridge.athlete', 'ridge.member', 'harbour.admin'].map((account) => server.signIn(account)),
)) as [Visitor, Visitor, Visitor, Visitor];

type Entry = Partial<Attachment> & { content?: string };

/** A list as the app sends it: each entry behind its file, or behind the place of one that is stored. */
function formOf(entries: readonly Entry[], removed: readonly number[] = []): FormData {
  const form = new FormData();
  for (const { content, ...entry } of entries) {
    if (content !== undefined) form.append('fileObj', new Blob([content]), 'blob');
    else if (entry.file_path) form.append('fileObj', entry.file_path);
    form.append('fileData', JSON.stringify({ ...entry, ...(content !== undefined && { file_path: {} }) }));
  }
  form.append('deletedAttachments', removed.join());
  return form;
}

let host: { object_type: string; object_id: number };
const entry = (file_name: string, content = file_name): Entry => ({ ...host, file_name, content });
const send = (who: Visitor, entries: readonly Entry[], removed?: readonly number[]) =>
  who.ask('POST', 'attachments', formOf(entries, removed));
const query = () => `attachments?type=list&object_type=${host.object_type}&object_id=${host.object_id}`;
const stored = async () => (await owner.list<Attachment>(query())).rows;
const contents = async (file: Attachment) => (await owner.ask('GET', `/static/${file.file_path}`)).body;
const kept = () => readdir(join(server.dataFolder, 'private', 'attachments')).catch(() => []);

// People keep boats of their own, which all members see.
beforeEach(async () => {
  const { _id } = await owner.post('boats', { name: 'Aurora' });
  host = { object_type: 'LOOKUP_CODES', object_id: _id };
});

test('a list is sent whole: new files are kept with their entries, stored ones stay as they are', async () => {
  await send(owner, [entry('plan.txt', 'first'), entry('Plan.txt', 'second')]);
  const [first, second] = (await stored()) as [Attachment, Attachment];
  expect(first).toMatchObject({
    ...host,
    file_name: 'plan.txt',
    f_name: 'Arjun',
    l_name: 'Nair',
    user_name: 'Nair, Arjun',
  });

  const forged = { ...first, file_name: 'other.txt', file_path: second.file_path, user_profile_id: 1 };
  const added = {
    ...entry('bill.pdf', 'third'),
    user_profile_id: 1,
    l_name: 'Else',
    enterprise: { enterprise_id: 3 } as Attachment['enterprise'],
  };
  expect((await send(owner, [second, forged, added])).status).toBe(200);
  const [, , third] = (await stored()) as [Attachment, Attachment, Attachment];
  expect(await stored()).toEqual([first, second, third]);
  expect(third).toMatchObject({ l_name: 'Nair', user_profile_id: first.user_profile_id, enterprise: first.enterprise });
  expect(await Promise.all([first, second, third].map(contents))).toEqual(['first', 'second', 'third']);

  const download = await member.ask('GET', `/static/${third.file_path}`);
  expect(download.headers.get('content-disposition')).toContain('bill.pdf');
});

test('whoever sees a record sees its files, and whoever edits it changes them', async () => {
  await send(owner, [entry('plan.txt')]);
  const [file] = (await stored()) as [Attachment];
  const requests: ((who: Visitor) => Promise<{ status: number }>)[] = [
    (who) => who.ask('GET', query()),
    (who) => who.ask('GET', `/static/${file.file_path}`),
    (who) => send(who, [entry('more.txt')]),
    (who) => send(who, [], [file._id]),
    (who) => who.ask('DELETE', `attachments/${file._id}`),
    (who) => who.ask('PUT', `attachments/${file._id}`, { file_name: 'x' }),
    (who) => who.ask('GET', 'attachments'),
  ];
  const statuses = async (who: Visitor) => Promise.all(requests.map(async (request) => (await request(who)).status));
  expect(await statuses(member)).toEqual([200, 200, 403, 403, 403, 403, 403]);
  expect(await statuses(stranger)).toEqual([404, 404, 404, 404, 404, 404, 403]);
  expect(await statuses(server.visitor)).toEqual([401, 401, 401, 401, 401, 401, 401]);
  expect(await stored()).toEqual([file]);

  // Members don't see the books.
  const { rows } = await admin.list<StoredRecord>('financefiscalyears');
  host = { object_type: 'FINANCE_FISCAL_YEAR_SETTINGS', object_id: rows[0]!._id };
  expect((await statuses(member)).slice(0, 4)).toEqual([403, 200, 403, 403]);
  expect((await send(admin, [entry('year.txt')])).status).toBe(200);
});

test.each([
  ['ridge.member', 'posts', 'POST'],
  ['ridge.member', 'events', 'EVENTS'],
  ['ridge.member', 'groups', 'GROUP'],
  ['ridge.member', 'facilityreservations', 'RESERVATIONS'],
  ['ridge.member', 'surveys', 'SURVEYS'],
  ['ridge.member', 'donateprojects', 'DONATE_PROJECTS'],
  // An approved request for absence, and closed runs.
  ['harbour.employee', 'workabsences', 'WORK_ABSENCES'],
  ['harbour.hr.manager', 'workpayrolls', 'WORK_PAYROLL'],
  ['harbour.hr.manager', 'workattendances', 'WORK_ATTENDANCES'],
])('%s changes the files of those %s only that they may edit now', async (account, path, object_type) => {
  const who = await server.signIn(account);
  const { rows } = await who.list(`${path}?type=list`);
  const isDone = async (answer: Promise<{ status: number }>) => (await answer).status === 200;
  const editable = await Promise.all(rows.map(({ _id }) => isDone(who.ask('PUT', `${path}/${_id}`, {}))));
  expect(new Set(editable)).toEqual(new Set([true, false]));
  for (const [i, { _id }] of rows.entries()) {
    host = { object_type, object_id: _id };
    expect(await isDone(send(who, [entry('more.txt')])), `${_id}`).toBe(editable[i]);
    if (!editable[i]) continue;
    const [file] = (await who.list<Attachment>(query())).rows;
    expect((await who.ask('DELETE', `attachments/${file!._id}`)).status).toBe(200);
  }
});

test('a file that can not be taken leaves the whole list as it was', async () => {
  await send(owner, [entry('plan.txt')]);
  const before = [await stored(), await kept()];
  const cases: readonly [name: string, status: number, entries: readonly Entry[], removed?: readonly number[]][] = [
    ['a name that is taken', 409, [entry('new.txt'), entry('plan.txt')]],
    ['the same name twice', 409, [entry('new.txt'), entry('new.txt')]],
    ['a name that is too long', 400, [entry('x'.repeat(201))]],
    ['no name', 400, [entry(' ')]],
    [
      'an entry without its file',
      400,
      [entry('new.txt'), { ...host, file_name: 'other.txt', file_path: 'signing-key' }],
    ],
    ['an unknown record', 404, [{ ...entry('new.txt'), object_id: 5 }]],
    ['an unknown kind of record', 404, [{ ...entry('new.txt'), object_type: 'constructor' }]],
    ['ids that are none', 400, [entry('new.txt')], [NaN]],
  ];
  for (const [name, status, entries, removed] of cases)
    expect((await send(owner, entries, removed)).status, name).toBe(status);
  expect([await stored(), await kept()]).toEqual(before);
  expect((await send(owner, [entry('x'.repeat(200))])).status).toBe(200);
});

test('removed files are gone for good, with their record too', async () => {
  const before = await kept();
  await send(owner, [entry('a.txt'), entry('b.txt'), entry('c.txt')]);
  const [a, b, c] = (await stored()) as [Attachment, Attachment, Attachment];
  await owner.remove(`attachments/${a._id}`);
  // A new file takes the name of the one that goes.
  expect((await send(owner, [c, entry('b.txt', 'new')], [a._id, b._id])).status).toBe(200);
  expect(await Promise.all((await stored()).map(contents))).toEqual(['c.txt', 'new']);
  expect((await kept()).length).toBe(before.length + 2);

  await owner.remove(`boats/${host.object_id}`);
  expect((await owner.ask('GET', query())).status).toBe(404);
  expect((await owner.ask('GET', `/static/${c.file_path}`)).status).toBe(404);
  expect(await kept()).toEqual(before);
});
