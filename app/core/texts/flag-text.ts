import type { TranslateService } from '@ngx-translate/core';

const WORDS: Readonly<Record<string, string>> = { Yes: 'COMMON_BUTTONS.BUTTON_YES', No: 'COMMON_BUTTONS.BUTTON_NO' };

/** Translates the "Yes" and "No" of flags in lists; other texts pass through. */
export function flagText(text: string, texts: TranslateService): string {
  const word = WORDS[text];
  return word ? (texts.instant(word) as string) : text;
}
