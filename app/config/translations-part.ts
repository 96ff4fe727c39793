import type { KindPart } from '../framework/kinds/kind.ts';

/** The record's texts in other languages, below its form. */
export const translationsPart = (kind: string): KindPart => ({
  load: () => import('../framework/lines/translation-lines.component.ts').then((file) => file.TranslationLinesComponent),
  inputs: { kind },
});
