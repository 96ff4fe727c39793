import { flag, lines, lookup, number, richText, text } from '../../records/fields.ts';
import type { LanguageTranslationEntry, LookupRef } from '../../records/references.ts';

export interface FacilityBlockContent {
  _id?: number;
  block_content_id: number;
  block_content_title?: string;
  html_content: string;
  position?: LookupRef;
  link_to_screen?: {
    screen_type?: LookupRef;
    object_id?: string;
    object_name?: string;
    navigation_id?: string;
    params?: never[];
  };
  /** Copies of the link's, made by the server. */
  object_id?: string;
  object_name?: string;
  navigation_id?: string;
}

/** A heading on the facility's details page, with entries that lead to other screens. */
export interface FacilityContentBlock {
  _id?: number;
  block_id: number;
  block_name: string;
  display_sequence: number;
  block_content?: FacilityBlockContent[];
}

/** Translates the facility itself, one of its blocks (`block_id`), or an entry of that block (`block_content_id`). */
export interface FacilityTranslation extends Pick<LanguageTranslationEntry, '_id' | 'language' | 'is_enabled'> {
  block_id?: number | null;
  block_name?: string;
  block_content_id?: number | null;
  block_content_title?: string;
  display_name: string;
  description?: string;
  descriptions?: { block_description: string }[];
}

export const contentBlockSpec = lines<FacilityContentBlock>({
  max: 50,
  numbered: ['block_id', 'display_sequence'],
  fields: {
    block_id: number({ min: 1 }),
    block_name: text({ required: true, max: 80 }),
    display_sequence: number({ required: true, min: 1, max: 999 }),
    block_content: lines<FacilityBlockContent>({
      max: 50,
      fields: {
        block_content_id: number({ min: 1 }),
        // A condition, so that entries which were stored without one stay as they are.
        block_content_title: text({ max: 80, required: () => true }),
        html_content: richText({ required: true }),
        position: lookup('MENU_DRAWER_POSITIONS'),
        'link_to_screen.screen_type': lookup('SCREEN_TYPES'),
        'link_to_screen.object_id': text({ max: 80 }),
        'link_to_screen.object_name': text({ max: 200 }),
        'link_to_screen.navigation_id': text({ max: 80 }),
      },
    }),
  },
});

export const facilityTranslationSpec = lines<FacilityTranslation>({
  removed: 'deleted_translation_ids',
  unique: ['language.language_code', 'block_id', 'block_content_id'],
  fields: {
    'language.language_id': number({ required: true }),
    'language.language_name': text({ required: true, max: 40 }),
    'language.language_code': text({ required: true, max: 10 }),
    block_id: number(),
    block_content_id: number(),
    display_name: text({ required: true, max: 80 }),
    description: text({ max: 2000 }),
    descriptions: lines<{ block_description: string }>({
      max: 20,
      fields: { block_description: text({ required: true, max: 2000 }) },
    }),
    is_enabled: flag(true),
  },
});

/** Whether another block of the facility has the same name, or the same place. */
export const isTakenBlock = (
  blocks: readonly FacilityContentBlock[],
  block: { readonly [name in 'block_id' | 'block_name' | 'display_sequence']?: unknown },
  name: 'block_name' | 'display_sequence',
): boolean => blocks.some((other) => other.block_id !== block.block_id && other[name] === block[name]);

/** One more than the highest of these; 1 for the first. */
export const nextNumber = (taken: readonly (number | null | undefined)[]): number =>
  Math.max(0, ...taken.map((one) => one ?? 0)) + 1;

/** Entries without a number, or with that of an earlier one, get the next. */
function numbered<Key extends string, T extends Record<Key, number>>(entries: readonly T[], key: Key): T[] {
  let next = nextNumber(entries.map((entry) => entry[key]));
  const isOwn = (entry: T, i: number) => entry[key] && entries.findIndex((one) => one[key] === entry[key]) === i;
  return entries.map((entry, i) => (isOwn(entry, i) ? entry : { ...entry, [key]: next++ }));
}

function withLinkCopies(entry: FacilityBlockContent): FacilityBlockContent {
  const { screen_type, object_id, object_name, navigation_id } = entry.link_to_screen ?? {};
  const target = { object_id, object_name, navigation_id: navigation_id || object_id };
  return { ...entry, ...target, link_to_screen: { screen_type, ...target, params: [] } };
}

export const completedBlocks = (blocks: readonly FacilityContentBlock[]): FacilityContentBlock[] =>
  numbered(blocks, 'block_id').map((block) => ({
    ...block,
    block_content: numbered(block.block_content ?? [], 'block_content_id').map(withLinkCopies),
  }));

/** Names what each translation is about, and drops those whose block or entry is gone. */
export const completedTranslations = (
  translations: readonly FacilityTranslation[],
  blocks: readonly FacilityContentBlock[],
): FacilityTranslation[] =>
  translations.flatMap((one) => {
    const block = blocks.find(({ block_id }) => block_id === one.block_id);
    const entry = block?.block_content?.find(({ block_content_id }) => block_content_id === one.block_content_id);
    if ((one.block_id && !block) || (one.block_content_id && !entry)) return [];
    return [{ ...one, block_name: block?.block_name, block_content_title: entry?.block_content_title }];
  });

/** The translation in use for the facility, or for a block, or for a block's entry. */
export const translationFor = (
  translations: readonly FacilityTranslation[] | undefined,
  language: string,
  blockId = 0,
  entryId = 0,
): FacilityTranslation | undefined =>
  translations?.find(
    (one) =>
      one.is_enabled &&
      one.language.language_code === language &&
      (one.block_id || 0) === blockId &&
      (one.block_content_id || 0) === entryId,
  );
