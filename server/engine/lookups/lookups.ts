import type { Translations } from '../../../domain/admin/config/languages.ts';
import { lookupKeyOf } from '../../../domain/admin/config/lookup-code.ts';
import { commonWords } from './common-words.ts';

/** A code's English text, from which its key follows ("In progress" is IN_PROGRESS), or the long form. */
export type FirstCode =
  | string
  | {
      readonly text: string;
      /** When the code compares with something other than the text in capitals. */
      readonly key?: string;
      readonly about?: string;
      /** Where they don't come from the words. */
      readonly translations?: Translations;
      readonly aboutIn?: Translations;
    };

/** Translations of codes, by their English text. */
export type Words = Readonly<Record<string, readonly [hindi: string, spanish: string, telugu?: string]>>;

/** The statuses of whatever can be switched off and on again. */
export const ON_OR_OFF: readonly FirstCode[] = ['Active', 'Inactive'];

export interface DeclaredCode {
  readonly key: string;
  readonly text: string;
  readonly about: string;
  readonly translations: Translations;
  readonly aboutIn?: Translations;
}

export interface DeclaredLookup {
  readonly provides: 'lookup';
  readonly name: string;
  readonly application: string;
  readonly codes: readonly DeclaredCode[];
}

function declaredCode(code: FirstCode, words: Words): DeclaredCode {
  const declared: Exclude<FirstCode, string> = typeof code === 'string' ? { text: code } : code;
  const { text, key = lookupKeyOf(text), about = '', aboutIn } = declared;
  const [hd, sp, te] = words[text] ?? commonWords[text] ?? [];
  return { key, text, about, translations: declared.translations ?? { hd, sp, te }, aboutIn };
}

/** The lookup types of an area, each with its codes in the order in which they are offered. */
export const lookups = (
  application: string,
  words: Words,
  types: Readonly<Record<string, readonly FirstCode[]>>,
): DeclaredLookup[] =>
  Object.entries(types).map(([name, codes]) => ({
    provides: 'lookup',
    name,
    application,
    codes: codes.map((code) => declaredCode(code, words)),
  }));
