import { flag, lines, lookup, number, object, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { translationSpecs, type FacilitySpotlight } from './spotlight.ts';

export interface SpotlightAnswer {
  answer_id: number;
  answer: string;
  /** The screen to which it leads. */
  screen_id: string;
}

export interface LinkToScreen {
  screen_type?: LookupRef;
  /** A spotlight's id, or a page's. */
  object_id?: string;
  object_name?: string;
  navigation_id?: string;
  params?: never[];
}

/** A button of a screen. */
export interface SpotlightBlock {
  block_id: number;
  block_name: string;
  /** The button's label, as plain text. */
  html_content: string;
  display_sequence: number;
  position?: LookupRef;
  link_to_screen?: LinkToScreen;
  position_type_name?: string;
  screen_type_name?: string;
  /** Copies of the link's, made by the server. */
  object_id?: string;
  object_name?: string;
}

/** Translates one answer, one block, or else the question. */
export interface ConfigurationTranslation extends Pick<LanguageTranslationEntry, '_id' | 'language' | 'is_enabled'> {
  display_name: string;
  description?: string;
  answer_id?: number | null;
  block_id?: number | null;
  /** The server fills these in: the answer's own text and its translation, the block's own name and its translation. */
  answer_value?: string;
  answer?: string;
  block_name?: string;
  block_name_value?: string;
}

export interface ScreenContent {
  question?: string;
  answers?: SpotlightAnswer[];
  block_content?: SpotlightBlock[];
}

/** What makes a spotlight screen interactive. */
export interface FacilitySpotlightConfiguration extends TenantRecord {
  /** The screen's; neither of the two changes. */
  facility: FacilitySpotlight['facility'];
  /** In lists, `screen_id` is a `ListedScreen`. */
  spotlight_screen: ScreenContent & { screen_id: number };
  is_enabled: boolean;
  language_translations?: ConfigurationTranslation[];
}
export type ListedScreen = Pick<FacilitySpotlight, '_id' | 'screen_display_name' | 'title'>;

/** The label of a button that leaves the walk. It is recognised by this text, so only its `block_name` is translated. */
export const ANOTHER_SPOTLIGHT = 'Another Spotlight';
/** Screens leave out a button that leads nowhere; only the one that ends the walk needs no target. */
const needsTarget = ({ html_content }: Partial<SpotlightBlock>) => html_content !== ANOTHER_SPOTLIGHT;

export const NO_QUESTION = 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_QUESTION';
export const INCOMPLETE_ANSWER = 'COMMON_VALIDATION_MESSAGES.VALID_FILL_ANSWER_FIELD';

export const isComplete = ({ answer, screen_id }: SpotlightAnswer): boolean => !!answer?.trim() && !!screen_id;
export const isUntouched = ({ answer, screen_id }: SpotlightAnswer): boolean => !answer && !screen_id;

/** A question needs answers, all of them complete; an answer needs a question. */
export function questionFault({ question, answers }: ScreenContent): string | undefined {
  if (!question) return (answers ?? []).every(isUntouched) ? undefined : NO_QUESTION;
  return answers?.length && answers.every(isComplete) ? undefined : INCOMPLETE_ANSWER;
}

export const nextAnswer = (answers: readonly SpotlightAnswer[]): SpotlightAnswer => ({
  answer_id: (answers.at(-1)?.answer_id ?? 0) + 1,
  answer: '',
  screen_id: '',
});

export const leadsToScreen = (link: LinkToScreen | undefined): boolean =>
  link?.screen_type?.lookup_name === 'FACILITY_SPOTLIGHT';

export function completedBlock(block: SpotlightBlock): SpotlightBlock {
  const { screen_type, object_id, object_name } = block.link_to_screen ?? {};
  const target = { object_id, object_name };
  return { ...block, ...target, link_to_screen: { screen_type, ...target, navigation_id: object_id, params: [] } };
}

/** Names what each translation is about, and drops those whose answer or block is gone: numbers are given out again. */
export const translationsFor = (
  { answers, block_content }: ScreenContent,
  translations: readonly ConfigurationTranslation[],
): ConfigurationTranslation[] =>
  translations.flatMap((one) => {
    const answer = answers?.find(({ answer_id }) => answer_id === one.answer_id);
    const block = block_content?.find(({ block_id }) => block_id === one.block_id);
    if ((one.answer_id && !answer) || (one.block_id && !block)) return [];
    return {
      ...one,
      answer_value: answer?.answer,
      answer: answer ? one.display_name : '',
      block_name: block?.block_name,
      block_name_value: block ? one.display_name : '',
    };
  });

export const spotlightConfiguration = core<FacilitySpotlightConfiguration>({
  path: 'facilityspotlightconfigurations',
  page: 'FACILITY_SPOTLIGHT_CONFIGURATIONS',
  display: 'facility.facility_name',
  search: ['facility.facility_name', 'spotlight_screen.question'],
  fields: {
    facility: reference('facilities', { owned: true, id: 'facility_id', copy: ['facility_name'] }),
    is_enabled: flag(true),
    spotlight_screen: object({ required: true }),
    'spotlight_screen.screen_id': reference('facilityspotlights', { flat: true, required: true }),
    'spotlight_screen.question': text({ max: 200 }),
    'spotlight_screen.answers': lines<SpotlightAnswer>({
      max: 20,
      withoutIds: true,
      unique: ['answer_id'],
      fields: {
        answer_id: number({ required: true, min: 1 }),
        answer: text({ max: 120 }),
        screen_id: text({ max: 20 }),
      },
    }),
    'spotlight_screen.block_content': lines<SpotlightBlock>({
      max: 20,
      withoutIds: true,
      unique: ['display_sequence'],
      fields: {
        block_id: number({ required: true, min: 1 }),
        block_name: text({ required: true, max: 80 }),
        html_content: text({ required: true, max: 120 }),
        display_sequence: number({ required: true, min: 1, max: 999 }),
        position: lookup('MENU_DRAWER_POSITIONS'),
        position_type_name: text({ max: 120 }),
        screen_type_name: text({ max: 120 }),
        'link_to_screen.screen_type': lookup('SCREEN_TYPES', { required: needsTarget }),
        'link_to_screen.object_id': text({ max: 20, required: needsTarget }),
        'link_to_screen.object_name': text({ max: 200 }),
      },
    }),
    language_translations: lines<ConfigurationTranslation>({
      removed: 'deleted_translation_ids',
      unique: ['language.language_id', 'answer_id', 'block_id'],
      fields: { ...translationSpecs, answer_id: number(), block_id: number() },
      // A translation is of one text.
      rules: [
        ({ answer_id, block_id }) => (answer_id && block_id ? { text: NOT_VALID, field: 'block_id' } : undefined),
      ],
    }),
  },
  rules: [
    ({ spotlight_screen = {} }) => {
      const text = questionFault(spotlight_screen);
      return text && { text, field: `spotlight_screen.${text === NO_QUESTION ? 'question' : 'answers'}` };
    },
    ({ spotlight_screen }) => {
      const ids = (spotlight_screen?.block_content ?? []).map(({ block_id }) => block_id);
      return new Set(ids).size < ids.length ? { text: NOT_VALID, field: 'spotlight_screen.block_content' } : undefined;
    },
  ],
  unique: [['spotlight_screen.screen_id']],
});
