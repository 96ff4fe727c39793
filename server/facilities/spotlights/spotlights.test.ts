import { expect, it } from 'vitest';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { FacilitySpotlightConfiguration } from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import type { SpotlightScreens } from '../../../domain/facilities/spotlights/spotlight-screens.ts';
import { imagesOf, type FacilitySpotlight } from '../../../domain/facilities/spotlights/spotlight.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const CONFIGURATIONS = 'facilityspotlightconfigurations';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const coded = async (code: string) =>
  (await admin.list<Facility>(`facilities?type=list&facility_code=${code}`)).rows[0]!;
const [gym, hall] = [await coded('G03'), await coded('G01')];
const [sample] = (await admin.list<FacilitySpotlightConfiguration>(`${CONFIGURATIONS}?type=list&sort=_id$-1`)).rows;
const { screen_type } = sample!.spotlight_screen.block_content![0]!.link_to_screen!;
const { language } = sample!.language_translations!.find((one) => one.language.language_code === 'sp')!;

const addScreen = (title: string, more: object = {}, { _id } = gym) =>
  admin.post<FacilitySpotlight>('facilityspotlights', {
    facility: { facility_id: _id },
    screen_display_name: title,
    title,
    ...more,
  });
const published = async (code: string) =>
  (await admin.ask('GET', `/assets/enterprises/1/facility_spotlight_screens/${code}.json`)).body as SpotlightScreens;
const answer = (answer_id: number, { _id, title }: FacilitySpotlight) => ({
  answer_id,
  answer: title,
  screen_id: String(_id),
});
const block = (block_id: number, html_content: string, to?: FacilitySpotlight) => ({
  block_id,
  block_name: html_content,
  html_content,
  display_sequence: 10 - block_id,
  link_to_screen: to && { screen_type, object_id: String(to._id) },
});

it('copies a chosen image only from its own facility, and replaces only its own file', async () => {
  const [first, second] = imagesOf(gym);
  const statusOf = async (folder?: string, name?: string) => (await admin.ask('GET', `/${folder}/${name}`)).status;
  const screen = await addScreen('Floor', { image_path: first!.image_path, image_name: first!.image_name });
  expect(await statusOf(screen.image_path, screen.image_name)).toBe(200);

  const change = ({ image_path, image_name }: Partial<FacilitySpotlight>) =>
    admin.ask('PUT', `facilityspotlights/${screen._id}`, {
      image_path,
      image_name,
      previous_image_path: first!.image_path,
      previous_image_name: first!.image_name,
      facility: { facility_id: hall._id },
    });
  expect((await change(imagesOf(hall)[0]!)).status).toBe(400);
  expect((await change(screen)).body).toMatchObject({ image_name: screen.image_name, facility: screen.facility });
  expect((await change(second!)).body).not.toMatchObject({ image_name: screen.image_name });
  expect(await statusOf(screen.image_path, screen.image_name)).toBe(404);
  expect(await statusOf(first!.image_path, first!.image_name)).toBe(200);
});

it('refuses what would make a broken screen', async () => {
  const [screen, elsewhere] = [await addScreen('Lines'), await addScreen('Stage', {}, hall)];
  const add = async (question: string, answers: object[], blocks: object[] = []) =>
    (
      await admin.ask('POST', CONFIGURATIONS, {
        'spotlight_screen.screen_id': screen._id,
        'spotlight_screen.question': question,
        'spotlight_screen.answers': answers,
        'spotlight_screen.block_content': blocks,
      })
    ).status;
  const blank = { answer_id: 1, answer: '', screen_id: '' };
  expect(await add('', [blank, answer(2, screen)])).toBe(400);
  expect(await add('Which?', [answer(2, screen), blank])).toBe(400);
  expect(await add('Which?', [answer(1, elsewhere)])).toBe(400);
  expect(await add('', [], [block(1, 'On', elsewhere)])).toBe(400);
  expect(await add('', [], [block(1, 'On')])).toBe(400);
  expect(await add('', [], [block(1, 'On', screen), { ...block(2, 'Back', screen), display_sequence: '9' }])).toBe(409);
  expect(await add('', [blank])).toBeLessThan(300);
  expect(await add('', [])).toBe(409);
});

it('publishes enabled screens with their configurations in each language', async () => {
  const texts = { language, display_name: 'Inicio', title: 'Hola', description: '1 < 2' };
  const start = await addScreen('Start', { description: '<p>Hello</p>', language_translations: [texts] });
  const [yes, no] = [await addScreen('Yes'), await addScreen('No')];
  const { _id } = await admin.post<FacilitySpotlightConfiguration>(CONFIGURATIONS, {
    'spotlight_screen.screen_id': start._id,
    'spotlight_screen.question': 'Ready?',
    'spotlight_screen.answers': [answer(1, yes), answer(2, no)],
    'spotlight_screen.block_content': [block(1, 'Another Spotlight'), block(2, 'Skip', no)],
    language_translations: [
      { language, display_name: '¿Listos?' },
      { language, display_name: 'Sí', answer_id: 1 },
      { language, display_name: 'Jamás', answer_id: 2, is_enabled: false },
      { language, display_name: 'Otro', block_id: 1 },
      { language, display_name: 'Saltar', block_id: 2 },
    ],
  });
  expect((await published('sp'))[start._id]).toMatchObject({
    facility: { facility_name: 'Gymnasium' },
    title: 'Hola',
    description: '<p>1 &lt; 2</p>',
    question: '¿Listos?',
    answers: [{ answer: 'Sí' }, { answer: 'No' }],
    block_content: [
      { html_content: 'Saltar', link_to_screen: { navigation_screen: String(no._id), params: [] } },
      { html_content: 'Another Spotlight', block_name: 'Otro' },
    ],
  });

  await admin.ask('PATCH', `facilityspotlights/${no._id}`, { is_enabled: false });
  const screens = await published('en');
  expect(screens).not.toHaveProperty(String(no._id));
  expect(screens[start._id]).toMatchObject({ answers: [{ answer: 'Yes' }], block_content: [{ block_id: 1 }] });

  const changed = await admin.ask('PUT', `${CONFIGURATIONS}/${_id}`, {
    'spotlight_screen.screen_id': yes._id,
    'spotlight_screen.block_content': [],
  });
  expect(changed.body).toMatchObject({
    spotlight_screen: { screen_id: start._id, question: 'Ready?', block_content: [] },
    language_translations: [{ answer: '' }, { answer: 'Sí', answer_value: 'Yes' }, { answer_id: 2 }],
  });
  const { rows } = await admin.list(`${CONFIGURATIONS}?type=list&spotlight_screen.screen_id=${start._id}`);
  expect(rows).toMatchObject([{ spotlight_screen: { screen_id: { screen_display_name: 'Start' } } }]);

  await admin.ask('PATCH', `${CONFIGURATIONS}/${_id}`, { is_enabled: false });
  expect((await published('en'))[start._id]).toMatchObject({ title: 'Start', question: '', answers: [] });
});
