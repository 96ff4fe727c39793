import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { playedChain, type TreasureHuntClue } from '../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import type { FacilitySpotlight } from '../domain/facilities/spotlights/spotlight.ts';
import { startApp } from './app.ts';
import { press } from './controls.ts';

const app = await startApp({}, [
  '--use-fake-ui-for-media-stream',
  '--use-fake-device-for-media-stream',
  `--use-file-for-fake-video-capture=${join(import.meta.dirname, 'fixtures', 'eagle.mjpeg')}`,
]);
const admin = await app.server.signIn('ridge.admin');
const first = (await admin.list<TreasureHuntClue>('treasurehuntclues?type=list&search=quiet room')).rows[0]!;
await admin.put(`treasurehuntclues/${first._id}`, { hint_countdown_seconds: 1 });

const heading = (page: Page, name: string) => page.getByRole('heading', { name }).waitFor();

async function typeKey(page: Page, key: string) {
  await press(page, 'Type the key');
  await page.getByRole('dialog').getByRole('textbox').fill(key);
  await press(page, 'Submit');
}

it('a member plays by position and by key, resumes, and is ranked although an update was lost', async () => {
  const path = `treasurehunts/treasurehuntplay?treasure_hunt_id=${first.treasure_hunt_id._id}`;
  const { page } = await app.openAs('ridge.member', 'phone', path);
  const [latitude, longitude] = first.visibility!.geo_coordinates;
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ latitude: latitude + 0.001, longitude });
  await press(page, 'Start');
  await press(page, 'Hint');
  await page.getByText('Twice thirteen').waitFor();
  await press(page, 'I am here');
  await press(page, 'Try again');
  await page.context().setGeolocation({ latitude, longitude });
  const recorded = page.waitForResponse('**/treasurehuntruns/*');
  await press(page, 'I am here');
  await recorded;

  await page.clock.install();
  await page.reload();
  await press(page, 'Continue');
  await heading(page, 'Under the hoops');
  await page.route('**/treasurehuntruns/*', (route) => route.abort(), { times: 1 });
  await typeKey(page, '5');
  await page.getByText("This clue isn't saved yet.").waitFor();
  await press(page, 'Next clue');
  await typeKey(page, '88');
  await press(page, 'Next clue');
  await typeKey(page, '400');
  await press(page, 'Leaderboard');
  await heading(page, 'Congratulations');
  await expect
    .poll(() => page.locator('.board li[aria-current]').innerText())
    .toMatch(/Fernandes, Maya[^]*Completed in \d+:\d\d/);

  const coach = await app.server.signIn('ridge.coach');
  const run = await coach.post('treasurehuntruns', { treasure_hunt_id: first.treasure_hunt_id._id });
  const clues = (
    await admin.list<TreasureHuntClue>(`treasurehuntclues?type=list&treasure_hunt_id._id=${first.treasure_hunt_id._id}`)
  ).rows;
  await coach.put(`treasurehuntruns/${run._id}`, {
    user_navigated_clues: playedChain(first._id, clues).map(({ _id, clue_key }) => ({ clue_id: _id, key: clue_key })),
  });
  await page.clock.fastForward(20_000);
  await page.locator('.board').getByText('Bennett, Clara').waitFor();
});

it('a guest gives a name and plays to the last success screen', async () => {
  const { page, errors } = await app.open('desktop');
  await press(page, 'Ridge');
  await page.locator('app-main-layout').waitFor();
  await page.goto(`${app.server.address}/treasurehunts/treasurehunts/list`);
  await page.getByRole('row', { name: 'founders' }).getByRole('button', { name: 'Play' }).click();
  await press(page, 'Submit');
  await page.getByText('Enter a name.').waitFor();
  await page.getByRole('dialog').getByRole('textbox').fill('Noa');
  await press(page, 'Submit');
  await press(page, 'Start');
  for (const key of ['26', '5', '88']) {
    await typeKey(page, key);
    await press(page, 'Next clue');
  }
  await typeKey(page, '400');
  await heading(page, 'You have found all clues');
  await page.getByText('Well done, Noa!').waitFor();
  expect(await page.locator('section.card button').count()).toBe(0);
  expect(errors).toEqual([]);
});

it("the camera recognises a bird on the device, and leads to the bird's screens and back", async () => {
  const screens = await admin.list<FacilitySpotlight>('facilityspotlights?type=list&search=Bird');
  await admin.put(`facilityspotlights/${screens.rows.find(({ title }) => title === 'Bird')!._id}`, {
    description:
      '<p>See www.example.org or <a href="https://example.org/a">https://example.org/b</a></p><p>+91 80 2345 6789</p>',
  });
  const { page, errors } = await app.openAs('ridge.member', 'desktop', 'facilityspotlight/facilityspotlight/list');
  const sent: string[] = [];
  page.on('request', (request) => request.postData()?.includes('base64') && sent.push(request.url()));
  const best = page.locator('.panel li button').first();
  await best.waitFor();
  await expect.poll(() => best.innerText()).toMatch(/^Bird/);
  await expect.poll(() => page.locator('.panel li').count()).toBe(10);
  expect(await page.locator('app-sidebar-menu-web').count()).toBe(0);

  await best.click();
  await heading(page, 'How many eyelids');
  await expect
    .poll(() => page.locator('.description a').evaluateAll((links) => links.map((link) => link.getAttribute('href'))))
    .toEqual(['http://www.example.org', 'https://example.org/a', 'tel:+918023456789']);
  await page.locator('app-sidebar-menu-web').waitFor();
  await press(page, '3');
  await heading(page, 'That is right');
  await press(page, 'Another Spotlight');
  await page.getByRole('button', { name: 'Start camera' }).waitFor();
  await expect.poll(() => best.innerText()).toMatch(/^Bird/);
  await expect.poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.srcObject)).toBeNull();
  expect([...errors, ...sent]).toEqual([]);
});
