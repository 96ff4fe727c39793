/*
 * Runs a real server on new settings and reads the published lookup files back, to check which
 * codes they offer, under which names and in what order. Both tests share the one server, so
 * records written by the first are still there in the second; they go into LABEL_GROUPS, which the
 * second does not read.
 */
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';

const { server, close } = await startServer(await newSettings());
afterAll(close);
afterEach(() => void vi.useRealTimers());

/**
 * Gives a pair for each of the three codes: whether the list file offers it, and whether the view
 * file still names it. The list is searched by key, the view by display name, so OFF and Off
 * belong together.
 */
async function published() {
  await server.publisher.beforeReading(1);
  const read = async (level: string) =>
    JSON.parse(String(await server.publicFiles.read(`assets/enterprises/1/lookup_codes/${level}/en.json`)));
  const [list, view] = await Promise.all([read('list'), read('view')]);
  const offered = (list.LABEL_GROUPS as { lookup_name: string }[]).map((code) => code.lookup_name);
  const named = Object.values(view as Record<string, { lookup_display_name: string }>).map(
    (code) => code.lookup_display_name,
  );
  return Object.fromEntries(
    ['Off', 'Today', 'Soon'].map((name) => [name, [offered.includes(name.toUpperCase()), named.includes(name)]]),
  );
}

test('codes are offered on their own days only, and keep their names for the records that have them', async () => {
  // Midnight UTC of the day that lies the given number of days from now, so day(0) is today and
  // day(1) tomorrow.
  const day = (days: number) => `${new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)}T00:00:00.000Z`;
  await server.write(server.itself, async ({ records }) => {
    // An existing code serves as the pattern, so that the new ones have every member a code needs.
    // Its id is cleared and its translations are emptied, as they would otherwise bring the
    // pattern's names along.
    const like = (await records.first(lookupCode, { path: 'lookupType.lookup_type_name', is: 'LABEL_GROUPS' }))!;
    const owner = (await server.enterpriseNames()).get(1);
    for (const [name, more] of [
      ['Off', { is_enabled: false }],
      ['Today', { start_date: day(0), end_date: day(0) }],
      ['Soon', { start_date: day(1) }],
    ] as const)
      await records.insert(lookupCode, {
        ...like,
        _id: undefined,
        enterprise: owner,
        lookup_name: name.toUpperCase(),
        lookup_display_name: name,
        language_translations: [],
        ...more,
      });
  });
  const dates = server.areas.all('job').find(({ name }) => name === 'lookup dates')!;
  await dates.run(server);
  expect(await published()).toEqual({ Off: [false, true], Today: [true, true], Soon: [false, true] });

  // Only Date is faked, so the server's timers go on working. One day later Today has passed its
  // end_date and Soon has reached its start_date, though no record was written in between.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
  await dates.run(server);
  expect(await published()).toEqual({ Off: [false, true], Today: [false, true], Soon: [true, true] });
});

test('countries are listed by their names in each language, after the own and the proposed ones', async () => {
  const countries = async () => {
    await server.publisher.beforeReading(1);
    const file = await server.publicFiles.read('assets/enterprises/1/lookup_codes/list/sp.json');
    const codes = JSON.parse(String(file)) as Record<string, { NAME: string }[]>;
    return ['COUNTRIES', 'COUNTRY_CODES'].map((type) => codes[type]!.map(({ NAME }) => NAME));
  };
  // In Spanish, Germany is Alemania and so follows Albania. Dialling codes are sorted by name and
  // not by number, which puts +355 Albania before +49 Alemania.
  const [names, dialled] = await countries();
  expect(names!.slice(0, 5)).toEqual(['India', 'Estados Unidos', 'Afganistán', 'Albania', 'Alemania']);
  expect(dialled!.slice(1, 5)).toEqual(['+1 Estados Unidos', '+93 Afganistán', '+355 Albania', '+49 Alemania']);

  // The main address moves to Germany, which should bring that country to the front of both lists
  // while the two proposed ones keep their order behind it.
  await server.write(server.itself, async ({ records }) => {
    const { _id: lookup_id, lookup_name } = (await records.first(lookupCode, { path: 'lookup_name', is: 'GERMANY' }))!;
    const address = [{ country: { lookup_id, lookup_name }, primary: true }] as Enterprise['address'];
    await records.update(enterprise, 1, { address });
  });
  // The publication names only lookup codes and types as its sources, so the files are renewed by
  // hand after a change to the enterprise.
  await server.publisher.renew('lookup_codes', [1]);
  expect((await countries()).map((names) => names.slice(0, 3))).toEqual([
    ['Alemania', 'India', 'Estados Unidos'],
    ['+49 Alemania', '+91 India', '+1 Estados Unidos'],
  ]);
});
