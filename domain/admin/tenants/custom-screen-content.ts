/*
 * Defines the pages that an enterprise writes for itself and turns a stored page into what readers
 * get. The record definition checks the blocks and translations, first line by line and then
 * across the whole lists. For reading, contentIn lays one language's enabled translations over the
 * original text, and staticContentOf calls it once for every known language to collect the names.
 * nameIn then picks one of those names, falling back to the default language and finally to an
 * empty string. Blocks and translations are tied together only by block_id, so translationsInUse
 * has to drop the entries of removed blocks before an id is given out again.
 */
import { DEFAULT_LANGUAGE, LANGUAGES } from '../config/languages.ts';
import { flag, image, lines, lookup, number, object, richText, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID, TAKEN } from '../../records/rules.ts';
import { type ChosenIcon, iconSpecs } from './chosen-icon.ts';

export interface ContentBlock {
  /**
   * Has to differ within the page, as translations find their block by it. The record's rule
   * compares the number of distinct ids with the number of blocks: ids 1, 2, 2 give two for three
   * blocks and are refused, and so are two blocks without an id.
   */
  block_id: number;
  block_name: string;
  /** Markup, as people write it in the editor. */
  block_description: string;
  /**
   * May be held as text, so contentIn converts it before sorting; compared as text, "10" would
   * come before "9".
   */
  display_sequence: number | string;
}

/** The translation of a page, or of one of its blocks when it names one. */
export interface ContentTranslation extends LanguageTranslationEntry {
  /** The page's name when the entry was added. */
  content_page_display_name?: string;
  /**
   * Missing or '' means that the entry is for the page itself. Number('') is 0, so
   * isSameTranslation sees both forms as equal, and since block ids start at 1, contentIn matches
   * neither to a block.
   */
  block_id?: number | '';
  block_name?: string;
  /**
   * Replaces the page's name, or the block's name when block_id is set. The block_name beside it
   * isn't what contentIn shows.
   */
  display_name?: string;
  description?: string;
}

/** A page of an enterprise's own, made of texts and pictures that its administrators keep. */
export interface CustomScreenContent extends TenantRecord {
  content_page_name: string;
  content_page_display_name: string;
  content_page_type: LookupRef;
  content_page_description: string;
  is_enabled: boolean;
  block_details: ContentBlock[];
  icon?: ChosenIcon;
  image_path: string;
  image_name: string;
  /**
   * staticContentOf joins the two with a slash, and leaves SVGImage out altogether when there is
   * no file_name.
   */
  icon_image?: { file_path: string; file_name: string };
  language_translations: ContentTranslation[];
}

export const customScreenContent = core<CustomScreenContent>({
  path: 'customscreenstaticcontent',
  display: 'content_page_display_name',
  search: ['content_page_display_name', 'content_page_name'],
  page: 'CUSTOM_SCREEN_STATIC_CONTENT',
  fields: {
    content_page_name: text({ fixed: 'kept', max: 120 }),
    content_page_display_name: text({ required: true, max: 120 }),
    content_page_type: lookup('CONTENT_PAGE_TYPES', { required: true }),
    content_page_description: richText(),
    is_enabled: flag(true),
    block_details: lines<ContentBlock>({
      fields: {
        block_id: number({ required: true, min: 1 }),
        block_name: text({ required: true, max: 120 }),
        block_description: richText(),
        display_sequence: number({ required: true, min: 0, max: 9999 }),
      },
      max: 100,
      unique: ['display_sequence'],
      numbered: ['block_id', 'display_sequence'],
      rules: [
        ({ block_description }) =>
          block_description
            ? undefined
            : {
                text: 'FACILITY_SPOTLIGHT_CONFIGURATIONS.VALID_PLEASE_ENTER_DESCRIPTION',
                field: 'block_description',
              },
      ],
    }),
    ...iconSpecs('icon'),
    image_path: image('customScreenImage', 'image_name', { public: true }),
    icon_image: object(),
    'icon_image.file_path': image('customScreenIcon', 'icon_image.file_name', { public: true }),
    language_translations: lines<ContentTranslation>({
      fields: {
        'language.language_id': number({ required: true }),
        'language.language_name': text({ required: true, max: 40 }),
        'language.language_code': text({ required: true, max: 10 }),
        content_page_display_name: text({ max: 120 }),
        block_id: number({ min: 1 }),
        block_name: text({ max: 120 }),
        display_name: text({ required: true, max: 120 }),
        description: richText(),
        is_enabled: flag(true),
      },
      removed: 'deleted_translation_ids',
      rules: [
        ({ language }) =>
          LANGUAGES.some(({ language_code }) => language_code === language?.language_code)
            ? undefined
            : { text: NOT_VALID, field: 'language' },
      ],
    }),
  },
  rules: [
    ({ block_details: blocks = [] }) =>
      new Set(blocks.map(({ block_id }) => block_id)).size < blocks.length
        ? { text: NOT_VALID, field: 'block_details' }
        : undefined,
    ({ language_translations: entries = [] }) =>
      entries.some((entry, place) => entries.slice(0, place).some((other) => isSameTranslation(other, entry)))
        ? { text: TAKEN, field: 'language_translations' }
        : undefined,
  ],
  indexed: ['content_page_display_name'],
});

/**
 * Turns each space into an underscore and the rest into capitals: "Visitor Info" becomes
 * "VISITOR_INFO". Names that differ only in case give the same key.
 */
export const contentPageKey = (displayName: string): string => displayName.replaceAll(' ', '_').toUpperCase();

/**
 * One more than the highest id in use, so gaps stay open: ids 1 and 3 give 4. The leading 0 makes
 * an empty list start at 1, and a block without an id counts as 0. Once the highest block is
 * removed, its id is given out again.
 */
export const nextBlockId = (blocks: readonly Partial<ContentBlock>[]): number =>
  Math.max(0, ...blocks.map(({ block_id }) => block_id ?? 0)) + 1;

/** A language has one entry for each block, and one for each name that the page has had. */
export const isSameTranslation = (a: ContentTranslation, b: ContentTranslation): boolean =>
  Number(a.language?.language_id) === Number(b.language?.language_id) &&
  Number(a.block_id ?? '') === Number(b.block_id ?? '') &&
  (!!a.block_id || a.content_page_display_name === b.content_page_display_name);

/** A removed block's translations go with it, since a later block may get its id. */
export const translationsInUse = (
  entries: readonly ContentTranslation[],
  blocks: readonly Partial<ContentBlock>[],
): ContentTranslation[] =>
  entries.filter(({ block_id }) => !block_id || blocks.some((block) => block.block_id === Number(block_id)));

export type TextByLanguage = Readonly<Record<string, string>>;

/** What the home page shows of a page, in all languages at once. */
export interface StaticContent {
  readonly _id: number;
  /**
   * Has a key for every code in LANGUAGES; a language without a translation holds the page's
   * original name.
   */
  readonly display_Name: TextByLanguage;
  readonly icon: string;
  /** Shown instead of the icon. */
  readonly SVGImage?: string;
}

/** A page in one language; what is not translated stays as it was written. */
export function contentIn(
  page: CustomScreenContent,
  languageCode: string,
): Omit<CustomScreenContent, 'language_translations'> {
  // Takes the translations out of the result; the rest is a shallow copy, so the page itself stays
  // as it was.
  const { language_translations, ...content } = page;
  // Disabled entries are dropped before one is picked, so an earlier enabled entry can take the
  // place of a later disabled one.
  const inUse =
    language_translations?.filter((entry) => entry.is_enabled && entry.language.language_code === languageCode) ?? [];
  // A language can have several page entries, one for each name the page has had. The last in the
  // list wins, whichever name it was added under.
  const own = inUse.findLast(({ block_id }) => !block_id);
  return {
    ...content,
    content_page_display_name: own?.display_name || content.content_page_display_name,
    content_page_description: own?.description || content.content_page_description,
    block_details: [...(content.block_details ?? [])]
      .sort((a, b) => Number(a.display_sequence) - Number(b.display_sequence))
      .map((block) => {
        // Name and description fall back separately: a block with only its name translated keeps
        // its original description.
        const translated = inUse.find(({ block_id }) => Number(block_id) === block.block_id);
        return {
          ...block,
          block_name: translated?.display_name || block.block_name,
          block_description: translated?.description || block.block_description,
        };
      }),
  };
}

export const staticContentOf = (page: CustomScreenContent): StaticContent => ({
  _id: page._id,
  display_Name: Object.fromEntries(
    LANGUAGES.map(({ language_code }) => [language_code, contentIn(page, language_code).content_page_display_name]),
  ),
  icon: page.icon?.icon_name || 'file-lines',
  ...(page.icon_image?.file_name && { SVGImage: `${page.icon_image.file_path}/${page.icon_image.file_name}` }),
});

/** A name that is kept per language, or one for all of them. */
export const nameIn = (name: TextByLanguage | string, languageCode: string): string =>
  typeof name === 'string' ? name : (name[languageCode] ?? name[DEFAULT_LANGUAGE] ?? '');
