import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { completedBlocks, nextNumber } from '../../../domain/facilities/sites/facility-content.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import {
  ANOTHER_SPOTLIGHT,
  completedBlock,
  spotlightConfiguration,
  translationsFor,
  type ConfigurationTranslation,
} from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import {
  imagesOf,
  spotlight,
  type FacilitySpotlight,
  type SpotlightTranslation,
} from '../../../domain/facilities/spotlights/spotlight.ts';
import type { SeedWork } from '../../engine/seeds/seed.ts';
import { copyImage } from './spotlights.ts';

export type Words = readonly [en: string, hd: string, sp: string, te: string];
type Screen = readonly [name: Words, title: Words, text: Words];

/** A welcome with a question, the screen of the right answer, and that of the wrong one. */
export interface Walk {
  readonly screens: readonly [Screen, Screen, Screen];
  readonly question: Words;
  readonly answers: readonly [right: string, wrong: string];
  /** The wrong answer is listed first. */
  readonly swapsAnswers?: boolean;
}

export const WELCOME: Words = ['Welcome', 'स्वागत', 'Bienvenida', 'స్వాగతం'];
export const RIGHT: Words = ['Right answer', 'सही उत्तर', 'Respuesta correcta', 'సరైన సమాధానం'];
export const WRONG: Screen = [
  ['Wrong answer', 'गलत उत्तर', 'Respuesta incorrecta', 'తప్పు సమాధానం'],
  ['Not quite', 'पूरी तरह नहीं', 'Casi', 'కొద్దిలో తప్పింది'],
  [
    'Look around you, then try again.',
    'आस-पास देखें, फिर दोबारा कोशिश करें।',
    'Mira a tu alrededor y prueba otra vez.',
    'మీ చుట్టూ చూసి, మళ్లీ ప్రయత్నించండి.',
  ],
];

/** One entry for each language but English; `texts` gets the place of its words. */
const translated = <T>(texts: (place: 1 | 2 | 3) => object) =>
  LANGUAGES.slice(1).map(({ language_display_name: _, ...language }, i) => ({
    language,
    is_enabled: true,
    ...texts((i + 1) as 1 | 2 | 3),
  })) as T[];

const withIds = <T>(lines: readonly T[]): T[] => lines.map((line, i) => ({ ...line, _id: i + 1 }));

export async function addWalk(place: Facility, walk: Walk, seeding: SeedWork): Promise<void> {
  const { work, add, lookup } = seeding;
  const common = {
    enterprise: place.enterprise,
    facility: { facility_id: place._id, facility_name: place.facility_name },
    is_enabled: true,
  };
  const images = imagesOf(place);
  const screens: FacilitySpotlight[] = [];
  for (const [i, [name, title, text]] of walk.screens.entries()) {
    const picture = images.at(i === 1 ? -1 : 0);
    const translations = translated<SpotlightTranslation>((n) => ({
      screen_display_name: name[0],
      display_name: name[n],
      title: title[n],
      description: text[n],
    }));
    screens.push(
      await add(spotlight, {
        ...common,
        screen_display_name: name[0],
        title: title[0],
        description: `<p>${text[0]}</p>`,
        ...(picture && (await copyImage(work, place.enterprise.enterprise_id, picture.imageUrl))),
        language_translations: withIds(translations),
      }),
    );
  }

  const first = screens[0]!;
  const screen_type = lookup('SCREEN_TYPES', 'FACILITY_SPOTLIGHT');
  const toFirst = { screen_type, object_id: String(first._id), object_name: first.screen_display_name };
  const button = (block_id: number, label: string, side: string) =>
    completedBlock({
      block_id,
      block_name: label,
      html_content: label,
      display_sequence: block_id,
      position: lookup('MENU_DRAWER_POSITIONS', side),
      link_to_screen: label === ANOTHER_SPOTLIGHT ? {} : toFirst,
    });
  const answers = walk.answers.map((answer, i) => ({
    answer_id: i + 1,
    answer,
    screen_id: String(screens[i + 1]!._id),
  }));
  const asking = {
    question: walk.question[0],
    answers: walk.swapsAnswers ? answers.toReversed() : answers,
    block_content: [],
  };
  const closing = {
    question: '',
    answers: [],
    block_content: [button(1, 'Back', 'LEFT'), button(2, ANOTHER_SPOTLIGHT, 'RIGHT')],
  };
  const texts = (words: Words, about = {}) =>
    translated<ConfigurationTranslation>((n) => ({ display_name: words[n], ...about }));
  for (const screen of screens) {
    const content = screen === first ? asking : closing;
    const translations =
      screen === first
        ? texts(walk.question)
        : [
            ...texts(['Back', 'वापस', 'Atrás', 'వెనుకకు'], { block_id: 1 }),
            ...texts([ANOTHER_SPOTLIGHT, 'दूसरा स्पॉटलाइट', 'Otra guía interactiva', 'మరో స్పాట్‌లైట్'], { block_id: 2 }),
          ];
    await add(spotlightConfiguration, {
      ...common,
      spotlight_screen: { screen_id: screen._id, ...content },
      language_translations: withIds(translationsFor(content, translations)),
    });
  }

  const blocks = place.custom_content_blocks ?? [];
  const number = nextNumber(blocks.map(({ block_id }) => block_id));
  const entry = { block_content_title: 'Quiz', html_content: `<p>${walk.question[0]}</p>`, link_to_screen: toFirst };
  await work.records.update(facility, place._id, {
    custom_content_blocks: completedBlocks([
      ...blocks,
      {
        block_id: number,
        block_name: 'Did you know?',
        display_sequence: number,
        block_content: [{ block_content_id: 1, position: lookup('MENU_DRAWER_POSITIONS', 'LEFT'), ...entry }],
      },
    ]),
  });
}
