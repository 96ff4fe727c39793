import { generateKeyPairSync } from 'node:crypto';
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ConfigOption } from '../domain/admin/config/config-option.ts';
import type { GeneralSettings } from '../domain/admin/config/general-settings.ts';
import type { ConfigHighlightEntry } from '../domain/social/posts/highlights.ts';
import { sampleClip } from '../server/admin/tenants/sample-media.ts';
import { changeGeneralSettings } from '../server/engine/testing/general-settings.ts';
import { startApp } from './app.ts';
import { lacks } from './controls.ts';

const app = await startApp();
const ridge = await app.server.signIn('ridge.admin');
const PICTURE = { name: 'quay.jpg', mimeType: 'image/jpeg', buffer: (await sampleClip('quay')).poster };

const open = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href);
const press = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true }).click();
const stored = async <T>(name: string) =>
  (await ridge.list<ConfigOption>(`configoptions?type=list&configoption_name=${name}`)).rows[0]!.configoption_json as T;
const general = () => stored<GeneralSettings>('generalSettings');
const sectionOf = (page: Page, title: string) =>
  page.locator('app-settings-section').filter({ has: page.getByRole('heading', { name: title }) });

async function edit(section: Locator, change?: () => Promise<unknown>): Promise<void> {
  await press(section, 'Edit');
  await change?.();
  await press(section, 'Submit');
  await section.locator('app-form').waitFor({ state: 'detached' });
}
async function select(page: Page, label: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}
async function choosePicture(page: Page): Promise<void> {
  await press(page, 'Upload');
  await page.getByRole('dialog').locator('input[type=file]').setInputFiles(PICTURE);
  await page.getByRole('dialog').getByRole('button').last().click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

test('opening and saving any settings page changes nothing', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'configoptions/generalsettings');
  const before = await general();
  await sectionOf(page, 'Data archive').waitFor();
  for (const section of (await page.locator('app-settings-section').all()).slice(0, -1)) {
    await section.getByRole('heading').click();
    await edit(section);
  }
  expect(await general()).toEqual(before);

  for (const name of ['sponsorSettings', 'emailSettings', 'confighighlights']) {
    const option = await stored(name);
    await open(page, `configoptions/${name.toLowerCase()}`);
    await edit(page.locator('app-settings-section'));
    await expect.poll(() => stored(name)).toEqual(option);
  }
  expect(errors).toEqual([]);
});

test('a setting is found by its name and reaches members; secrets and scripts stay where they belong', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'phone', 'configoptions/generalsettings');
  const member = await app.openAs('ridge.member', 'desktop', 'posts/posts/list');
  const share = member.page.getByRole('button', { name: /^Share/ });
  await share.first().waitFor();

  await page.getByLabel('Find a setting').fill('shared');
  const limits = page.locator('app-settings-section:visible');
  await expect.poll(() => limits.count()).toBe(1);
  await edit(limits, async () => {
    await limits.getByLabel('Posts can be shared').uncheck();
    // Another administrator saves another section meanwhile.
    await changeGeneralSettings(ridge, { groupsParticipants: 6 });
  });
  expect((await general()).generalConfigOptions).toMatchObject({ share_post: false, groupsParticipants: 6 });
  await member.page.reload();
  const pictures = member.page.locator('app-post-media:visible');
  await pictures.first().waitFor();
  // The posts may be there before the settings have been read again.
  await expect.poll(() => share.count()).toBe(0);
  // From then on they are known from the start.
  await member.page.route('**/enterprise_settings.json', () => {});
  await member.page.reload();
  await pictures.first().waitFor();
  expect(await share.count()).toBe(0);
  expect(
    await app.server.visitor.get('/assets/enterprises/3/enterprise_settings/enterprise_settings.json'),
  ).not.toMatchObject({ generalConfigOptions: { share_post: false } });

  const key = generateKeyPairSync('rsa', { modulusLength: 2048 }).privateKey.export({ type: 'pkcs8', format: 'pem' });
  await page.getByLabel('Find a setting').fill('private key');
  const calls = sectionOf(page, 'Call settings');
  await edit(calls, async () => {
    await calls.getByLabel('Hosted service').check();
    await calls.getByLabel('Call service app ID').fill('ridge-app');
    await calls.getByLabel('Key ID').fill('key-7');
    const chooser = calls.locator('input[type=file]');
    await chooser.setInputFiles({ name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Notes') });
    await calls.getByText('This file holds no private key.').waitFor();
    await chooser.setInputFiles({ name: 'ridge.pk', mimeType: 'text/plain', buffer: Buffer.from(key) });
    await calls.locator('#importFile', { hasText: 'ridge.pk' }).waitFor();
  });
  await edit(calls);
  const published = await app.server.visitor.get<GeneralSettings>(
    '/assets/enterprises/1/enterprise_settings/enterprise_settings.json',
  );
  expect(published.generalConfigOptions).toMatchObject({
    jaas_app_key: 'ridge-app',
    jitsi_service: '',
    jaas_private_key: 'set',
  });
  expect(JSON.stringify([published, await general(), await page.evaluate(() => ({ ...localStorage }))])).not.toMatch(
    /PRIVATE KEY|key-7/,
  );

  await page.getByLabel('Find a setting').fill('social');
  const social = sectionOf(page, 'Social media');
  const script = `<script>try { document.write(parent.localStorage.length) } catch { document.write('Shut out') }</script>`;
  await edit(social, () => social.getByRole('textbox', { name: 'Script' }).fill(script));
  await social.frameLocator('iframe').getByText('Shut out').waitFor();
  // The first attempt was told of the other administrator's change, and brought it in.
  expect([...errors, ...member.errors].filter((error) => !error.includes('409'))).toEqual([]);
});

test('a highlight is added once, and archived posts leave the feed until they are unarchived', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'configoptions/confighighlights');
  const [first, ...others] = await stored<ConfigHighlightEntry[]>('confighighlights');
  const dialog = page.getByRole('dialog');
  const add = async () => {
    await page.getByRole('button', { name: /^Add/ }).click();
    await select(page, 'Object name', first!.object_Name);
    await press(dialog, 'Add');
  };
  await edit(page.locator('app-settings-section'), async () => {
    await page.getByRole('button', { name: /^Add/ }).click();
    await press(dialog, 'Add');
    await dialog.getByText('This must not be blank').first().waitFor();
    // They would cover the message.
    expect(await page.getByRole('listbox').count()).toBe(0);
    await lacks(page, 'Object name', first!.object_Name);
    await press(dialog, 'Cancel');
    await page
      .getByRole('row', { name: first!.object_Name })
      .getByRole('button', { name: /^(Delete|Remove)/ })
      .click();
    await dialog.getByRole('button').last().click();
    await dialog.waitFor({ state: 'detached' });
    await add();
    await dialog.waitFor({ state: 'detached' });
  });
  const { start_datetime: _start, close_datetime: _end, ...same } = first!;
  await expect
    .poll(() => stored('confighighlights'))
    .toMatchObject([...others, { ...same, end_date_formate: expect.any(String) }]);

  const feed = async () => (await ridge.list('posts?type=feed')).rows.length;
  await open(page, 'configoptions/generalsettings');
  await press(page, 'Data archive');
  await press(page, 'Create');
  await select(page, 'Application', 'Collaboration');
  await press(page, 'Submit');
  await press(page, 'Yes');
  const row = page.getByRole('row', { name: 'Posts' });
  await row.waitFor();
  await expect.poll(() => feed()).toBe(0);
  await press(row, 'Unarchive');
  await expect.poll(feed).toBeGreaterThan(0);
  expect(errors).toEqual([]);
});

test("a new slide and splash screen reach the enterprise's people, and nobody else", async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'configoptions/onboarding/create');
  await press(page, 'Submit');
  await page.getByText('Choose a picture.').waitFor();
  await choosePicture(page);
  await press(page, 'Submit');
  await page.getByText('Please enter Description').waitFor();
  await page.locator('.ql-editor').fill('Bring your boots');
  await page.getByRole('button', { name: /^Add/ }).click();
  await select(page, 'Language', 'Español');
  await press(page.getByRole('dialog'), 'Add');
  await page.getByRole('dialog').getByText('Please enter Description').waitFor();
  await page.getByRole('dialog').locator('.ql-editor').fill('Trae tus botas');
  await press(page.getByRole('dialog'), 'Add');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await press(page, 'Submit');
  await page.waitForURL(/onboarding\/list/);
  const slides = async (path: string) => JSON.stringify(await app.server.visitor.get(`/assets/enterprises/${path}`));
  await expect.poll(() => slides('1/onboard_screens/sp.json')).toContain('Trae tus botas');
  expect(await slides('3/onboard_screens/en.json')).not.toContain('boots');

  await open(page, 'splashscreensettings');
  await edit(page.locator('app-settings-section'), async () => {
    await choosePicture(page);
    await page.getByLabel('Display text').fill('Onwards and upwards');
  });

  const member = await app.openAs('ridge.member', 'phone', 'onboardingui/list');
  for (let slide = 1; slide < 4; slide++) await press(member.page, 'Next');
  await member.page.getByText('Bring your boots').waitFor();
  await member.page.locator('#splash').waitFor({ state: 'detached' });
  // The splash screen is there before any of the app's code has run.
  await member.page.route('**/main*.js', () => {});
  await member.page.reload({ waitUntil: 'commit' });
  const splash = member.page.locator('#splash[data-text="Onwards and upwards"]');
  await expect.poll(() => splash.getAttribute('style')).toContain('.png');
  expect(errors).toEqual([]);
});

test('members play tutorials as document, video and picture, and read the learn-more pages', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'tutorials/list');
  const play = async (name: string) => {
    await page.getByText(name).click();
    await page.waitForURL(/play$/);
  };
  await play('Your first week');
  await page.getByText('Join your groups under Community.').waitFor({ state: 'attached' });
  await page.goBack();
  await play('The app on your phone');
  await page.waitForFunction(() => document.querySelector('video')?.duration);
  await page.goBack();
  await play('Finding your way');
  await page.waitForFunction(() => document.querySelector<HTMLImageElement>('app-media-preview img')?.naturalWidth);

  await open(page, 'learnmore');
  await page.getByText('Sports and teams').waitFor();
  await page.getByLabel('Search for').fill('libr');
  await page.getByText('Sports and teams').waitFor({ state: 'detached' });
  await page.getByText('Library').click();
  await page.waitForURL(/contentpages-view/);
  expect(errors).toEqual([]);
});
