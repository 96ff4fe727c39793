import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { TAG_KEYS } from '../../domain/media/asset-tags.ts';
import { LARGEST_ASSET, type DigitalAsset } from '../../domain/media/digital-asset.ts';
import { sampleClip, tune } from '../admin/tenants/sample-media.ts';
import { setRights } from '../engine/testing/set-rights.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import type { Part, Visitor } from '../engine/testing/visitor.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.member');
const fan = await server.signIn('ridge.fan');

const clip = await sampleClip('match');
const VIDEO: Part = ['digitalAssetFiles', 'digitalAssetFiles', new Uint8Array(clip.video)];
const POSTER: Part = ['digitalAssetPoster', 'poster', new Uint8Array(clip.poster)];
const sample = (await admin.list<DigitalAsset>('digitalassets?type=list&search=Coaching clinic')).rows[0]!;
const video = { title: 'Final', digital_asset_type: sample.digital_asset_type, is_published: true };

const send = (method: string, id: number | '', body: object, ...files: Part[]) =>
  admin.ask(method, `digitalassets/${id}`, admin.form(['digitalAssetsData', body], ...files));
const create = async (more = {}) => (await send('POST', '', { ...video, ...more }, VIDEO, POSTER)).body as DigitalAsset;
const read = (who: Visitor, { _id }: DigitalAsset) => who.get<DigitalAsset>(`digitalassets/${_id}`);
const act = async (who: Visitor, { _id }: DigitalAsset, action: string, body = {}) =>
  (await who.ask('PATCH', `digitalassets/${_id}?action=${action}`, body)).status;
const storedFiles = () => readdir(join(server.dataFolder, 'private/enterprises/1/digitalassets'));

it('serves a video in ranges with its poster, and removes both with it', async () => {
  const before = await storedFiles();
  const asset = await create();
  const { file_path, file_name, thumbnail_file_name } = (await read(member, asset)).digital_asset_details;
  const part = await server.visitor.ask('GET', `/${file_path}/${file_name}`, undefined, { range: 'bytes=100-199' });
  expect([part.status, part.headers.get('content-length')]).toEqual([206, '100']);
  expect((await server.visitor.ask('GET', `/${thumbnail_file_name}`)).headers.get('content-type')).toBe('image/jpeg');
  await admin.remove(`digitalassets/${asset._id}`);
  expect(await storedFiles()).toEqual(before);
});

const oversized = new Uint8Array(LARGEST_ASSET + 1);
oversized.set(clip.video);

it.for<[string, object, Part[], number]>([
  ['a sound as a video', {}, [['digitalAssetFiles', 'a.webm', new Uint8Array(tune([0]))], POSTER], 400],
  ['a picture as its preview', {}, [VIDEO, ['digitalAssetPreviewFiles', 'a.webm', POSTER[2]]], 400],
  ['one byte too many', {}, [['digitalAssetFiles', 'a.webm', oversized]], 413],
  ['no file', {}, [], 400],
  ['a script as its address', { is_external_source: true, asset_url: 'javascript:alert(1)' }, [], 400],
  ['an unknown team', { related_type: { team: [{ id: 999_999 }] } }, [VIDEO], 400],
])('keeps no record and no file of %s', async ([, more, files, status]) => {
  const before = await storedFiles();
  expect((await send('POST', '', { ...video, title: 'Refused', ...more }, ...files)).status).toBe(status);
  expect(await storedFiles()).toEqual(before);
  expect((await admin.list('digitalassets?type=list&search=Refused')).totalCount).toBe(0);
});

it.for([
  ['AUDIO', 'flac', 'fLaC\0\0\0"'],
  ['AUDIO', 'mp3', '\xff\xfa\x90\0'],
  ['AUDIO', 'aac', '\xff\xf9\x50\x80'],
  ['VIDEO', 'avi', 'RIFF\0\0\0\0AVI LIST'],
] as const)('takes %s in a less common container: %s', async ([type, extension, start]) => {
  const { rows } = await admin.list<DigitalAsset>(`digitalassets?type=list&digital_asset_type.lookup_name=${type}`);
  const file: Part = ['digitalAssetFiles', 'file', new Uint8Array(Buffer.from(start, 'latin1'))];
  const { body } = await send('POST', '', { ...video, digital_asset_type: rows[0]!.digital_asset_type }, file);
  expect(body).toHaveProperty('digital_asset_details.file_name', expect.stringMatching(`\\.${extension}$`));
});

it('shows drafts to administrators only, and restricted assets to their roles', async () => {
  const access_roles = [{ lookup_id: 1, lookup_name: 'ENTERPRISE_END_USER' }];
  const asset = await create({ is_published: false, access_type: 'ROLES', access_roles });
  const statuses = () =>
    Promise.all([member, fan].map(async (who) => (await who.ask('GET', `digitalassets/${asset._id}`)).status));
  expect(await statuses()).toEqual([404, 404]);
  expect(await act(await server.signIn('ridge.office'), asset, 'publish', { is_published: true })).toBe(200);
  expect(await statuses()).toEqual([200, 404]);
  expect(await act(member, asset, 'publish', { is_published: false })).toBe(403);
});

it('keeps counts and history in step, and shows members only their own accesses', async () => {
  const asset = await create({ count_likes: 50 });
  await Promise.all([act(member, asset, 'LIKE'), act(member, asset, 'LIKE')]);
  for (const action of ['VIEW', 'LIKE', 'UNLIKE', 'UNLIKE', 'SHARE']) await act(fan, asset, action);
  expect([await act(admin, asset, 'LIKE'), await act(fan, asset, 'DOWNLOAD')]).toEqual([403, 403]);
  const seen = await read(admin, asset);
  expect(seen).toMatchObject({ count_likes: 1, count_views: 1, count_shares: 1, count_downloads: 0, edited: false });
  expect(seen.accessHistory!.map(({ action }) => action).sort()).toEqual(['LIKE', 'LIKE', 'SHARE', 'UNLIKE', 'VIEW']);
  expect(await read(member, asset)).toMatchObject({ isLiked: true, accessHistory: [{ action: 'LIKE' }] });
});

it('keeps drafts, and who has opened what, from administrators who edit no media', async () => {
  const office = await server.signIn('ridge.office');
  const [draft, asset] = [await create({ is_published: false }), await create()];
  await act(member, asset, 'VIEW');
  const seen = async () => [
    (await office.ask('GET', `digitalassets/${draft._id}`)).status,
    (await read(office, asset)).accessHistory!.length,
  ];
  expect(await seen()).toEqual([200, 1]);
  const link = { ...video, is_external_source: true, asset_url: 'https://example.com/final.mp4' };
  const own = await office.post<DigitalAsset>('digitalassets', link);
  const keep = async () => [
    await act(office, own, 'publish', { is_published: true }),
    (await office.ask('PUT', `digitalassets/${own._id}`, { title: 'Final' })).status,
  ];
  const restore = await setRights(admin, 'ADMIN', {
    'DIGITAL_ASEETS/actions/edit': false,
    'DIGITAL_ASEETS/actions/publish': false,
  });
  expect([await seen(), await keep()]).toEqual([
    [404, 0],
    [200, 200],
  ]);
  // Whoever makes no media any more doesn't decide about their own either.
  await setRights(admin, 'ADMIN', { 'DIGITAL_ASEETS/actions/create': false });
  expect(await keep()).toEqual([403, 403]);
  await restore();
});

it('keeps tags, prices and files that a change does not name, but not the poster of a replaced file', async () => {
  const { related_type, view_price_details } = sample;
  const asset = await create({ related_type, view_price_details, digital_asset_details: { description: 'Kept' } });
  const same = { ...asset, _id: undefined, download_price_details: [] };
  expect((await send('PUT', asset._id, same)).body).toMatchObject({ edited: false });
  const changed = await send('PUT', asset._id, { title: 'Renamed', digital_asset_details: { file_name: 'other' } });
  expect(changed.body).toMatchObject({
    related_type,
    digital_asset_details: asset.digital_asset_details,
    edited: true,
  });
  expect((await read(fan, asset)).digital_asset_details.is_paid).toBe(false);
  expect((await send('PUT', asset._id, {}, VIDEO)).body).not.toHaveProperty('file_thumbnail_path');
});

it.for(TAG_KEYS)('lists what is tagged with one %s', async (key) => {
  const { rows: all } = await fan.list<DigitalAsset>('digitalassets?type=list&limit=100&skip=1');
  const { id } = all.flatMap(({ related_type }) => related_type?.[key] ?? [])[0]!;
  const { rows } = await fan.list<DigitalAsset>(`digitalassets?type=list&related_type.${key}.id=${id}`);
  expect(rows).toEqual(all.filter(({ related_type }) => related_type?.[key]?.some((tag) => tag.id === id)));
});

it('withholds the file of an asset that is neither viewable nor downloadable', async () => {
  const asset = await create({ is_viewable: false });
  expect((await read(member, asset)).digital_asset_details).not.toHaveProperty('file_name');
});

it('offers the kinds of tags that an enterprise has', async () => {
  const ids = async (who: Visitor) =>
    (await who.get<{ ID: string }[]>('digitalassets?type=filtertypes')).map(({ ID }) => ID);
  expect(await ids(admin)).toHaveLength(7);
  expect(await ids(await server.signIn('harbour.admin'))).not.toContain('TOURNAMENT_EVENT');
});
