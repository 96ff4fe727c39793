/*
 * Checks layout in a browser by measuring it: where menus and dropdown lists open, which links a
 * page has, and whether a scroll position survives going back. One app serves all tests, and each
 * test opens pages of its own as a signed-in person at phone or desktop size. Elements are waited
 * for before their boxes are read, because the distances are worked out from those boxes. Each
 * test ends by expecting that its pages collected no errors.
 */
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();
/**
 * Playwright gives null for an element that isn't visible, and the `!` hides that from the
 * compiler. Wait for the element before measuring it, or reading `x` or `y` throws.
 */
const boxOf = async (element: Locator) => (await element.boundingBox())!;

test("beside a sidebar, one's own records open by what tells them apart, and a row's menu stands at its button", async () => {
  const own = await app.openAs('harbour.employee', 'desktop', 'workresourcetransactions/workeffortlogs/list');
  const row = own.page.locator('app-table-view tbody tr').first();
  // The link is a date such as 05-Mar-2025. `count()` answers at once, so the row has to be filled
  // before its links are counted.
  await row.getByRole('link', { name: /^\d\d-\w{3}-\d{4}$/ }).waitFor();
  expect(await row.getByRole('link').count()).toBe(1);
  // The sidebar has these links.
  expect(await own.page.locator('app-sub-menu').getByRole('link').count()).toBe(0);
  await row.getByRole('link').click();
  await own.page.waitForURL('**/view**');

  const { page, errors } = await app.openAs('harbour.admin', 'desktop', 'workprojects/workprojects');
  const button = page.locator('app-table-view tbody tr').nth(1).getByRole('button', { name: 'Actions', exact: true });
  // A page below a dialog has no roles.
  const from = await boxOf(button);
  await button.click();
  const menu = page.getByRole('dialog');
  await menu.getByRole('button', { name: 'Project tasks' }).waitFor();
  const to = await boxOf(menu);
  // Right edges are compared here, then the menu's top with the button's bottom. A button at x
  // 1200, 40 wide, ends at 1240; a menu at 935, 300 wide, ends at 1235, and 5 is within the 12
  // pixels allowed.
  expect(Math.abs(to.x + to.width - from.x - from.width)).toBeLessThan(12);
  expect(Math.abs(to.y - from.y - from.height)).toBeLessThan(12);
  await menu.getByRole('button', { name: 'View', exact: true }).click();
  // The record's pages stand below its title, and nowhere else.
  await page.locator('app-pageheader').getByRole('link', { name: 'Project tasks' }).waitFor();
  expect(await page.getByRole('link', { name: 'Project tasks' }).count()).toBe(1);
  expect([...own.errors, ...errors]).toEqual([]);
});

test('where a table has no links, the names open their records', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'desktop', 'athletes/athletes/list');
  await page.locator('app-table-view').getByRole('button', { name: 'Aisha', exact: true }).click();
  await page.getByRole('heading', { name: 'Aisha Khan' }).waitFor();
  expect(errors).toEqual([]);
});

test('on a phone a form takes the place of the tabs, its choices cover no button, and people keep their place', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'people/list');
  const tabs = page.locator('app-footer nav');
  await tabs.waitFor();
  const person = page.getByRole('link', { name: 'Isla Murray' });
  await person.scrollIntoViewIfNeeded();
  const place = await page.evaluate(() => scrollY);
  // At zero, a page that merely jumps to its top on return would pass the check below.
  expect(place).toBeGreaterThan(0);
  await person.click();
  await page.getByRole('heading', { name: 'Isla Murray' }).waitFor();
  await page.goBack();
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(place);

  await page.goto(new URL('posts/create', app.server.address).href);
  await page.locator('app-audience-picker').getByRole('combobox').last().click();
  const option = page.getByRole('option').last();
  await option.waitFor();
  // `isVisible()` doesn't wait, so the tabs are looked at only once an option shows that the form
  // is there.
  expect(await tabs.isVisible()).toBe(false);
  const publish = page.getByRole('button', { name: 'Publish' });
  const isClear = async () => (await boxOf(publish)).y >= (await boxOf(option)).y + (await boxOf(option)).height;
  await expect.poll(isClear).toBe(true);

  // Where a list would reach a form's pinned buttons, it opens above its field.
  await page.goto(new URL('polls/polls/create', app.server.address).href);
  const groups = page.getByRole('combobox', { name: 'Target groups' });
  const submit = page.getByRole('button', { name: 'Submit' });
  await groups.waitFor();
  const { y } = await boxOf(groups);
  // Puts the field's top 280 pixels above the pinned button's top. With the field at 900 and the
  // button at 700, the page scrolls by 480 and the field lands at 420.
  await page.evaluate((by) => scrollBy(0, by), y - (await boxOf(submit)).y + 280);
  await groups.click();
  await option.waitFor();
  const list = await boxOf(page.getByRole('listbox'));
  expect(list.y + list.height).toBeLessThan((await boxOf(submit)).y - 12);
  expect(errors).toEqual([]);
});

test("on a wide screen selects leave a form's pinned buttons free", async () => {
  const { page, errors } = await app.openAs('ridge.member', 'desktop', 'events/events/create');
  const submit = page.getByRole('button', { name: 'Submit' });
  for (const name of ['Hours', 'Event location']) {
    await page.getByRole('combobox', { name, exact: true }).click();
    const list = page.getByRole('listbox');
    await list.getByRole('option').first().waitFor();
    const { y, height } = await boxOf(list);
    // The name is passed as the message, so a failure tells which select it was.
    expect(y + height, name).toBeLessThan((await boxOf(submit)).y - 12);
    await page.keyboard.press('Escape');
    // The next round looks for a listbox again and must not find this one.
    await list.waitFor({ state: 'detached' });
  }
  expect(errors).toEqual([]);
});
