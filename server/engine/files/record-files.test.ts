/*
 * Follows files from upload to removal through the requests of signed-in users, and compares the
 * answers with what lies in the data folder. A visitor without a token fetches the files, so that
 * only the address can give access. The tests share one server and its folders, which is why some
 * compare with a list taken beforehand. Others expect an exact list, so a new test that leaves
 * boats or logbooks with files in enterprise 1 would disturb them.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { CustomScreenContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import type { Boat } from '../testing/boat.ts';
import type { Logbook } from '../testing/logbooks.ts';
import { startTestServer } from '../testing/test-server.ts';
import type { Part } from '../testing/visitor.ts';
import { fileKindOf } from './file-kind.ts';

const server = await startTestServer();
const { visitor } = server;
const [admin, coach] = await Promise.all([server.signIn('harbour.admin'), server.signIn('ridge.coach')]);
const SVG = '<svg xmlns="http://www.w3.org/2000/svg"/>';
const FILM = '....ftypisom a long crossing';
/**
 * Only names with 24 hex digits and a dot count, which leaves out the folders that a recursive
 * listing also returns.
 */
const filesBelow = async (folder: string) =>
  (await readdir(join(server.dataFolder, folder), { recursive: true })).filter((name) => /[0-9a-f]{24}\./.test(name));

const SCREENS = 'customscreenstaticcontent';
const content_page_type = { lookup_id: 1, lookup_name: 'HELP' };
/**
 * A file that is there from the start. The cast relies on at least one.
 */
const [theirs] = (await filesBelow(`public/assets/enterprises/1/media/${SCREENS}`)) as [string];

test.for([
  ['a folder further up', `assets/enterprises/3/media/${SCREENS}`, '../../..'],
  ['another enterprise’s file', `assets/enterprises/1/media/${SCREENS}`, theirs],
])('a body that names %s as a nested file removes nothing', async ([name, file_path, file_name]) => {
  // Creating, changing and removing each get a chance to act on the foreign address, and the list
  // of files must be the same afterwards.
  const before = await filesBelow('public');
  const body = { content_page_display_name: name, content_page_type, icon_image: { file_path, file_name } };
  const made = await admin.post<CustomScreenContent>(SCREENS, body);
  expect(made.icon_image).toEqual({});
  await admin.put(`${SCREENS}/${made._id}`, body);
  await admin.put(`${SCREENS}/${made._id}`, { removed_files: ['icon_image.file_path'] });
  expect(await filesBelow('public')).toEqual(before);
});

test('a nested file outlasts a body that leaves it out, and goes when it is removed', async () => {
  const form = admin.form(
    ['Data', { content_page_display_name: 'Icon', content_page_type }],
    ['customScreenIcon', 'a.svg', SVG],
  );
  const { _id, icon_image } = await admin.post<CustomScreenContent>(SCREENS, form);
  const address = `/${icon_image!.file_path}/${icon_image!.file_name}`;
  // An empty object does not remove the file: the answer still names it. Only `removed_files` does
  // that.
  expect(await admin.put(`${SCREENS}/${_id}`, { icon_image: {} })).toMatchObject({ icon_image });
  expect(await visitor.get(address)).toBe(SVG);
  await admin.put(`${SCREENS}/${_id}`, { removed_files: ['icon_image.file_path'] });
  expect((await visitor.ask('GET', address)).status).toBe(404);
});

test('a drawing that shows itself ten million times over is refused with a text', async () => {
  // Ten references on each of seven levels show g0 ten million times, though the text has only 70
  // of them.
  const groups = [1, 2, 3, 4, 5, 6, 7].map((i) => `<g id="g${i}">${`<use href="#g${i - 1}"/>`.repeat(10)}</g>`);
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><path id="g0"/>${groups.join('')}</svg>`;
  const form = admin.form(
    ['Data', { content_page_display_name: 'Maze', content_page_type }],
    ['customScreenIcon', 'a.svg', drawing],
  );
  const { status, body } = await admin.ask('POST', SCREENS, form);
  expect([status, body]).toEqual([413, expect.objectContaining({ text: 'REFUSALS.PICTURE_TOO_LARGE' })]);
});

test('a private file follows its record’s rights without a token, and comes in ranges', async () => {
  const reader = await server.signIn('ridge.fan');
  const readers = [(await reader.list('userprofiles?type=list')).rows[0]!._id];
  // Taken before the films are uploaded, to show that none of them lands among the public files.
  const published = await filesBelow('public');
  const make = () => coach.post<Logbook>('logbooks', coach.form(['Data', { readers }], ['film', 'a.mp4', FILM]));
  const [book, other] = [await make(), await make()];
  // Read again as the reader, because `film_path` carries a pass for the session that asked. The
  // one in `book` belongs to the coach.
  const { film_path, film_name } = await reader.get<Logbook>(`logbooks/${book._id}`);
  const status = async (folder = film_path, name = film_name) =>
    (await visitor.ask('GET', `/${folder}/${name}`)).status;

  // Bytes 4 to 7 include both ends, so they are the four letters after the dots of FILM.
  const part = await visitor.ask('GET', `/${film_path}/${film_name}`, undefined, { range: 'bytes=4-7' });
  expect([part.status, part.body, part.headers.get('content-type')]).toEqual([206, 'ftyp', 'video/mp4']);
  expect(await filesBelow('public')).toEqual(published);
  // The pass is right for this record, but the name belongs to the film of the other.
  expect(await status(film_path, other.film_name)).toBe(404);
  // Now record and name match, but the pass was made for another id.
  expect(await status(film_path!.replace(`/${book._id}/`, `/${other._id}/`), other.film_name)).toBe(404);
  // The part after the dot comes from the coach's address and the part before it from the
  // reader's. Such a mixture must not open the file, although both may read the record.
  const coachsSession = book.film_path!.split('.')[1]!;
  expect(await status(`${film_path!.split('.')[0]}.${coachsSession}`)).toBe(404);

  // The coach sends back the address as received, pass included, and the film must survive that.
  // The reader's old address stops working as soon as the right is gone, while the coach's still
  // works.
  await coach.put(`logbooks/${book._id}`, { readers: [], film_path: book.film_path });
  expect([await status(), await status(book.film_path)]).toEqual([404, 200]);
  // The right is given back first, so that the 401 below can only come from the logout.
  await coach.put(`logbooks/${book._id}`, { readers });
  await reader.ask('PATCH', 'users/0?action=Logout', {});
  expect(await status()).toBe(401);
  await coach.remove(`logbooks/${book._id}`);
  expect(await filesBelow('private/enterprises/1/logbooks')).toEqual([other.film_name]);
});

test('a field of several files keeps them all, adds to them and gives up single ones', async () => {
  const form = (body: object, ...names: string[]) =>
    coach.form(['BoatData', body], ...names.map((name): Part => ['boatPapers', name, `%PDF-${name}`]));
  const made = await coach.post<Boat>('boats', form({ name: 'Aurora' }, 'a', 'b'));
  const path = `boats/${made._id}`;
  // Two papers kept and two new ones would be four, which is refused. Below, the same two are
  // taken because one goes: 2 - 1 + 2 = 3.
  expect((await coach.ask('PUT', path, form({}, 'c', 'd'))).status).toBe(400);
  const removed_files = [`papers/${made.papers![0]!.file_name}`];
  const { papers } = await coach.put<Boat>(path, form({ removed_files, papers: [] }, 'c', 'd'));
  expect(papers!.map(({ original_name }) => original_name)).toEqual(['b', 'c', 'd']);
  const contents = papers!.map(({ file_path, file_name }) => visitor.get(`/${file_path}/${file_name}`));
  expect(await Promise.all(contents)).toEqual(['%PDF-b', '%PDF-c', '%PDF-d']);
  // Three files also mean that the refused change left none behind and that the removed paper is
  // gone from the disk.
  expect(await filesBelow('private/enterprises/1/boats')).toHaveLength(3);
});

// Comments may stand before a drawing, even with dashes inside. Comments alone, a drawing within
// an unclosed comment and a drawing inside HTML are no drawings.
test.for([
  [`<?xml version="1.0"?>\n<!-- a -- b --><!---->${SVG}`, 'svg'],
  ['<!---->'.repeat(140), undefined],
  [`<!-- ${SVG}`, undefined],
  ['<html><svg>', undefined],
])('a drawing is told from other markup without backtracking: %#', ([text, extension]) => {
  expect(fileKindOf(Buffer.from(text!))?.extension).toBe(extension);
});

// Texts on which a backtracking pattern could spend very long. Nothing here measures the time, so
// a slow check shows only when the test runs into its time limit.
test.for([
  ['an e-mail address', 'users?action=Register', { email: `a@${'.'.repeat(1_000_000)}@` }],
  ['a date', 'boats', { name: 'Slow', launched_on: `01-${'1'.repeat(190_000)}` }],
] as const)('a huge text in place of %s is refused at once', async ([, path, body]) => {
  expect((await coach.ask('POST', path, body)).status).toBe(400);
});
