import { readFile } from 'node:fs/promises';
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { LARGEST_ASSET, type DigitalAsset } from '../domain/media/digital-asset.ts';
import { sampleClip, tune } from '../server/admin/tenants/sample-media.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');

const { video, poster } = await sampleClip('quay');
const CLIP = { name: 'holidayvideo2024.webm', mimeType: 'video/webm', buffer: video };
const SOUND = { name: 'chant.wav', mimeType: 'audio/wav', buffer: tune([0, 4, 7, 12]) };
const PICTURE = { name: 'quay.jpg', mimeType: 'image/jpeg', buffer: poster };

const open = (page: Page, path: string) => page.goto(new URL(`digitalassets/${path}`, app.server.address).href);
const press = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).last().click();
const choose = (page: Page, file: typeof CLIP, slot = 0) =>
  page.locator('app-asset-file input[type=file]').nth(slot).setInputFiles(file);
const played = (player: Locator) => player.evaluate((media: HTMLMediaElement) => media.currentTime);

async function stored(search: string): Promise<DigitalAsset> {
  const { rows } = await admin.list(`digitalassets?type=list&enterprise.enterprise_id=1&search=${search}`);
  return admin.get(`digitalassets/${rows[0]!._id}`);
}
async function pick(page: Page, label: string, ...options: (string | RegExp)[]): Promise<void> {
  await page.getByRole('combobox', { name: label }).last().click();
  for (const name of options) await page.getByRole('option', { name, exact: true }).click();
  await page.locator('h1, [mat-dialog-title]').last().click({ force: true });
  await page.getByRole('listbox').waitFor({ state: 'hidden' });
}
async function startAsset(page: Page, type: string, title: string): Promise<void> {
  await open(page, `digitalassetviewall?assettype=${type}`);
  await press(page, 'Create');
  await page.getByLabel('Display name').fill(title);
  await page.getByLabel('Publish').check();
}
async function submit(page: Page): Promise<void> {
  await press(page, 'Submit');
  await page.locator('app-form').waitFor({ state: 'detached' });
}

test('a video is tagged, priced and published in spite of wrong files and a lost connection', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop');
  await startAsset(page, 'VIDEO', 'Harbour visit');
  // The notice soon goes by itself.
  const refused = page.locator('mat-snack-bar-container').waitFor();
  await choose(page, PICTURE);
  await refused;
  await choose(page, { ...CLIP, buffer: Buffer.alloc(LARGEST_ASSET + 1) });
  await page.getByText(/0 & 16/).waitFor();
  await choose(page, CLIP);
  await page.locator('#profileimg').getByText('holidayvid..webm').waitFor();

  await pick(page, 'Tag with', 'Athlete', 'Team', 'Sport');
  await pick(page, 'Team', 'Ridge Falcons');
  await pick(page, 'Athlete', 'Leo Martins');
  await pick(page, 'Sport', 'Soccer');
  await page.getByLabel('Downloadable').check();
  const dialog = page.locator('#exampleModal1');
  await press(page.locator('app-line-table').filter({ hasText: 'Price for downloading' }), 'Add');
  await pick(page, 'Currency', /^USD/);
  await dialog.getByLabel('Price', { exact: true }).fill('1250.5');
  await press(dialog, 'Add');
  await page.getByRole('cell', { name: '1,250.50' }).waitFor();

  await page.route('**/api/v1/digitalassets*', (route) => route.abort(), { times: 1 });
  await press(page, 'Submit');
  await page.locator('app-form [role=alert]').waitFor();
  await submit(page);
  await page.getByRole('article', { name: 'Harbour visit' }).locator('img[loading=lazy]').waitFor();

  const created = await stored('Harbour visit');
  const [price] = created.download_price_details!;
  expect(Date.parse(price!.end_datetime) - Date.parse(price!.start_datetime)).toBe(24 * 60 * 60_000);
  expect(created.related_type).toMatchObject({
    athlete: [{ name: 'Leo' }],
    team: [{ name: 'Ridge Falcons' }],
    sport: [{ name: 'Soccer' }],
  });

  await page.getByRole('link', { name: 'Harbour visit' }).click();
  await press(page, 'Options');
  await press(page, 'Edit');
  await page.getByLabel('Description').fill('More at https://example.org/harbour');
  await submit(page);
  await page.getByRole('link', { name: 'https://example.org/harbour' }).waitFor();
  await page.getByRole('link', { name: 'Ridge Falcons' }).click();
  await page.getByRole('heading', { name: /All videos.*Ridge Falcons/ }).waitFor();
  const { related_type, download_price_details, file_thumbnail_path, time_zone } = created;
  await expect
    .poll(() => stored('Harbour visit'))
    .toMatchObject({
      related_type,
      download_price_details,
      file_thumbnail_path,
      time_zone,
      digital_asset_details: { file_name: created.digital_asset_details.file_name },
    });
});

test('a sound with its preview and a cropped picture are added, and the table unpublishes', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop');
  await startAsset(page, 'AUDIO', 'Terrace chant');
  await choose(page, SOUND);
  await choose(page, SOUND, 1);
  await submit(page);
  await startAsset(page, 'IMAGE', 'Cranes at dawn');
  await choose(page, PICTURE);
  await page.locator('image-cropper .ngx-ic-cropper').waitFor();
  await submit(page);
  await page.getByRole('link', { name: 'Cranes at dawn' }).click();
  await page.getByRole('img', { name: 'Cranes at dawn' }).evaluate((picture: HTMLImageElement) => picture.decode());

  await open(page, 'digitalassets/audios/list');
  const row = page.getByRole('row', { name: 'Terrace chant' });
  await press(row, /^Unpublish/);
  await row.getByText('(Draft)').waitFor();
  await press(row, 'Actions');
  await press(page.locator('.cdk-overlay-container'), 'Preview');
  await expect.poll(() => played(page.locator('audio'))).toBeGreaterThan(0);
  await page.getByRole('cell', { name: 'Previewed' }).waitFor();
  expect(errors).toEqual([]);
});

test('a member finds a video on a phone, seeks, likes, comments, shares and downloads it', async () => {
  const before = await stored('winning goal');
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'digitalassets/home');
  await page.getByRole('link', { name: before.title }).waitFor();
  expect(await page.getByRole('article', { name: 'Getting started' }).count()).toBe(0);
  await page.getByRole('link', { name: before.title }).click();
  const player = page.locator('video');
  await player.evaluate((media: HTMLVideoElement) => ((media.currentTime = 11), media.play()));
  await expect.poll(() => played(player)).toBeGreaterThan(11);

  const reactions = page.locator('.reactions');
  await page.evaluate(() => (navigator.share = async (what) => localStorage.setItem('shared', what!.url!)));
  await press(reactions, /^Like/);
  await press(reactions, /^Share/);
  const download = page.waitForEvent('download');
  await press(reactions, /^Download/);
  expect((await readFile(await (await download).path())).equals((await sampleClip('match')).video)).toBe(true);
  await page.getByRole('textbox', { name: 'Write a comment' }).fill('What a pass!');
  await page.locator('app-comment-composer .send').click();
  await expect
    .poll(() => stored('winning goal'))
    .toMatchObject({
      count_views: before.count_views! + 1,
      count_likes: before.count_likes! + 1,
      count_shares: before.count_shares! + 1,
      count_downloads: before.count_downloads! + 1,
      count_comments: before.count_comments! + 1,
      accessHistory: { length: before.accessHistory!.length + 4 },
    });

  // Whoever gets the link needs no account where guests are taken.
  const link = new URL((await page.evaluate(() => localStorage.getItem('shared')))!);
  const friend = await app.open('phone', link.pathname.slice(1) + link.search);
  await press(friend.page, 'Go on as a guest');
  await friend.page.locator('video').waitFor();

  // A priced video stops after its first seconds.
  await page.getByRole('link', { name: 'Coaching clinic' }).click();
  await page.getByText('Preview: the first 10 seconds').waitFor();
  await player.evaluate((media: HTMLVideoElement) => ((media.currentTime = 9.5), media.play()));
  await page.getByText('The preview ends here').waitFor();
  await page.getByRole('article', { name: before.title }).waitFor();
  expect(await page.getByRole('article', { name: 'Coaching clinic' }).count()).toBe(0);
  expect(errors).toEqual([]);
});

test('Cancel stops an upload, which leaves no record and keeps the form', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop');
  await startAsset(page, 'AUDIO', 'Second thoughts');
  await choose(page, { ...SOUND, buffer: Buffer.concat([SOUND.buffer, Buffer.alloc(8_000_000)]) });
  const line = await page.context().newCDPSession(page);
  const limitTo = (uploadThroughput: number) =>
    line.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 0,
      downloadThroughput: -1,
      uploadThroughput,
    });
  await line.send('Network.enable');
  await limitTo(50_000);
  await press(page, 'Submit');
  await page.getByText(/^\s*Uploading/).waitFor();
  const stopped = page.waitForEvent('requestfailed', (sent) => sent.url().endsWith('/digitalassets'));
  await press(page, 'Cancel');
  await stopped;

  await limitTo(-1);
  await submit(page);
  expect((await admin.list('digitalassets?type=list&search=Second thoughts')).totalCount).toBe(1);
});

test('a picture that has been seen opens again without a connection', async () => {
  const { page } = await app.openAs('ridge.member', 'desktop', 'digitalassets/home');
  const title = 'The goal that won the cup';
  const kept = page.waitForEvent(
    'requestfinished',
    (sent) => /xhr|fetch/.test(sent.resourceType()) && sent.url().includes('/files/'),
  );
  await page.getByRole('link', { name: title }).click();
  await kept;
  // A route also turns the browser's own cache off.
  await page.route('**/api/v1/**', (route) => route.abort());
  await page.goBack();
  await page.getByRole('link', { name: title }).click();
  await page.getByRole('img', { name: title }).waitFor();
  await page.locator('app-asset-player img[src^="blob:"]').waitFor();
});

test('a long slider leads to all videos, and one that lies elsewhere shows its link when out of reach', async () => {
  const { digital_asset_type } = await stored('winning goal');
  const asset_url = 'https://youtu.be/abcdefghijk';
  for (let round = 1; round <= 12; round++) {
    const body = { title: `Round ${round}`, digital_asset_type, is_external_source: true, asset_url };
    await admin.ask('POST', 'digitalassets', body);
  }
  const { page } = await app.openAs('ridge.admin', 'desktop', 'digitalassets/home');
  const slider = page.locator('app-media-slider').first();
  await press(slider, 'Next');
  await press(slider, 'Previous');
  await slider.getByRole('button', { name: 'Previous' }).waitFor({ state: 'detached' });
  await slider.getByRole('link', { name: 'View all' }).click();
  await press(page, 'Load more');
  await page.getByRole('link', { name: 'The last lap' }).waitFor();
  expect(await page.getByRole('button', { name: 'Load more' }).count()).toBe(0);

  await page.route(/youtube/, (route) => route.fulfill({ contentType: 'text/html', body: 'Player' }));
  await page.getByRole('link', { name: 'Round 12' }).click();
  await page.frameLocator('app-asset-player iframe').getByText('Player').waitFor();
  await page.route(/youtube/, (route) => route.abort());
  await page.reload();
  await page.getByRole('link', { name: asset_url }).waitFor();

  await press(page, 'Options');
  await press(page, 'Delete');
  await page.getByRole('button', { name: 'Cancel' }).waitFor();
  await press(page.locator('mat-dialog-container').last(), 'Delete');
  await page.getByRole('row', { name: 'Round 11' }).waitFor();
  expect(await page.getByRole('row', { name: 'Round 12' }).count()).toBe(0);
});
