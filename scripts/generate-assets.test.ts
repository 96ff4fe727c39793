import { expect, it } from 'vitest';
import { textsByLanguage } from './generate-assets.ts';

type Texts = { readonly [key: string]: string | Texts };

const byKey = (texts: Texts, path = ''): [string, string][] =>
  Object.entries(texts).flatMap(([key, value]) => (typeof value === 'string' ? [[`${path}${key}`, value]] : byKey(value, `${path}${key}.`)));
const placeholders = (text = ''): string => (text.match(/\{\{.*?\}\}|&&\w+&+/g) ?? []).sort().join(' ');

it('a translated text has an English one, with the same placeholders', async () => {
  const { en, ...others } = Object.fromEntries(await textsByLanguage());
  const english = new Map(byKey(en!));
  expect(Object.keys(others).sort()).toEqual(['hd', 'sp']);
  for (const [language, texts] of Object.entries(others)) {
    const faulty = byKey(texts).filter(([key, text]) => !english.has(key) || placeholders(text) !== placeholders(english.get(key)));
    expect(faulty, language).toEqual([]);
  }
});
