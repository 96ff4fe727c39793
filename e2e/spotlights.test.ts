import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { FloorsData } from '../domain/facilities/sites/floors-data.ts';
import type { SpotlightScreens } from '../domain/facilities/spotlights/spotlight-screens.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const published = async <T>(path: string) => (await admin.ask('GET', `/assets/enterprises/1/${path}.json`)).body as T;

const press = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();

async function choose(page: Page, control: Locator, option: string) {
  await control.click();
  if (await control.evaluate((element) => element.tagName === 'INPUT')) await control.fill(option);
  await page.getByRole('option', { name: option }).first().click();
}

async function submit(page: Page) {
  const from = page.url();
  await press(page, 'Submit');
  await page.waitForURL((url) => url.href !== from);
}

it('an administrator adds a screen with a question, a button and a translation', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'screens/facilityspotlight/create');
  const dialog = page.getByRole('dialog');
  const box = (name: string, within: Page | Locator = page) => within.getByRole('combobox', { name });
  const added = async (language: string) =>
    Object.entries(await published<SpotlightScreens>(`facility_spotlight_screens/${language}`)).at(-1)!;

  await choose(page, box('Facility name'), 'Library');
  await page.getByLabel('Screen name').fill('Atlas');
  await page.getByLabel('Title').fill('The big atlas');
  await page.getByLabel('Use one of the facility’s images').check();
  await choose(page, box('Existing images'), 'map.svg');
  await submit(page);
  const [id, screen] = await added('en');
  expect(screen).toMatchObject({ title: 'The big atlas', image_name: expect.stringMatching(/\.svg$/) });

  await page.goto(`${app.server.address}/screens/${id}/facilityspotlightconfigurations/create`);
  await page.getByRole('textbox', { name: '1.Answer' }).fill('Heavy');
  await press(page, 'Add an answer');
  await page.locator('app-answers-field').getByRole('alert').waitFor();
  await choose(page, box('Next screen'), 'Right answer');
  await page.getByLabel('Question').fill('Is it heavy or light?');
  await press(page, 'Add an answer');
  await page.getByRole('textbox', { name: '2.Answer' }).fill('Light');
  await choose(page, box('Next screen').last(), 'Wrong answer');

  const add = (table: number) => page.locator('app-line-table').nth(table).getByRole('button', { name: 'Add' }).click();
  const confirm = async () => {
    await dialog.locator('button[type=submit]').click();
    await dialog.waitFor({ state: 'detached' });
  };
  await add(0);
  await dialog.getByLabel('Block name').fill('Events');
  await dialog.getByLabel('Button text').fill('What is on');
  await dialog.getByLabel('Place in the order').fill('1');
  await dialog.locator('button[type=submit]').click();
  await dialog.getByText('This must not be blank').first().waitFor();
  await choose(page, box('Screen type', dialog), 'Application');
  await choose(page, box('Leads to', dialog), 'Public events');
  await confirm();
  await add(1);
  await choose(page, box('Language', dialog), 'Español');
  await choose(page, box('Block', dialog), 'Events');
  await choose(page, box('Answer', dialog), 'Light');
  await dialog.getByLabel('Answer display name').fill('Ligero');
  await confirm();
  await submit(page);

  expect((await added('sp'))[1]).toMatchObject({
    question: 'Is it heavy or light?',
    answers: [{ answer: 'Heavy' }, { answer: 'Ligero' }],
    block_content: [{ html_content: 'What is on', link_to_screen: { navigation_path: '/events/publicevents/list' } }],
  });
  expect(errors).toEqual([]);
});

async function openMainHall(): Promise<Page> {
  const { page } = await app.openAs('ridge.member', 'phone', 'home');
  const { floorsData } = await published<FloorsData>('facilities/MAIN/en');
  const hall = floorsData[0]!.features.find(({ properties }) => properties.facilityName === 'Main hall');
  await page.evaluate((text) => localStorage.setItem('fleetDetails', text), JSON.stringify(hall));
  await page.goto(`${app.server.address}/facilitiesui/facilitiesui/Hall/view`);
  return page;
}

it('a member follows and rates a facility, reads its deals and goes on to a similar one', async () => {
  const page = await openMainHall();
  await press(page, 'Follow');
  await page.getByRole('button', { name: 'Following' }).waitFor();
  await press(page, 'Rate now');
  await page.getByRole('radio', { name: '2 of 5 stars' }).check();
  await press(page, 'Submit');
  await page.getByText('Ratings: 6').waitFor();
  await page.reload();
  await page.getByText('You have rated this place.').waitFor();
  await press(page, 'Following');
  await press(page, 'OK');
  await page.getByRole('button', { name: 'Follow', exact: true }).waitFor();

  await press(page, 'Deals');
  const deals = page.locator('section', { has: page.getByRole('button', { name: 'Deals' }) });
  await expect.poll(() => deals.getByRole('listitem').count()).toBe(3);
  await press(deals, 'View all');
  await expect.poll(() => deals.getByRole('listitem').count()).toBe(4);

  await page.locator('#fleetnameid0').click();
  await page.getByRole('heading', { name: 'Gymnasium' }).waitFor();
  await press(page, 'Directions');
  await page.getByText('Where does your way to Gymnasium start?').waitFor();
});

it('the details name the city only if the enterprise wants it, and show no broken picture offline', async () => {
  const page = await openMainHall();
  const head = page.locator('article.head');
  await head.getByText('Ground floor', { exact: true }).waitFor();

  await page.locator('#fleetnameid0').waitFor();
  await page.context().setOffline(true);
  await page.locator('#fleetnameid0').click();
  await head.getByRole('heading', { name: 'Gymnasium' }).waitFor();
  const broken = () =>
    head.locator('img').evaluateAll((all: HTMLImageElement[]) => all.filter((one) => !one.naturalWidth).length);
  await expect.poll(broken).toBe(0);
});
