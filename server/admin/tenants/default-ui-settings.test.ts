/*
 * Tests the default UI settings and the custom screens through the server's own addresses: an
 * admin changes them, and a visitor reads what was published. All tests share one server and one
 * settings record, and changes stay, so a test must compare with what it read itself or allow for
 * what earlier tests left behind.
 */
import { expect, test } from 'vitest';
import type { CustomScreenContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { mapSettingsOf } from '../../../domain/admin/tenants/map-settings.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const { visitor } = server;
const admin = await server.signIn('ridge.admin');

const SVG = '<svg xmlns="http://www.w3.org/2000/svg"></svg>';
const published = () => visitor.get<DefaultUiSettings>('/assets/enterprises/1/default_ui_settings/defaultUI.json');
/**
 * The record's id comes from the published file, so no test depends on a fixed id.
 */
const path = `defaultuisettings/${(await published())._id}`;

test('a change keeps its neighbours and every group, and reaches the places where readers look', async () => {
  const before = await published();
  // Four kinds of change at once: a value that is set, a null that clears a single value, a key
  // that the settings do not know, and a null for a whole group, which must leave the group as it
  // was.
  const changes = {
    theme_settings: { header_bg_color: '#402060', topmenu_bg_color: null },
    map_settings: { rotation_angle: 90, unknown: 1 },
    screens: null,
  };
  // The form carries the changes as Data and three pictures beside them, each of which ends up in
  // a different part of the settings.
  await admin.put(
    path,
    admin.form(
      ['Data', changes],
      ['backgroundHomeImage', 'a.svg', SVG],
      ['degreeImage', 'b.svg', SVG],
      ['tourFiles', 'c.svg', SVG],
    ),
  );
  // A second change with null for the group must not undo the colour that was just set.
  await admin.put(path, { theme_settings: null });
  const after = await published();
  // The header colour was sent inside `theme_settings` but is expected at the top level, where
  // readers look for it. The other values prove that a partial change leaves the rest of its group
  // alone.
  expect(after).toMatchObject({
    header_bg_color: '#402060',
    theme_settings: { button_primary_bg_color: before.theme_settings['button_primary_bg_color'] },
    map_settings: { ...before.map_settings, rotation_angle: 90, degree_image_name: expect.any(String) },
    screens: { loginScreen: { is_signup_enabled: true } },
    visuals: [{ original_name: 'c.svg', createdAt: expect.any(String) }],
  });
  // A cleared value leaves no key behind, not even one that holds null.
  expect(after.theme_settings).not.toHaveProperty('topmenu_bg_color');
  expect(after.map_settings).not.toHaveProperty('unknown');
  // The published paths must lead a visitor to the very pictures that were sent.
  for (const picture of [after.enterpriseBackgroundImage, mapSettingsOf(after).degreeImageUrl])
    expect(await visitor.get(`/${String(picture)}`)).toBe(SVG);
  // Folder and file name are stored apart here, and only joined do they give an address.
  const { imageFilePath, imageName } = after.homeScreen.shortcutFilter;
  expect((await visitor.ask('GET', `/${imageFilePath}/${imageName}`)).status).toBe(200);
});

// One fault per case, so that no refusal can hide another: more than a colour in a colour field, a
// path that leads to another host, a latitude above 90, text in place of a group, and a code with
// path parts.
test.for([
  { theme_settings: { header_bg_color: 'red; background: url(x)' } },
  { homeScreen: { shortcutFilter: { home_screen_path: '//elsewhere.example/a' } } },
  { map_settings: { latitude: 91 } },
  { screens: { loginScreen: 'on' } },
  { buildingCode: ['../3'] },
])('%j is refused', async (changes) => {
  expect((await admin.ask('PUT', path, changes)).status).toBe(400);
});

test('the home screen takes four entries, counted over both kinds', async () => {
  const ids = async (of: string) => (await admin.get<{ ID: number }[]>(`${of}?type=drop`)).map(({ ID }) => ID);
  const [screens, types] = [await ids('customscreenstaticcontent'), await ids('facilitytypes')];
  const choose = async (changes: object) => (await admin.ask('PUT', path, changes)).status;
  // Four screens fill the home screen.
  expect(await choose({ home_custom_screens: screens.slice(0, 4) })).toBe(200);
  // Refused although it sends a single entry: the four stored screens count too, which makes five.
  expect(await choose({ home_facility_types: types.slice(0, 1) })).toBe(400);
  // One type and three screens make four. Both lists are sent together, so the new screens count
  // and not the stored ones.
  expect(await choose({ home_facility_types: types.slice(0, 1), home_custom_screens: screens.slice(0, 3) })).toBe(200);
});

test('a custom screen’s blocks are cleaned and checked, and take their translations with them', async () => {
  const block = (block_id: number, more = {}) => ({
    block_id,
    block_name: `Step ${block_id}`,
    block_description: '<p>Go</p><script>alert(1)</script>',
    display_sequence: block_id,
    ...more,
  });
  const language = { language_id: 3, language_name: 'SPANISH', language_code: 'sp' };
  const translation = { language, block_id: 2, display_name: 'Paso', description: '<p onclick="go()">Ve</p>' };
  // The name has a space in front and two in the middle. The key loses the first and turns each of
  // the others into an underscore.
  const made = await admin.post<CustomScreenContent>('customscreenstaticcontent', {
    content_page_display_name: ' About  us',
    content_page_type: { lookup_id: 1, lookup_name: 'LEARN_MORE' },
    block_details: [block(1), block(2)],
    language_translations: [translation],
  });
  // Scripts and click handlers are gone from the descriptions, and the translation is enabled
  // although the request did not say so.
  expect(made).toMatchObject({
    content_page_name: 'ABOUT__US',
    block_details: [{ block_description: '<p>Go</p>' }, {}],
    language_translations: [{ description: '<p>Ve</p>', is_enabled: true }],
  });
  const change = (body: object) => admin.ask('PUT', `customscreenstaticcontent/${made._id}`, body);
  // Each body has one fault: a sequence sent as text, an empty description, a block id sent as
  // text, and an object where a name belongs.
  for (const faulty of [
    { block_details: [block(1), block(2, { display_sequence: '1' })] },
    { block_details: [block(1, { block_description: '' })] },
    { language_translations: [translation, { ...translation, block_id: '2' }] },
    { language_translations: [{ ...translation, display_name: { en: 'Step' } }] },
  ])
    expect((await change(faulty)).status).toBeGreaterThanOrEqual(400);
  // Renaming the page leaves its key as it was, and without block 2 the translation for it goes as
  // well.
  expect((await change({ content_page_display_name: 'Us', block_details: [block(1)] })).body).toMatchObject({
    content_page_name: 'ABOUT__US',
    language_translations: [],
  });
});

test('a custom screen that is sent back as it was read keeps its files and translations', async () => {
  const { rows } = await admin.list<CustomScreenContent>('customscreenstaticcontent?type=list&search=Getting started');
  const address = `customscreenstaticcontent/${rows[0]!._id}`;
  const stored = await admin.get<CustomScreenContent>(address);
  const { icon_image, image_name, language_translations } = stored;
  // Makes sure that there is a file to lose; without one, the comparison below would prove nothing
  // about files.
  expect(icon_image?.file_name).toBeTruthy();
  expect(await admin.put(address, stored)).toMatchObject({ icon_image, image_name, language_translations });
});
