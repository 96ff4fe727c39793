import { expect, test } from 'vitest';
import type { SponsorBannerTransaction } from '../domain/commerce/sponsor-banner-transaction.ts';
import type { SponsorCampaignConfiguration } from '../domain/commerce/sponsor-campaign-configuration.ts';
import { startApp } from './app.ts';

const app = await startApp();
const at = (path: string) => new URL(path, app.server.address).href;

test('a campaign that is ticked into a page shows there, and a failed save can be sent again', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop');
  await page.goto(at('sponsorfeatures/sponsorcampaigns'));
  await page
    .getByRole('row', { name: /A quiet corner/ })
    .getByRole('button', { name: 'Configurations' })
    .click();
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await page.waitForURL(/\/edit/);
  await page.getByLabel('Events: Top', { exact: true }).check();
  await page.route('**/sponsorCampaignConfigurations/*', (route) => route.fulfill({ status: 500, json: {} }), {
    times: 1,
  });
  const refused = page.waitForResponse((reply) => reply.status() === 500);
  await page.getByRole('button', { name: 'Submit' }).click();
  await refused;
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.waitForURL(/viewbycampaign/);

  await page.goto(at('events/events/list'));
  // A banner that comes later than the rows takes its place where nobody sees them move.
  await page.setViewportSize({ width: 1440, height: 300 });
  await page.getByRole('row', { name: /Open evening/ }).waitFor();
  await expect
    .poll(async () => {
      await page.evaluate(() => scrollTo(0, 900));
      const banners = page.locator('app-sponsor-ad-banner img');
      return banners.evaluateAll((images: HTMLImageElement[]) => images.map(({ alt }) => alt));
    })
    .toEqual(['Blue Kettle: Tea, cake and a quiet corner']);
});

test('the banners that run until a campaign’s end are prolonged with it', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'sponsorfeatures/sponsorcampaigns');
  await page.getByRole('link', { name: 'A quiet corner' }).click();
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await page.getByRole('textbox', { name: 'End date' }).fill('31-Dec-2090');
  await page.keyboard.press('Tab');
  await page.getByRole('row', { name: /Blue Kettle.*31-Dec-2090/ }).waitFor();
});

test('platform staff who may only edit place a campaign on the pages of its own enterprise', async () => {
  const { page } = await app.openAs('tech.help', 'desktop');
  await page.goto(at('sponsorfeatures/sponsorcampaigns'));
  await page.getByRole('tab', { name: /Future/ }).click();
  await page
    .getByRole('row', { name: /Ridge.*New terrace/ })
    .getByRole('button', { name: 'Configurations' })
    .click();
  await page.getByLabel('Groups: Top', { exact: true }).check();
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.waitForURL(/sponsorcampaigns/);

  const admin = await app.server.signIn('ridge.admin');
  const { rows } = await admin.list<SponsorCampaignConfiguration>('sponsorCampaignConfigurations?type=list');
  const groups = rows.find((one) => one.page.page_name === 'GROUP')!;
  const top = groups.positions.find(({ position }) => position === 'TOP')!;
  expect(top.campaigns.map(({ campaign_name }) => campaign_name)).toEqual(['New terrace opening']);
});

test('the slides log one impression, and a click when a banner opens its destination', async () => {
  const { page } = await app.openAs('ridge.member', 'phone');
  await page.context().route('https://sponsors.example.org/', (route) => route.fulfill({ body: 'Sponsor' }));
  await page.goto(at('onboardingui/list'));
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByRole('button', { name: 'Tall Oak team kit' }).click();
  const opened = page.context().waitForEvent('page');
  await page.getByRole('link', { name: /Team kit/ }).click();
  await opened;

  const admin = await app.server.signIn('ridge.admin');
  const logged = async () =>
    (await admin.list<SponsorBannerTransaction>('sponsorbannertransactions?type=list')).rows
      .map(({ action }) => action.action_type.lookup_name!)
      .sort();
  await expect.poll(logged).toEqual(['Clicks', 'Impressions']);
});
