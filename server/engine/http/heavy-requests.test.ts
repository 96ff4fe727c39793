import { connect } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import JSZip from 'jszip';
import { expect, test } from 'vitest';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { writeWorkbook } from '../reports/workbooks.ts';
import { startTestServer } from '../testing/test-server.ts';
import type { Answer } from '../testing/visitor.ts';

const server = await startTestServer();
const [admin, platform, bystander] = await Promise.all(
  ['ridge.admin', 'super.admin', 'harbour.employee'].map((account) => server.signIn(account)),
);

const [group] = (await admin!.list('groups?type=list&limit=1')).rows;
const [organizer] = await admin!.get<StoredRecord[]>('events?type=coordinators');

/** Generous, for busy machines: without their limits, these requests take far longer. */
const LONGEST_WAIT = 5000;
const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });

const nested = (id: number) => `<div id=x${id}>`.repeat(2000);
const languages = Array.from({ length: 12 }, (_, id) => ({
  language: { language_id: id, language_code: `l${id}`, language_name: `${id}` },
  notes: nested(id),
}));

const series = (weekdays: number[], repeat_until: string | number) => ({
  event_name: 'Endless',
  organizer: { user_profile_id: organizer!._id },
  group: [{ group_id: group!._id }],
  privacy_type: code('PUBLIC'),
  event_location_type: code('ONLINE'),
  event_url: 'https://example.org',
  start_datetime: '1900-01-01T10:00:00.000Z',
  registration_close_datetime: '1900-01-01T10:00:00.000Z',
  duration: 60,
  seat_limit: 20,
  period: code('DAILY'),
  weekdays,
  repeat_until,
});
const contract = {
  contract_name: 'Ancient',
  contract_type: code('x'),
  payment_terms: code('MONTHLY'),
  licensing_mode: code('x'),
  currency_code: code('x'),
  amount_per_period: 1,
  description: 'x',
  end_date: '2200-01-01',
};

const gateway = (gateway_url: string) => ({
  configoption_name: 'paygatesettings',
  configoption_json: [{ gateway_url, payment_mode: code('PAYTM'), status: code('ACTIVE'), merchant_identifier: 'x' }],
});

/** A workbook with these rows, which is far smaller than what it holds. */
async function workbook(count: number, row: (number: number) => string): Promise<Uint8Array<ArrayBuffer>> {
  const zip = await JSZip.loadAsync(await writeWorkbook('Boats', { header: ['name'], rows: [] }));
  const sheet = 'xl/worksheets/sheet1.xml';
  const rows = Array.from({ length: count }, (_, i) => row(i + 1)).join('');
  const text = await zip.file(sheet)!.async('string');
  zip.file(sheet, text.replace(/<sheetData>.*<\/sheetData>/s, `<sheetData>${rows}</sheetData>`));
  return new Uint8Array(await zip.generateAsync({ type: 'arraybuffer', compression: 'DEFLATE' }));
}
const farOut = await workbook(700, (row) => `<row r="${row}"><c r="XFD${row}"><v>1</v></c></row>`);
const endless = await workbook(100_000, (row) => `<row r="${row}"><c r="A${row}"><v>1</v></c></row>`);
const imported = (file: Uint8Array<ArrayBuffer>) => {
  const about = { enterpriseId: 1, pageName: 'boats' };
  return admin!.ask('POST', 'importsdataapi', admin!.form(['importsData', about], ['excelFile', 'boats.xlsx', file]));
};

const cases: readonly [name: string, reason: string, ask: () => Promise<Answer>][] = [
  [
    'nested markup in each of twelve languages',
    'The markup is too complex',
    () => admin!.ask('POST', 'boats', { name: 'Matryoshka', language_translations: languages }),
  ],
  [
    'a record of lists in each other, before it is parsed',
    'The record is nested too deeply',
    () => admin!.ask('POST', 'boats', `{"name":"Well","crew":${'['.repeat(90_000)}`),
  ],
  [
    'an event on a weekday that never comes',
    'Not a valid value: weekdays',
    () => admin!.ask('POST', 'events', series([9], '2200-12-31')),
  ],
  [
    'an event until the last day that a date can have',
    'Not a valid value: repeat_until',
    () => admin!.ask('POST', 'events', series([], 8.64e15)),
  ],
  [
    'a monthly contract from the year -20000',
    'Not a valid value: start_date',
    () => platform!.ask('POST', 'contracts', { ...contract, start_date: Date.UTC(-20000, 0, 1) }),
  ],
  [
    'a payment gateway with a hundred thousand slashes',
    'Longer than 150 characters',
    () => admin!.ask('POST', 'configoptions', gateway(`https://example.org/${'/'.repeat(100_000)}a`)),
  ],
  [
    "a gateway's answer of twenty thousand fields",
    'More than 2000 fields',
    () =>
      server.visitor.ask('POST', 'payments', 'a[]=&'.repeat(20_000), {
        'content-type': 'application/x-www-form-urlencoded',
      }),
  ],
  ['a workbook whose cells stand in the last column', 'The sheet has no column registration', () => imported(farOut)],
  ['a workbook of a hundred thousand rows', 'More than 20000 rows: import them in parts', () => imported(endless)],
];

/**
 * What came back, and how much the server did for it in all and while somebody else waited for one answer. That is CPU time,
 * in milliseconds: other work on the machine makes it no longer.
 */
async function asking<Reply>(
  ask: () => Promise<Reply>,
  meanwhile: () => Promise<unknown> = () => bystander!.get('boats?limit=1'),
): Promise<{ reply: Reply; took: number; longest: number }> {
  const begin = await server.cpu();
  let [answered, longest, last] = [false, 0, begin];
  const answer = ask().finally(() => (answered = true));
  while (!answered) {
    await meanwhile();
    const now = await server.cpu();
    longest = Math.max(longest, now - last);
    last = now;
    await pause(20);
  }
  return { reply: await answer, took: last - begin, longest };
}

test.each(cases)('%s is refused (%s), and others are served meanwhile', async (_name, message, ask) => {
  const { reply, longest } = await asking(ask);
  expect(reply).toMatchObject({ body: { message } });
  expect(longest).toBeLessThan(LONGEST_WAIT);
});

test('all lookup codes, for ten people at once, come whole and in order while others are served', async () => {
  const path = new URL('api/v1/lookupcodes?sort=_id$1&enterpriseId=1', server.address);
  // Parsed only afterwards, or the test would keep itself waiting.
  const ask = async () => {
    const answer = await fetch(path, { headers: { token: admin!.token! } });
    expect(answer.headers.get('content-encoding')).toBe('gzip');
    return answer.text();
  };
  const { reply, took, longest } = await asking(() => Promise.all(Array.from({ length: 10 }, ask)));
  expect(longest).toBeLessThan(took / 3);
  expect(new Set(reply).size).toBe(1);
  const { rows, totalCount } = JSON.parse(reply[0]!) as ListReply<StoredRecord>;
  expect(rows.length).toBe(totalCount);
  expect(rows.map(({ _id }) => _id)).toEqual(rows.map(({ _id }) => _id).toSorted((a, b) => a - b));
});

const { _id } = await admin!.post('boats', { name: 'Wanted' });
const floods: readonly [name: string, ask: (i: number) => Promise<unknown>][] = [
  ['sign-ins', (i) => server.visitor.ask('POST', 'users?action=Login', { user_account: `nobody${i}`, password: 'x' })],
  ['changes of one record', (i) => admin!.put(`boats/${_id}`, { name: `Wanted ${i}` })],
  // Long ones: a hundred short ones take less time than one change. No two are alike, or the cache would answer.
  ['lists', (i) => admin!.get(`lookupcodes?enterpriseId=1&limit=${300 + i}`)],
];

test.each(floods)(
  'of a hundred %s at once, few come before what somebody else reads and writes',
  async (_name, ask) => {
    let answered = 0;
    const all = Array.from({ length: 100 }, (_, i) => ask(i).then(() => answered++));
    await Promise.race(all);
    await platform!.list('boats?limit=1');
    await platform!.post('boats', { name: 'Meanwhile' });
    expect(answered).toBeLessThan(50);
    await Promise.all(all);
  },
);

test('who changes something waits for one long change of somebody else, not for several', async () => {
  const [type] = (await admin!.list('lookuptypes?type=list&limit=1')).rows;
  const rename = (i: number) => admin!.put(`lookuptypes/${type!._id}`, { lookup_type_display_name: `Kind ${i}` });
  const change = () => bystander!.post('boats', { name: 'Between' });
  const { took, longest } = await asking(() => Promise.all(Array.from({ length: 20 }, (_, i) => rename(i))), change);
  expect(longest).toBeLessThan(took / 3);
});

test("whoever sends many drawings that take long to check keeps nobody else's waiting", async () => {
  const send = async (who = admin!, points = 1) => {
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><path d="M${'1 2 '.repeat(points)}"/></svg>`;
    const boat = who.form(['BoatData', { name: 'Painted' }], ['boatPicture', 'b.svg', drawing]);
    expect((await who.ask('POST', 'boats', boat)).status).toBe(200);
  };
  // Threads take long to start.
  await Promise.all([send(), send()]);
  const all = () => Promise.all(Array.from({ length: 12 }, () => send(admin, 300_000)));
  const { took, longest } = await asking(all, () => send(platform));
  expect(longest).toBeLessThan(took / 3);
});

test('reports that nobody waits for any more are not made, so the next one comes soon', async () => {
  const path = new URL('api/v1/boats?type=report', server.address);
  const report = async (signal?: AbortSignal) =>
    (await fetch(path, { headers: { token: admin!.token! }, signal })).text();
  expect(await report()).toContain('fileName');
  const begin = await server.cpu();
  for (let i = 0; i < 5; i++) await report();
  const took = ((await server.cpu()) - begin) / 5;
  const leave = new AbortController();
  const all = Array.from({ length: 150 }, () => report(leave.signal).catch(() => undefined));
  await Promise.race(all);
  await pause(5 * took);
  leave.abort();
  const left = await server.cpu();
  await report();
  expect((await server.cpu()) - left).toBeLessThan(30 * took);
});

test('a packet of some requests is answered in their order', async () => {
  const { port, hostname } = new URL(server.address);
  const find = (name: string) =>
    `GET /api/v1/boats?limit=1&search=${name} HTTP/1.1\r\nHost: x\r\ntoken: ${admin!.token}\r\n\r\n`;
  const names = Array.from({ length: 15 }, (_, i) => `Fleet${String.fromCharCode(65 + i)}`);
  for (const name of names) await admin!.post('boats', { name });
  const connection = connect(Number(port), hostname);
  let answers = '';
  const all = new Promise<void>((resolve) =>
    connection.on('data', (data) => {
      answers += data.toString('latin1');
      if (answers.split('totalCount').length > names.length) resolve();
    }),
  );
  connection.write(names.map(find).join(''));
  await all;
  expect(answers.match(/Fleet[A-O]/g)!.filter((name, i, found) => name !== found[i - 1])).toEqual(names);
  connection.destroy();
});

test('long records come whole and in order, however many make a piece', async () => {
  const notes = 'x'.repeat(90_000);
  const names = Array.from({ length: 12 }, (_, i) => `Barge ${String.fromCharCode(65 + i)}`);
  for (const name of names) await admin!.post('boats', { name, notes: name < 'Barge F' ? notes : 'short' });
  for (const [query, expected] of [
    ['search=Barge&sort=name$1', names],
    ['search=Barge&sort=name$-1&limit=8', names.toReversed().slice(0, 8)],
    ['search=Barge&sort=name$1&limit=5&skip=2', names.slice(5, 10)],
    ['sort=_id$-1&limit=10', names.toReversed().slice(0, 10)],
  ] as const) {
    const { rows, totalCount } = await admin!.list(`boats?${query}`);
    expect(rows.map((row) => (row as { name?: string }).name)).toEqual(expected);
    if (query.startsWith('search')) expect(totalCount).toBe(names.length);
  }
});

test('a published file of some megabytes comes whole, though it is written in pieces', async () => {
  const path = 'customscreenstaticcontent';
  const { rows } = await admin!.list<Record<string, unknown>>(`${path}?type=list&limit=1`);
  const { _id, ID, ...model } = rows[0]!;
  const content_page_description = `<p>${'Rules of the house. '.repeat(100_000)}</p>`;
  const content_page_display_name = 'House rules';
  await admin!.post(path, { ...model, content_page_display_name, content_page_description });
  const { headers, body } = await server.visitor.ask(
    'GET',
    '/assets/enterprises/1/custom_screen_static_content/en.json',
  );
  expect(headers.get('content-encoding')).toBe('gzip');
  expect(body).toContainEqual(expect.objectContaining({ content_page_display_name, content_page_description }));
});

test('long texts are found by what they hold now', async () => {
  const notes = (word: string) => `${'sailing and rowing on the water '.repeat(7000)}${word}`;
  const add = async (word: string) =>
    (await admin!.post<StoredRecord>('boats', { name: 'Log', notes: notes(word) }))._id;
  const boats = await Promise.all(Array.from({ length: 12 }, (_, i) => add(i % 2 ? 'ÉTÉ' : 'winter')));
  const found = (word: string) =>
    admin!.list(`boats?sort=_id$1&advSearchString=${encodeURIComponent(JSON.stringify({ notes: word }))}`);
  const inOrder = (isFound: (i: number) => boolean) => boats.filter((_, i) => isFound(i)).toSorted((a, b) => a - b);
  expect((await found('été')).rows.map(({ _id }) => _id)).toEqual(inOrder((i) => i % 2 === 1));

  await admin!.put(`boats/${boats[0]}`, { notes: notes('été') });
  await admin!.put(`boats/${boats[1]}`, { notes: 'Été' });
  await admin!.put(`boats/${boats[3]}`, { notes: 'Hiver' });
  await admin!.ask('DELETE', `boats/${boats[5]}`);
  expect((await found('été')).rows.map(({ _id }) => _id)).toEqual(inOrder((i) => [0, 1, 7, 9, 11].includes(i)));
});
