import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Facility } from '../domain/facilities/sites/facility.ts';
import type { FloorsData } from '../domain/facilities/sites/floors-data.ts';
import { floorFilesOf } from '../server/facilities/sites/campus/campus-layout.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const coded = async (code: string) =>
  (await admin.list<Facility>(`facilities?type=list&facility_code=${code}`)).rows[0]!;

const json = (content: unknown) => ({
  name: 'floor.json',
  mimeType: 'application/json',
  buffer: Buffer.from(JSON.stringify(content)),
});
const press = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();
const upload = (page: Page, name: string) => page.getByRole('group', { name }).locator('input[type=file]');

async function choose(page: Page, label: string, option: string, within: Page | Locator = page) {
  const control = within.getByRole('combobox', { name: label }).first();
  // By keyboard: the list must open where it can be reached, however long the form is.
  await control.press('Alt+ArrowDown');
  if (await control.evaluate((element) => element.tagName === 'INPUT')) await control.fill(option);
  await page.getByRole('option', { name: option }).click();
}

async function submit(page: Page) {
  const from = page.url();
  await press(page, 'Submit');
  await page.waitForURL((url) => url.href !== from);
}

it('an administrator adds a floor with its plan, and a kiosk with content, a picture and a translation', async () => {
  const { page, errors } = await app.openAs(
    'ridge.admin',
    'desktop',
    `facilities/facilities/${(await coded('MAIN'))._id}/view`,
  );
  const open = (one: Facility, name: string) =>
    page.goto(`${app.server.address}/facilities/facilities/${one._id}/${name}`);
  const describe = async (name: string, code: string, type: string) => {
    await page.getByLabel('Facility name').fill(name);
    await page.getByLabel('Display name').fill(name);
    await page.getByLabel('Facility code').fill(code);
    await choose(page, 'Facility type', type);
  };
  const plan = floorFilesOf([12.9763, 77.5929], 1);
  const picture = { name: 'plan.png', mimeType: 'image/png', buffer: await page.screenshot() };

  await press(page, 'Add a facility inside');
  await describe('Second floor', 'SECOND', 'Floor');
  await page.getByLabel('This is a floor with a plan').check();
  await upload(page, 'Floor meta data').setInputFiles(json(plan.meta));
  await upload(page, 'Path boundaries').setInputFiles(json(plan.boundaries));
  await upload(page, 'Floor image').setInputFiles(picture);
  await upload(page, 'Navigation paths').setInputFiles(json(plan.meta));
  await page.getByText('must be a GeoJSON feature collection').waitFor();
  await upload(page, 'Navigation paths').setInputFiles(json(plan.network));
  await page.getByText('must be a GeoJSON feature collection').waitFor({ state: 'hidden' });
  await submit(page);

  await open(await coded('SECOND'), 'child');
  await describe('Upper kiosk', 'KIOSK2', 'Kiosk');
  await page.getByLabel('Kiosk ID').fill('K-002');
  await page.getByLabel('Latitude').fill('12.9762');
  await page.getByLabel('Longitude').fill('77.5931');
  const [block, entry] = [page.locator('#customContentAdd'), page.locator('#blockContentDetailsAdd')];
  await page.locator('app-line-table').getByRole('button', { name: 'Add' }).click();
  await block.getByLabel('Block name').fill('Help');
  await block.locator('app-line-table').getByRole('button', { name: 'Add' }).click();
  await entry.getByLabel('Block title').fill('Printing');
  await press(entry, 'Add');
  await entry.getByText("Enter the widget's HTML.").waitFor();
  await entry.locator('.ql-editor').fill('Touch the printer sign.');
  await press(entry, 'Add');
  await entry.waitFor({ state: 'hidden' });
  await press(block, 'Add');
  await block.waitFor({ state: 'hidden' });
  await submit(page);

  await open(await coded('KIOSK2'), 'edit');
  await upload(page, 'Pictures, audio and video').setInputFiles([picture, json({})]);
  await page.getByText('Choose an audio file, a video or a picture.').waitFor();
  const translation = page.locator('#exampleModal5');
  await page.locator('app-line-table').last().getByRole('button', { name: 'Add' }).click();
  await choose(page, 'Language', 'Espa', translation);
  await choose(page, 'Block', 'Help', translation);
  await translation.getByLabel('Block display name').fill('Ayuda');
  await press(translation, 'Add');
  await translation.waitFor({ state: 'hidden' });
  await submit(page);

  expect((await coded('KIOSK2')).facilityTypeAttributes).toContainEqual(
    expect.objectContaining({ attribute_name: 'KIOSK_ID', attribute_values: ['K-002'] }),
  );
  const topFloor = async () =>
    (await admin.get<FloorsData>('/assets/enterprises/1/facilities/MAIN/sp.json')).floorsData.find(
      ({ facility_name }) => facility_name === 'Second floor',
    );
  await expect.poll(topFloor).toMatchObject({
    features: [
      {
        geometry: { coordinates: [77.5931, 12.9762] },
        visuals: [{ visual_file_type: 'IMAGE' }],
        properties: {
          iconName: 'fa-tablet-screen-button',
          custom_content_blocks: [{ block_name: 'Ayuda', block_content: [{ block_content_title: 'Printing' }] }],
        },
      },
    ],
  });
  expect(errors).toEqual([]);
});

it('an entry of a stored block leads to another spotlight screen, and a new one to a content page', async () => {
  const library = `facilities/facilities/${(await coded('G02'))._id}/edit`;
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', library);
  const block = page.locator('#customContentEdit');
  const [stored, added] = [page.locator('#blockContentEdit'), page.locator('#blockContentDetailsAdd')];

  await page.getByText('Did you know?').click();
  await block.getByText('Quiz').click();
  await stored.getByRole('combobox', { name: 'Screen', exact: true }).click();
  await page.getByRole('option', { name: 'Right answer' }).click();
  await press(stored, 'Update');
  await stored.waitFor({ state: 'hidden' });
  await block.locator('app-line-table').getByRole('button', { name: 'Add' }).click();
  await added.getByLabel('Block title').fill('Directions');
  await choose(page, 'Content page', 'Getting here', added);
  await added.locator('.ql-editor').fill('By bus or on foot.');
  await press(added, 'Add');
  await added.waitFor({ state: 'hidden' });
  await press(block, 'Update');
  await block.waitFor({ state: 'hidden' });
  await submit(page);

  const entries = (await coded('G02')).custom_content_blocks!.at(-1)!.block_content!;
  expect(entries.map(({ object_name }) => object_name)).toEqual(['Right answer', 'Getting here']);
  for (const { object_id, navigation_id } of entries) expect(navigation_id).toBe(object_id);
  expect(errors).toEqual([]);
});
