import type { KindPart } from '../../framework/forms/form-declaration.ts';

/** The record's texts in other languages, below its form. */
export const translationsPart = <T>(kind: string): KindPart<T> => ({
  part: () =>
    import('../../framework/lines/translation-lines.component.ts').then((file) => file.TranslationLinesComponent),
  inputs: { kind },
});
