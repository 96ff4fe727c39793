/*
 * Runs a real server process on a data folder of its own and checks which published files it
 * writes, and when. Files are compared by their modification times, so writing the same content
 * again counts as a write too. The tests share the folder and the process, and two of them stop
 * the server, change the files on the disk and start it again.
 */
import { readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { afterAll, expect, test } from 'vitest';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { eventually } from '../testing/eventually.ts';
import { newDataFolder } from '../testing/first-data.ts';
import { startServerProcess } from '../testing/server-process.ts';
import { Visitor } from '../testing/visitor.ts';
import { isPublishable } from './published-paths.ts';

const dataFolder = await newDataFolder();
let server = await startServerProcess(dataFolder);
// Reads `server` at the end, so it stops the process that was started last.
afterAll(() => server.stop());
const folder = join(dataFolder, 'public', 'assets', 'enterprises');

const signIn = (account: string) => new Visitor(server.address).signIn(account, 'secret');
const read = async (path: string) =>
  JSON.stringify((await new Visitor(server.address).ask('GET', `/assets/enterprises/${path}`)).body);
const firstCode = async (admin: Visitor, type: string) =>
  (await admin.list<LookupCode>(`lookupcodes?lookupType.lookup_type_name=${type}&limit=1`)).rows[0]!;

async function files(): Promise<Map<string, number>> {
  // Sorted, so that lists of paths from before and after a restart can be compared as they are.
  const paths = (await readdir(folder, { recursive: true })).filter((path) => path.endsWith('.json')).sort();
  return new Map(
    await Promise.all(paths.map(async (path) => [path, (await stat(join(folder, path))).mtimeMs] as const)),
  );
}

/** The first two steps of the paths that a change has written, such as "1/lookup_codes". */
async function writtenBy(change: () => Promise<unknown>): Promise<string[]> {
  const before = await files();
  await change();
  // A new file has no earlier time and counts as written; a removed one goes unnoticed, which is
  // why the restart tests also compare the paths.
  const changed = [...(await files())].filter(([path, time]) => before.get(path) !== time);
  return [...new Set(changed.map(([path]) => path.split('/').slice(0, 2).join('/')))];
}
const readEverywhere = async (path: string) => Promise.all([0, 1, 2, 3, 4].map((id) => read(`${id}/${path}`)));

test('a sign-in makes no file stale', async () => {
  const written = await writtenBy(async () => {
    await signIn('ridge.member');
    // Page changes are debounced.
    await pause(2500);
    // Stale files are written when they are read, so without these reads a file that the sign-in
    // made stale would go unnoticed.
    await Promise.all([0, 2, 3].map((id) => read(`${id}/module_manager/list/en.json`)));
  });
  expect(written).toEqual([]);
});

test("a reply waits for the caller's own files, and the others are current when they are read", async () => {
  const platform = await signIn('super.admin');
  const { _id } = await firstCode(platform, 'GENDER');
  const rename = () => platform.put(`lookupcodes/${_id}`, { lookup_display_name: 'Renamed for all' });
  // Measured before anything is read: the reply has waited for the platform's own files alone,
  // though the new name shows in every enterprise's.
  expect(await writtenBy(rename)).toEqual(['0/lookup_codes']);
  expect(
    JSON.stringify(await platform.get('assetsdata?filepath=assets/enterprises/2/lookup_codes/list/en.json')),
  ).toContain('Renamed for all');
  for (const file of await readEverywhere('lookup_codes/view/en.json')) expect(file).toContain('Renamed for all');
});

test("an enterprise's own changes touch no other enterprise's files", async () => {
  const [platform, admin] = await Promise.all([signIn('super.admin'), signIn('harbour.admin')]);
  const { _id } = await firstCode(admin, 'GENDER');
  const written = await writtenBy(async () => {
    await admin.put(`lookupcodes/${_id}`, { lookup_display_name: 'Renamed here' });
    await platform.put('enterprises/4', { short_name: 'Grove' });
    // Reading the files of all five brings out any that were wrongly made stale, as they would be
    // written now and appear in the list.
    await readEverywhere('lookup_codes/view/en.json');
    expect((await readEverywhere('default_ui_settings/defaultUI.json'))[4]).toContain('"short_name":"Grove"');
  });
  expect(written).toEqual(['3/lookup_codes', '4/default_ui_settings']);
});

test('roles with paths for names lead to no files', async () => {
  const admin = await signIn('harbour.admin');
  const { lookupType } = await firstCode(admin, 'USER_ROLES');
  // Role names become file names. Seen from `3/role_rights_by_page/user_roles`, the first would
  // lead into the folder of enterprise 1, the second up to `public`, and the third into a folder
  // below ADMIN.
  for (const lookup_name of [
    '../../../1/role_rights_by_page/user_roles/ADMIN',
    '../../../../../out',
    'ADMIN/user_types/1',
  ])
    await admin.post('lookupcodes', { lookupType, lookup_name, lookup_display_name: 'Intruder' });
  await server.stop();
  // Taken after the stop, when the server no longer writes, and before the folder is removed, so
  // it is the full set that the restart has to bring back.
  const before = [...(await files()).keys()];
  const written = await writtenBy(async () => {
    await rm(join(folder, '3', 'role_rights_by_page'), { recursive: true });
    server = await startServerProcess(dataFolder);
    await eventually(async () => expect([...(await files()).keys()]).toEqual(before));
  });
  expect(written).toEqual(['3/role_rights_by_page']);
  // The second name would have put its file next to `assets`.
  expect(await readdir(join(dataFolder, 'public'))).toEqual(['assets']);
});

// Steps may hold letters of any script with their combining marks, digits, spaces, hyphens and
// underscores. Dots are refused, which rules out "..", and a leading slash fails because it makes
// the first step empty.
test.each([
  ['a/b c/खेल.json', true],
  ['../1/a.json', false],
  ['a/../../b.json', false],
  ['/a.json', false],
  ['a\\..\\b.json', false],
  ['media/a.json', false],
  ['a', false],
])('the path %s can be published: %s', (path, expected) => expect(isPublishable(path)).toBe(expected));

test('a start makes missing files again, and knows which ones were left stale', async () => {
  const platform = await signIn('super.admin');
  // Nobody reads the other enterprises' files before the stop, so they are still stale on the disk
  // when the server starts again.
  await platform.put(`lookupcodes/${(await firstCode(platform, 'GENDER'))._id}`, { lookup_display_name: 'Late name' });
  const before = [...(await files()).keys()];
  await server.stop();
  // Uploads cannot be made again.
  for (const name of await readdir(join(folder, '1')))
    if (name !== 'media') await rm(join(folder, '1', name), { recursive: true });
  // One missing file must be noticed as well as the whole folders of enterprise 1.
  await rm(join(folder, '2', 'languages.json'));
  server = await startServerProcess(dataFolder);
  // A file that is asked for at once is written before it is sent.
  expect(await read('2/languages.json')).toContain('language_code');
  // The remaining files are made while the server already answers, so the test waits for them.
  await eventually(async () => expect([...(await files()).keys()]).toEqual(before));
  // Enterprise 4 has lost no file, so a check for missing ones wouldn't help here: that its files
  // are stale must have outlasted the restart.
  expect(await read('4/lookup_codes/view/en.json')).toContain('Late name');
  expect(server.log()).not.toMatch(/Error/);
});
