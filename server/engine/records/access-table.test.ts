import { readdir, readFile } from 'node:fs/promises';
import { dirname, join, sep } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import type { FieldSpecs } from '../../../domain/records/fields.ts';
import { servedCollections, type Provided } from '../areas.ts';
import { NOBODY, type Caller } from '../session/caller.ts';
import { startServer } from '../start-server.ts';
import { newSettings } from '../testing/first-data.ts';
import { admit } from '../testing/admit.ts';
import { setRights } from '../testing/set-rights.ts';
import { Visitor } from '../testing/visitor.ts';
import { TRIED_ENTERPRISE, whatCanBeDone } from '../testing/who-can.ts';
import type { AnyCollection } from './collection.ts';

// docs/engines/access.md says how to read and write the tables.
const TABLE = 'access.txt';
const root = join(import.meta.dirname, '..', '..');
const files = (await readdir(root, { recursive: true })).filter(
  (file) => file.includes(sep) && !file.startsWith(`engine${sep}`),
);

const running = await startServer(await newSettings({ DEMO_PASSWORD: 'secret' }));
afterAll(() => running.close());
const { server } = running;

const visitor = new Visitor(`${running.address}/`);
const callerOf = async (token?: string | null) => (await server.sessions.caller(server.database, token!, new Date()))!;
const signedIn = async (account: string) => callerOf((await visitor.signIn(account, 'secret')).token);
const guest = await visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: TRIED_ENTERPRISE } });
const people: Record<string, Caller> = {
  visitor: NOBODY,
  guest: await callerOf(guest.headers.get('token')),
  fan: await signedIn('ridge.fan'),
  member: await signedIn('ridge.member'),
  admin: await signedIn('ridge.admin'),
  'other admin': await signedIn('harbour.admin'),
};

const declared: { name: string; table: string; collection: AnyCollection }[] = [];
for (const file of files.filter((one) => one.endsWith('.ts') && !/(\.test|-worker)\.ts$/.test(one))) {
  const module = (await import(/* @vite-ignore */ join(root, file))) as { default?: unknown };
  for (const one of [module.default].flat() as (Provided | undefined)[]) {
    const collection = one?.provides === 'view' ? one.collection : one?.provides === 'collection' && one;
    const table = join(dirname(file), TABLE);
    if (collection) declared.push({ name: collection.servedAs ?? collection.core.path, table, collection });
  }
}

const ROLLED_BACK = new Error('Nothing is kept');
/** What somebody can do with each collection. */
async function triedAs(caller: Caller): Promise<Map<string, string>> {
  const can = new Map<string, string>();
  await server
    .write(caller, async (work) => {
      for (const { name, collection } of declared)
        can.set(name, await whatCanBeDone(collection, { ...work, afterCommit: () => undefined }));
      throw ROLLED_BACK;
    })
    .catch((error: unknown) => expect(error).toBe(ROLLED_BACK));
  return can;
}
const found = new Map<string, Map<string, string>>();
for (const [who, caller] of Object.entries(people)) found.set(who, await triedAs(caller));

/** Who comes from elsewhere gets at most what somebody of the school in the same role gets. */
await admit(visitor, 'harbour.admin', TRIED_ENTERPRISE);
const platformGuest = await visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 0 } });
const comers = [
  ['fan', await triedAs(await signedIn('harbour.admin'))],
  ['guest', await triedAs(await callerOf(platformGuest.headers.get('token')))],
] as const;

test.for(declared)('nobody brings a role from elsewhere to $name', ({ name, collection }) => {
  for (const [local, can] of comers) {
    const theirs = found.get(local)!.get(name)!.split(', ');
    const more = can
      .get(name)!
      .split(', ')
      .filter((one) => one !== 'nothing' && !theirs.includes(one) && !theirs.includes(one.replace(' own', '')))
      // The platform's records belong to no school.
      .filter((one) => collection.scope !== 'platform' || !/^(read|pick)/.test(one));
    expect(more, `more than a ${local}`).toEqual([]);
  }
});

/** An enterprise can give its office a user type with some pages only. Without any, the role itself opens just this. */
const OPENED_BY_ROLE: Readonly<Record<string, readonly string[]>> = {
  // Options without a settings page, and the names of lookup types, tell nothing of people.
  configoptions: ['create'],
  lookuptypes: ['pick'],
  // The action itself asks for the enterprises' page.
  enterprises: ['action=changeReferralCodes'],
};
const noPages = Object.fromEntries(server.areas.all('page').map(({ page }) => [page, false]));
const highest = await visitor.signIn('ridge.admin', 'secret');
for (const role of ['ADMIN', 'ENTERPRISE_END_USER']) await setRights(highest, role, noPages);
const officeCaller = await signedIn('ridge.office');
const office = await triedAs(officeCaller);
const asMember = await triedAs({ ...officeCaller, role: 'ENTERPRISE_END_USER' });

test.for(declared)('an administrator without rights does no more with $name than a member', ({ name }) => {
  const theirs = asMember.get(name)!.split(', ');
  const more = office
    .get(name)!
    .split(', ')
    .filter((one) => one !== 'nothing' && !theirs.includes(one));
  expect(more).toEqual(OPENED_BY_ROLE[name] ?? []);
});

const written = new Map<string, string>();
for (const table of files.filter((file) => file.endsWith(sep + TABLE))) {
  const text = (await readFile(join(root, table), 'utf8')).replace(/^ *#.*\n/gm, '');
  for (const [block, name] of text.matchAll(/^(\S+)\n(?: {2}.*\n?)*/gm)) written.set(`${table} ${name}`, block.trim());
}

test.for(declared)('who can do what with $name', ({ name, table }) => {
  const groups = Map.groupBy(found.keys(), (who) => found.get(who)!.get(name)!);
  const block = [name, ...[...groups].map(([can, who]) => `  ${who.join(', ')}: ${can}`)].join('\n');
  const advice = `If this is what you meant, write it into server/${table}:\n\n${block}\n\n`;
  expect(block, advice).toBe(written.get(`${table} ${name}`));
});

test('the tables name all collections, and no others', () => {
  expect(declared.length).toBe(servedCollections(server.areas).length);
  const known = declared.map(({ name, table }) => `${table} ${name}`);
  expect([...written.keys()].filter((one) => !known.includes(one))).toEqual([]);
});

const namedIn = (fields: FieldSpecs = {}): string[] =>
  Object.values(fields).flatMap((spec) => {
    if (spec?.kind === 'lines') return namedIn(spec.fields);
    return spec?.kind === 'reference' ? [spec.to] : [];
  });

test('every reference names a stored collection', () => {
  const stored = new Set(server.areas.all('collection').map(({ core }) => core.path));
  const named = new Set(declared.flatMap(({ collection }) => namedIn(collection.core.fields)));
  expect([...named].filter((name) => !stored.has(name))).toEqual([]);
});
