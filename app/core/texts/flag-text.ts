import type { TranslateService } from '@ngx-translate/core';

const WORDS: Readonly<Record<string, string>> = { Yes: 'COMMON_BUTTONS.BUTTON_YES', No: 'COMMON_BUTTONS.BUTTON_NO' };

/** Lists tell flags as "Yes" and "No"; people read them in their language, and any other text as it is. */
export function flagText(text: string, texts: TranslateService): string {
  const word = WORDS[text];
  return word ? (texts.instant(word) as string) : text;
}
