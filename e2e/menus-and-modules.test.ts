import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { AttributeDefinition } from '../domain/admin/config/attribute-definition.ts';
import type { MenuItem } from '../domain/admin/config/menu.ts';
import type { Facility } from '../domain/facilities/sites/facility.ts';
import type { Group } from '../domain/social/groups/group.ts';
import { pageIdOf } from '../server/engine/pages/page-id.ts';
import { startApp } from './app.ts';

const app = await startApp();
const ridge = await app.server.signIn('ridge.admin');
const { rows: menus } = await ridge.list<MenuItem>('menus?type=list');
const menuId = (name: string) => menus.find(({ menu_name }) => menu_name === name)!._id;

const visit = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href);
const open = (page: Page, path: string) => visit(page, `configoptions/${path}`);
const press = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true }).click();
const table = (within: Page | Locator, title: string) =>
  within.locator('app-line-table').filter({ hasText: title }).first();
const dialogOf = (page: Page, title: string) => page.getByRole('dialog', { name: title });
const sidebarLink = (page: Page, name: string) => page.locator('app-menu-list a').filter({ hasText: name });

async function choose(within: Page | Locator, label: string, option: string): Promise<void> {
  await within.getByRole('combobox', { name: label, exact: true }).fill(option);
  const page = 'page' in within ? within.page() : within;
  await page.getByRole('option', { name: option, exact: true }).click();
}
async function confirm(dialog: Locator, button: string): Promise<void> {
  await dialog.getByRole('button', { name: button, exact: true }).last().click();
  await dialog.waitFor({ state: 'detached' });
}
async function advancedSearch(page: Page): Promise<Locator> {
  await press(page, 'Filters');
  await page.getByRole('menuitemcheckbox', { name: 'Advanced search' }).click();
  const dialog = page.getByRole('dialog');
  // Options that open before the dialog has taken the focus close again.
  await dialog.and(page.locator(':focus-within')).waitFor();
  return dialog;
}
async function save(page: Page): Promise<void> {
  await press(page, 'Submit');
  await page.waitForURL((url) => !/(edit|create)$/.test(url.pathname));
}

test("an administrator's menu entry, page name, search field, phone line and attribute reach the enterprise's people, and nobody else", async () => {
  const admin = await app.openAs('ridge.admin', 'desktop');
  const member = await app.openAs('ridge.member', 'desktop');
  const other = await app.openAs('harbour.admin', 'desktop');
  const { page } = admin;

  await open(page, `menumanager/${menuId('COMMUNITY')}/edit`);
  await table(page, 'Sub-menus').getByRole('searchbox').fill('my draft');
  await press(table(page, 'Sub-menus'), 'Edit');
  await dialogOf(page, 'Update Sub-menu').getByLabel('Display name').fill('Unfinished');
  await confirm(dialogOf(page, 'Update Sub-menu'), 'Update');

  await press(table(page, 'Sub-menus'), 'Add');
  const entry = dialogOf(page, 'Add Sub-menu');
  await choose(entry, 'Page', 'Events');
  await entry.getByLabel('Display name').fill('What is on');
  await choose(entry, 'Icon', 'Star');
  await press(table(entry, 'Drop-down menus'), 'Add');
  const item = dialogOf(page, 'Add Dropdown menu');
  await choose(item, 'Page', 'Groups');
  await choose(item, 'Icon', 'Users');
  await confirm(item, 'Add');
  await confirm(entry, 'Add');

  await press(table(page, 'Translations'), 'Add');
  const translation = dialogOf(page, 'Add Translation');
  await choose(translation, 'Language', 'Español');
  await translation.getByLabel('Display name').fill('Peñas');
  await press(translation, 'Add');
  await translation.getByText(/already exists|exists already/).waitFor();
  await choose(translation, 'Sub-menu', 'What is on');
  await choose(translation, 'Dropdown menu', 'Groups');
  await confirm(translation, 'Add');
  await save(page);
  await sidebarLink(page, 'Unfinished').waitFor({ state: 'attached' });
  const spanish = await ridge.get<MenuItem[]>('/assets/enterprises/1/menu_manager/sp.json');
  expect(spanish.flatMap(({ submenu }) => submenu).find(({ dropdown_menu }) => dropdown_menu.length)).toMatchObject({
    default_view: 'LIST_VIEW',
    dropdown_menu: [{ dropdown_menu_display_name: 'Peñas', icon_name: 'users' }],
  });

  await open(page, `modulemanager/${pageIdOf('GROUP')}/edit`);
  await page.getByLabel('Display name').fill('Clubs');
  await page.getByRole('button', { name: 'Advanced search - Configurations' }).click();
  await press(table(page, 'Advanced search').getByRole('row', { name: 'group_name' }), 'Edit');
  await dialogOf(page, 'Update Search field').getByLabel('Label').fill('Called');
  await confirm(dialogOf(page, 'Update Search field'), 'Update');
  await save(page);

  await open(page, 'listviews/create');
  await choose(page, 'Application', 'Social');
  await choose(page, 'Page', 'Clubs');
  await choose(page, 'Field', 'organizer');
  await page.getByLabel('Row', { exact: true }).fill('2');
  await page.getByLabel('Sequence', { exact: true }).fill('1');
  await page.getByLabel('Prefix').fill('Led by ');
  await choose(page, 'Label key', 'Home ground');
  await save(page);
  const { rows: cells } = await ridge.list<{ _id: number }>('listviews?search=organizer');
  await open(page, `listviews/${cells[0]!._id}/view`);
  await page.getByText('Home ground').waitFor();

  await visit(page, 'admin/attributedefinitions/1/create');
  await choose(page, 'Application', 'Social');
  await choose(page, 'Page', 'Clubs');
  await page.getByLabel('Display name').fill('Club motto');
  await page.getByLabel('Place in the order').fill('2');
  await page.getByRole('combobox', { name: 'Attribute type' }).click();
  await page.getByRole('option', { name: 'Text', exact: true }).click();
  await page.getByLabel('Default value').fill('All for one');
  await save(page);

  await Promise.all([member.page.reload(), other.page.reload()]);
  for (const name of ['Unfinished', 'What is on', 'Clubs'])
    await sidebarLink(member.page, name).waitFor({ state: 'attached' });
  await sidebarLink(other.page, 'My drafts').waitFor({ state: 'attached' });
  expect(await other.page.locator('app-menu-list').textContent()).not.toMatch(/Unfinished|What is on|Clubs/);

  for (const person of [member.page, other.page]) {
    await person.setViewportSize({ width: 390, height: 844 });
    await visit(person, 'groups/groups/list');
    await person.locator('app-datatable').getByText('All', { exact: true }).first().waitFor();
  }
  await member.page.getByText('Home ground: Led by Clara Bennett').first().waitFor();
  expect(await other.page.getByText('Led by').count()).toBe(0);
  await (await advancedSearch(other.page)).getByLabel('Group name').waitFor();
  await (await advancedSearch(member.page)).getByLabel('Called').fill('basket');
  await member.page.keyboard.press('Enter');
  await member.page.locator('app-datatable').getByText('All', { exact: true }).waitFor({ state: 'detached' });
  await member.page.locator('app-datatable').getByText('Basketball', { exact: true }).waitFor();

  await visit(member.page, 'groups/groups/1/create');
  await expect.poll(() => member.page.getByRole('textbox', { name: 'Club motto' }).inputValue()).toBe('All for one');
  const harbour = await app.server.signIn('harbour.admin');
  expect(JSON.stringify(await harbour.get('attributedefinitions?type=drop'))).not.toContain('Club motto');
  expect([...admin.errors, ...member.errors]).toEqual([]);
});

test('on a phone, a search field is added to a list, and the last way to the menu editor stays', async () => {
  const { page } = await app.openAs('harbour.admin', 'phone');
  const harbour = await app.server.signIn('harbour.admin');

  // Opening and saving stores nothing.
  for (const [route, path] of [
    [`menumanager/${menuId('SETTINGS')}`, `menus/${menuId('SETTINGS')}`],
    [`modulemanager/${pageIdOf('EVENTS')}`, `modulesettings/${pageIdOf('EVENTS')}`],
  ] as const) {
    const before = await harbour.get(path);
    await open(page, `${route}/edit`);
    await table(page, 'Translations').waitFor();
    await save(page);
    expect({ ...(await harbour.get(path)), updatedAt: '' }).toEqual({ ...before, updatedAt: '' });
  }

  await open(page, `menumanager/${menuId('SETTINGS')}/edit`);
  await press(page.getByRole('listitem').filter({ hasText: 'Page: Menu manager' }), 'Delete');
  await press(page.getByRole('dialog').or(page.getByRole('alertdialog')), 'Yes');
  await press(page, 'Submit');
  await page.getByText('No menu would lead to the menu manager').waitFor();

  await open(page, `modulemanager/${pageIdOf('LOOKUP_CODES')}/edit`);
  await press(table(page, 'Advanced search'), 'Add');
  const field = dialogOf(page, 'Add Search field');
  await choose(field, 'Field', 'description');
  await field.getByLabel('Label').fill('Explained as');
  await choose(field, 'Field type', 'Text');
  await confirm(field, 'Add');
  await save(page);
  await visit(page, 'admin/lookupcodes');
  await (await advancedSearch(page)).getByLabel('Explained as').waitFor();

  // A list over a lookup column brings the address of its options.
  await open(page, `modulemanager/${pageIdOf('TOURNAMENTS')}/edit`);
  await press(table(page, 'Advanced search'), 'Add');
  await choose(field, 'Field', 'address.country');
  await field.getByLabel('Label').fill('Played in');
  await choose(field, 'Field type', 'Multiple choice');
  await confirm(field, 'Add');
  await save(page);
  await visit(page, 'tournaments/tournaments/list');
  await choose(await advancedSearch(page), 'Played in', 'India');
});

test("an enterprise's own account menu and tabs add to the standard ones, which keep their sign-out", async () => {
  const own = menus.find(({ menu_name }) => menu_name === 'PROFILE_MENU')!;
  const tabs = menus.find(({ menu_name }) => menu_name === 'FOOTER')!;
  const polls = menus.flatMap(({ submenu }) => submenu).find(({ submenu_page }) => submenu_page.page_name === 'POLLS')!;
  const { icon, menu_page } = own;
  await ridge.post('menus', {
    menu_name: 'VOTES',
    menu_display_name: 'Votes',
    display_sequence: '1',
    menu_type: [...own.menu_type, ...tabs.menu_type],
    icon,
    menu_page,
    submenu: [{ ...polls, submenu_display_name: 'Have your say' }],
  });
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'groups/groups/list');
  const bar = page.locator('app-footer nav');
  await bar.getByRole('button', { name: 'Events' }).waitFor();
  await press(bar, 'Have your say');
  await page.waitForURL('**/polls/**');

  const account = page.getByRole('button', { name: /^Account of/ });
  for (const entry of ['Have your say', 'Change password']) {
    await account.click();
    await press(page.getByRole('dialog'), entry);
  }
  await page.waitForURL('**/changepassword?*');
  await account.click();
  expect(errors).toEqual([]);
  await press(page.getByRole('dialog'), 'Log out');
  await page.waitForURL('**/login');
});

test('two entries for one list each show their own name and facility types', async () => {
  const places = menus.find(({ menu_name }) => menu_name === 'PLACES')!;
  const all = places.submenu.find(({ submenu_page }) => submenu_page.page_name === 'FACILITIES')!;
  const { rows } = await ridge.list<Facility>('facilities?type=list');
  const { facility_type, facility_name } = rows[0]!;
  const ofType = rows.filter((row) => row.facility_type.facility_type_id === facility_type.facility_type_id);
  const some = { ...all, submenu_id: 900, submenu_display_name: 'Some rooms', facility_types: [facility_type] };
  await ridge.put(`menus/${places._id}`, { submenu: [...places.submenu, some] });

  const { page, errors } = await app.openAs('ridge.member', 'desktop', 'facilities/facilities/list');
  const shows = async (entry: string, count: number) => {
    await sidebarLink(page, entry).click();
    await page.getByRole('heading', { level: 1, name: entry }).waitFor();
    await expect.poll(() => page.getByRole('row').count()).toBe(Math.min(count, 10) + 1);
  };
  expect(ofType.length).toBeLessThan(10);
  await shows('Some rooms', ofType.length);
  await page.getByText(facility_name).first().waitFor();
  await shows('Facilities', rows.length);
  expect(errors).toEqual([]);
});

test('a field-level attribute comes with its value, and what was typed stays', async () => {
  const { rows } = await ridge.list<Group>('groups?type=list');
  const { privacy_type } = rows.find((row) => row.privacy_type.lookup_name === 'PRIVATE')!;
  const { rows: definitions } = await ridge.list<AttributeDefinition>('attributedefinitions?type=list');
  const { attribute_type, attribute_group } = definitions.find(
    (one) => one.attribute_type.lookup_name === 'TEXT_FIELD',
  )!;
  const common = {
    page_name: { page_name: 'GROUP' },
    attribute_type,
    attribute_group,
    sequence_order: 1,
    is_mandatory: false,
  };
  await ridge.post('attributedefinitions', { ...common, attribute_name: 'CHEER', attribute_display_name: 'Cheer' });
  await ridge.post('attributedefinitions', {
    ...common,
    attribute_name: 'KEYHOLDER',
    attribute_display_name: 'Keyholder',
    is_field_level_attribute: true,
    table: { name: 'groups' },
    ref_field: 'privacy_type',
    ref_field_value: privacy_type.lookup_id,
  });
  const { page } = await app.openAs('ridge.member', 'phone', 'groups/groups/1/create');
  const [cheer, keyholder] = ['Cheer', 'Keyholder'].map((name) => page.getByRole('textbox', { name }));
  const type = page.getByRole('combobox', { name: 'Type', exact: true });
  await cheer!.fill('Never late');
  expect(await keyholder!.count()).toBe(0);
  await type.selectOption({ label: 'Private' });
  await keyholder!.waitFor();
  await expect.poll(() => cheer!.inputValue()).toBe('Never late');
});
