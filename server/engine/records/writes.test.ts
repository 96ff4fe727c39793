import { expect, test } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import { CHANGED_MEANWHILE, faultsIn, type Ruled, TOO_LONG } from '../../../domain/records/rules.ts';
import { type Boat, boat } from '../testing/boat.ts';
import { startTestServer } from '../testing/test-server.ts';

const server = await startTestServer();
const [platform, admin, member, harbour] = await Promise.all(
  ['super.admin', 'ridge.admin', 'ridge.athlete', 'harbour.admin'].map((account) => server.signIn(account)),
);

const ENDS_TOO_EARLY = 'VALID_NOBLANK_END_DATE_GREATER_START';

const bytes = (text: string) => Uint8Array.from(text.padEnd(16), (letter) => letter.charCodeAt(0));
const PNG = bytes('\x89PNG\r\n\x1a\n');

test('a change keeps what it does not name, at the top and in fields that are merged', async () => {
  const crew = [
    { name: 'Kim', role: 'cook' },
    { name: 'Lee', role: 'mate' },
  ];
  const { _id, updatedAt } = await admin!.post<Boat>('boats', {
    name: 'Aurora',
    notes: 'old',
    berth: { pier: 'A', number: '1' },
    crew,
  });
  const changed = await admin!.put<Boat>(`boats/${_id}`, { notes: '', berth: { number: '2' }, crew: [crew[1]] });
  expect(changed).toMatchObject({ name: 'Aurora', notes: '', berth: { pier: 'A', number: '2' } });
  expect(changed.crew).toEqual([crew[1]]);
  expect(changed.updatedAt > updatedAt).toBe(true);
  expect(await admin!.get(`boats/${_id}`)).toMatchObject({ name: 'Aurora', berth: { pier: 'A', number: '2' } });
});

test('a change to a version that is no longer the last one is refused, when the sender names it', async () => {
  const { _id, updatedAt } = await admin!.post<Boat>('boats', { name: 'Shared' });
  const change = (notes: string, seen?: string) =>
    admin!.ask('PUT', `boats/${_id}`, { notes }, seen === undefined ? {} : { 'if-match': `"${seen}"` });
  const first = await change('first', updatedAt);
  expect([first.status, (await change('second', updatedAt)).body]).toEqual([
    200,
    expect.objectContaining({ statusCode: 409, text: CHANGED_MEANWHILE }),
  ]);
  expect(await admin!.get(`boats/${_id}`)).toMatchObject({ notes: 'first' });
  expect((await change('second', (first.body as Boat).updatedAt)).status).toBe(200);
  expect((await change('third')).status).toBe(200);
  const sail = (seen: string) => admin!.ask('PATCH', `boats/${_id}?action=Sail`, {}, { 'if-match': seen });
  const { updatedAt: last } = await admin!.get<Boat>(`boats/${_id}`);
  expect([(await sail(updatedAt)).status, (await sail(last)).status]).toEqual([409, 200]);
});

test('what is fixed is refused or kept as it was, in objects and lines too', async () => {
  const [yard, other] = [
    await admin!.post<Boat>('boats', { name: 'Old yard' }),
    await admin!.post<Boat>('boats', { name: 'New yard' }),
  ];
  const made = await admin!.post<Boat>('boats', {
    name: 'Heirloom',
    hull_number: 'H1',
    builder: yard._id,
    origin: { yard: 'Kiel', notes: 'oak' },
    repairs: [{ work: 'Mast', ordered_by: 'Kim' }],
  });
  const [mast] = made.repairs!;
  const { builder, origin } = made;
  const cases: [body: object, stored: object | 'refused'][] = [
    [{ hull_number: 'H2' }, 'refused'],
    [{ hull_number: '' }, 'refused'],
    [
      { ...made, name: 'Heir' },
      { name: 'Heir', hull_number: 'H1', builder },
    ],
    [
      { builder: other._id, notes: 'new' },
      { builder, notes: 'new' },
    ],
    [{ builder: null }, { builder }],
    [{ builder: 987654 }, { builder }],
    [{ origin: { yard: 'Bremen', notes: 'elm' } }, { origin: { ...origin, notes: 'elm' } }],
    [{ origin: null }, { origin: { yard: 'Kiel' } }],
    [{ repairs: [{ ...mast, cost: 5, ordered_by: 'Lee' }] }, { repairs: [{ ...mast, cost: 5 }] }],
    [{ repairs: [{ work: 'Sail', ordered_by: 'Lee' }] }, { repairs: [{ work: 'Sail', ordered_by: 'Lee' }] }],
  ];
  for (const [body, stored] of cases) {
    const answer = await admin!.ask('PUT', `boats/${made._id}`, body);
    const expected = stored === 'refused' ? { text: 'FORMS.FIXED', field: 'hull_number' } : stored;
    expect({ body, status: answer.status }).toEqual({ body, status: stored === 'refused' ? 400 : 200 });
    expect(answer.body).toMatchObject(expected);
    if (stored !== 'refused') expect(await admin!.get(`boats/${made._id}`)).toMatchObject(stored);
  }
});

test('changes at the same time are all kept', async () => {
  const { _id } = await admin!.post('boats', { name: 'Busy' });
  await Promise.all([
    ...Array.from({ length: 10 }, () => admin!.put(`boats/${_id}?action=Sail`, {})),
    ...Array.from({ length: 10 }, (_, i) => admin!.put(`boats/${_id}`, { berth: { [`rope${i}`]: i } })),
  ]);
  const { trips, berth } = await admin!.get<Boat>(`boats/${_id}`);
  expect([trips, Object.keys(berth!).length]).toEqual([10, 10]);
});

test('values are stored as their field means them', async () => {
  const boat = await admin!.post<Boat>('boats', {
    name: ' Typed ',
    length_m: '12.5',
    is_afloat: 'Yes',
    launched_on: '05-May-2020',
    notes: '<p onclick="steal()">Fast<script>steal()</script><img src=x onerror=steal()> &amp; <b>old</b></p>',
  });
  expect(boat).toMatchObject({
    name: 'Typed',
    length_m: 12.5,
    is_afloat: true,
    launched_on: '2020-05-05T00:00:00.000Z',
  });
  expect(boat.notes).toBe('<p>Fast<img src="x"> &amp; <b>old</b></p>');
  const { status, body } = await admin!.ask('POST', 'boats', { name: 'T'.repeat(41) });
  expect([status, body]).toEqual([
    400,
    expect.objectContaining({ text: TOO_LONG, values: { length: 40 }, field: 'name' }),
  ]);
});

test('a refusal says which field is wrong, in words and as the text key that the form shows', async () => {
  const { _id } = await admin!.post<Boat>('boats', { name: 'Insured', insured_from: '2026-03-01', insurer: 'Mutual' });
  const refused = async (changes: object) => {
    const { status, body } = await admin!.ask('PUT', `boats/${_id}`, changes);
    const { field, text, values } = body as { field?: string; text?: string; values?: object };
    return [status, field, text?.split('.').at(-1), ...(values ? [values] : [])];
  };
  expect(await refused({ insured_until: '2026-02-28' })).toEqual([400, 'insured_until', ENDS_TOO_EARLY]);
  expect(await refused({ insured_until: '2026-03-01', insurer: '' })).toEqual([400, 'insurer', 'VALID_REQUIRED']);
  expect(await refused({ insurer: 'M' })).toEqual([400, 'insurer', 'VALID_MIN_LENGTH', { length: 2 }]);
  expect(await refused({ name: ' ' })).toEqual([400, 'name', 'VALID_REQUIRED']);
  expect(await refused({ length_m: 'long' })).toEqual([400, 'length_m', 'NOT_VALID']);
  const repairs = [{ work: 'Paint' }, { work: 'Mast', cost: 'much' }];
  expect(await refused({ repairs })).toEqual([400, 'repairs.1.cost', 'NOT_VALID']);
  expect(await refused({ repairs: [{ work: 'Paint', is_paid: true }] })).toEqual([400, 'repairs.0.cost', 'UNPAID']);
});

test('a drawing that would hang a page is refused in plain texts too: some pages show their markup', async () => {
  const drawing = encodeURIComponent('<svg xmlns=""><g id="a"><use href="#a"/></g></svg>');
  const notes = `<img src="data:image/svg+xml,${drawing}">`;
  const { status, body } = await admin!.ask('POST', 'boats', { name: 'Siren', origin: { yard: 'Kiel', notes } });
  expect([status, (body as ServerError).text]).toEqual([413, 'REFUSALS.PICTURE_TOO_LARGE']);
});

test('a change that leaves an old fault alone is taken', () => {
  const rules = { fields: boat.fields, rules: boat.rules };
  const old = { name: 'Old', insured_from: '2026-03-01', insured_until: '2026-01-01' };
  const faults = (changes: object, before?: object) =>
    faultsIn(rules, { ...old, ...changes }, new Date(), before).map(({ field }) => field);
  expect(faults({})).toEqual(['insurer', 'insured_until']);
  expect(faults({ name: 'Older' }, old)).toEqual([]);
  expect(faults({ insured_until: '2026-02-01' }, old)).toEqual(['insured_until']);
  expect(faults({ insured_until: null }, old)).toEqual([]);

  // Lines that were stored without an id come back with one.
  const few = {
    rules: [({ repairs }: Partial<Boat>) => repairs?.length && { text: 'FULL', field: 'repairs' }],
  } as Ruled;
  const stored = { repairs: [{ work: 'Paint' }] };
  const after = (work: string) => faultsIn(few, { repairs: [{ _id: 7, work }] }, new Date(), stored).length;
  expect([after('Paint'), after('Mast')]).toEqual([0, 1]);
});

test('a record keeps declared fields only, and none that are the server’s', async () => {
  const { _id, ...made } = await admin!.post<Boat>('boats', { name: 'Liked', likes: 9000, trips: 7 });
  expect(made).toMatchObject({ name: 'Liked', trips: 0 });
  expect(made).not.toHaveProperty('likes');
  expect(await admin!.put(`boats/${_id}`, { name: 'Loved', likes: 9000 })).not.toHaveProperty('likes');
});

test('a colour is a hex code and nothing else', async () => {
  const { _id, hull_color } = await admin!.post<Boat>('boats', { name: 'Painted', hull_color: '#012F6b' });
  expect(hull_color).toBe('#012F6b');
  for (const wrong of ['blue', '#12345', '#fff;background:url(//x)'])
    await expect(admin!.put(`boats/${_id}`, { hull_color: wrong })).rejects.toThrow('400');
});

test('a secret is never told, and a blank one keeps what is stored', async () => {
  const { _id, ...made } = await admin!.post<Boat>('boats', { name: 'Secretive', radio_key: 'open sesame' });
  expect(made.radio_key).toBe('set');
  expect((await admin!.put<Boat>(`boats/${_id}`, { radio_key: '', notes: 'x' })).radio_key).toBe('set');
  expect((await admin!.put<Boat>(`boats/${_id}`, { radio_key: 'set' })).radio_key).toBe('set');
  expect(await admin!.put(`boats/${_id}?action=Call`, {})).toEqual({ key: 'open sesame' });
  const replies = [
    await admin!.get(`boats/${_id}`),
    await admin!.list('boats'),
    await admin!.list('boats?search=sesame'),
  ];
  expect(JSON.stringify(replies)).not.toContain('sesame');
});

test('the declared secrets of an option stay on the server', async () => {
  const general = (await admin!.list<ConfigOption>('configoptions?configoption_name=generalSettings')).rows[0]!;
  const change = async (entry: object) =>
    (
      await admin!.put<ConfigOption>(`configoptions/${general._id}`, {
        configoption_json: { generalConfigOptions: entry },
      })
    ).configoption_json;
  const kept = { generalConfigOptions: { jaas_private_key: 'set', firebase_analytics_server_key: '' } };
  expect(await change({ jaas_private_key: 'hush', firebase_analytics_server_key: '' })).toEqual(kept);
  expect(await change({ jaas_private_key: '', firebase_analytics_server_key: '' })).toEqual(kept);
});

test('each enterprise has its own settings of a shared record, as far as the platform lets it', async () => {
  const { rows } = await platform!.list<LookupCode>('lookupcodes?search=USER_STATUSES');
  const code = rows.find((one) => one.lookup_name === 'ACTIVE')!;
  const allow = (can_disable: boolean) =>
    platform!.put(`lookupcodes/${code._id}`, {
      non_zero_enterprise_settings: { can_edit_display_name: true, can_edit_description: false, can_disable },
      enterprise: { enterprise_id: 0 },
    });
  await allow(false);
  await admin!.put(`lookupcodes/${code._id}`, { lookup_display_name: 'On board' });
  const names = () =>
    Promise.all(
      [admin, harbour, platform].map(
        async (one) => (await one!.get<LookupCode>(`lookupcodes/${code._id}`)).lookup_display_name,
      ),
    );
  expect(await names()).toEqual(['On board', code.lookup_display_name, code.lookup_display_name]);
  expect(
    (await admin!.list('lookupcodes?search=on board')).totalCount +
      (await harbour!.list('lookupcodes?sort=lookup_display_name$1')).totalCount,
  ).toBeGreaterThan(1);

  const refused = await Promise.all(
    [{ description: 'x' }, { is_enabled: false }].map((change) => admin!.ask('PUT', `lookupcodes/${code._id}`, change)),
  );
  expect(refused.map(({ status }) => status)).toEqual([403, 403]);
  await allow(true);
  await admin!.put(`lookupcodes/${code._id}`, { is_enabled: false });
  const offered = async (enterpriseId: number) => {
    const { body } = await server.visitor.ask('GET', `/assets/enterprises/${enterpriseId}/lookup_codes/list/en.json`);
    return (body as Record<string, { lookup_name: string }[]>)['USER_STATUSES']!.some(
      (one) => one.lookup_name === 'ACTIVE',
    );
  };
  expect([await offered(1), await offered(3)]).toEqual([false, true]);
});

test('a translation keeps its id and its date until its text changes', async () => {
  const language = { language_id: 2, language_name: 'HINDI', language_code: 'hd' };
  const spanish = { language_id: 3, language_name: 'SPANISH', language_code: 'sp' };
  const { _id, language_translations: first } = await admin!.post<Boat>('boats', {
    name: 'Aurora',
    language_translations: [
      { language, is_enabled: true, name: 'औरोरा' },
      { language: spanish, is_enabled: true, name: 'Aurora' },
    ],
  });
  const [hindi, other] = first!;
  expect([hindi!._id, hindi!.updated_by?.f_name]).toEqual([expect.any(Number), 'Rita']);
  const { language_translations: second } = await admin!.put<Boat>(`boats/${_id}`, {
    language_translations: [
      { ...hindi, updated_by: undefined },
      { ...other, name: 'La Aurora' },
    ],
  });
  expect(second).toMatchObject([hindi!, { _id: other!._id, name: 'La Aurora' }]);
  expect(second![1]!.updatedAt! > other!.updatedAt!).toBe(true);
  const { language_translations: third } = await admin!.put<Boat>(`boats/${_id}`, {
    language_translations: second,
    deleted_translation_ids: [hindi!._id],
  });
  expect(third!.map((entry) => entry._id)).toEqual([other!._id]);
  const { body: published } = await server.visitor.ask('GET', '/assets/enterprises/1/boats/names.json');
  expect(published).toContainEqual({
    _id,
    name: 'Aurora',
    language_translations: [expect.not.objectContaining({ updated_by: expect.anything() })],
  });
});

test('what an app sends again, as it never got the reply, is stored once', async () => {
  const send = (person: typeof admin) => person!.post<Boat>('boats', { name: 'Sent twice', offline_boat_id: 'a7' });
  const [first, again, other] = [await send(member), await send(member), await send(admin)];
  expect([again!._id === first!._id, other!._id === first!._id]).toEqual([true, false]);
});

test('what must be unique is unique in its enterprise, also when it comes twice at once', async () => {
  const answers = await Promise.all(
    [1, 2, 3].map(() => admin!.ask('POST', 'boats', { name: 'Twin', registration: '900' })),
  );
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 409, 409]);
  expect((await harbour!.ask('POST', 'boats', { name: 'Twin', registration: '900' })).status).toBe(200);
  const other = await admin!.post<Boat>('boats', { name: 'Other', registration: '901' });
  expect((await admin!.ask('PUT', `boats/${other._id}`, { registration: '900' })).status).toBe(409);
  expect((await admin!.ask('PUT', `boats/${other._id}`, { registration: '901', notes: 'the same' })).status).toBe(200);
});

test.for([
  ['a PNG that calls itself a page', 'page.html', PNG, '.png'],
  ['a JPEG', 'a.png', bytes('\xff\xd8\xff\xe0'), '.jpg'],
  ['a WebP', 'a.png', bytes('RIFF\x00\x00\x00\x00WEBP'), '.webp'],
  ['a drawing', 'a.svg', bytes('<?xml version="1.0"?><svg xmlns="x"></svg>'), '.svg'],
  ['a page that calls itself a PNG', 'a.png', bytes('<html><script>1</script></html>'), undefined],
  ['a document', 'a.png', bytes('%PDF-1.7'), undefined],
  ['a film', 'a.png', bytes('\x00\x00\x00\x18ftypmp42'), undefined],
] as const)('%s is taken for what it holds', async ([, name, data, extension]) => {
  const { status, body } = await admin!.ask(
    'POST',
    'boats',
    admin!.form(['BoatData', { name: 'Pictured' }], ['boatPicture', name, data]),
  );
  if (!extension) return expect(status).toBe(400);
  const { picture_path, picture_name } = body as Boat;
  expect(picture_name).toMatch(new RegExp(`^[0-9a-f]{24}\\${extension}$`));
  const shown = await server.visitor.ask('GET', `/${picture_path}/${picture_name}`);
  expect(shown.headers.get('content-security-policy')).toContain("default-src 'none'");
});

test('a new picture takes the place of the old one, and a removed one is gone', async () => {
  const send = (path: string, method: string, record: object, ...files: Parameters<typeof admin.form>[1][]) =>
    admin!.ask(method, path, admin!.form(['BoatData', record], ...files)).then(({ body }) => body as Boat);
  const addressOf = ({ picture_path, picture_name }: Boat) => `/${picture_path}/${picture_name}`;
  const isThere = async (boat: Boat) => (await server.visitor.ask('GET', addressOf(boat))).status === 200;
  const first = await send('boats', 'POST', { name: 'Changing' }, ['boatPicture', 'a.png', PNG]);
  const kept = await send(`boats/${first._id}`, 'PUT', { notes: 'x', picture_name: 'forged.png' });
  expect([addressOf(kept), await isThere(first)]).toEqual([addressOf(first), true]);
  const second = await send(`boats/${first._id}`, 'PUT', {}, ['boatPicture', 'b.png', PNG]);
  expect([await isThere(first), await isThere(second)]).toEqual([false, true]);
  const third = await send(`boats/${first._id}`, 'PUT', { removed_files: ['picture_path'] });
  expect([third.picture_name, await isThere(second)]).toEqual(['', false]);
  const last = await send(`boats/${first._id}`, 'PUT', {}, ['boatPicture', 'c.png', PNG]);
  await admin!.remove(`boats/${first._id}`);
  expect(await isThere(last)).toBe(false);
});

test('members keep their own records, administrators keep all', async () => {
  const own = await member!.post('boats', { name: 'Mine' });
  const theirs = await admin!.post('boats', { name: 'Theirs' });
  await member!.put(`boats/${own._id}`, { notes: 'mine' });
  await admin!.put(`boats/${own._id}`, { notes: 'put right' });
  expect((await member!.ask('PUT', `boats/${theirs._id}`, { notes: 'mine now' })).status).toBe(403);
  await member!.remove(`boats/${own._id}`);
  expect((await member!.ask('GET', `boats/${own._id}`)).status).toBe(404);
});

test('a key that looks like the path into a field is not stored beside it', async () => {
  const boat = await admin!.post('boats', { name: 'Dotted', 'name.first': 'Other' });
  await admin!.put(`boats/${boat._id}`, { 'enterprise.short_name': 'Other' });
  expect(Object.keys(await admin!.get(`boats/${boat._id}`)).filter((key) => key.includes('.'))).toEqual([]);
});
