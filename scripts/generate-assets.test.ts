/*
 * Checks that the translations, the guides to queries and the keys used in the sources agree with
 * the English texts. The texts are read once, before the tests, and flattened to dotted keys for
 * comparison.
 */
import { glob, readFile } from 'node:fs/promises';
import { expect, it } from 'vitest';
import { queryGuides, textsByLanguage } from './generate-assets.ts';

type Texts = { readonly [key: string]: string | Texts };

/**
 * Flattens nested texts: `{ CHAT: { SEND: 'Send' } }` becomes `['CHAT.SEND', 'Send']`.
 */
const byKey = (texts: Texts, path = ''): [string, string][] =>
  Object.entries(texts).flatMap(([key, value]) =>
    typeof value === 'string' ? [[`${path}${key}`, value]] : byKey(value, `${path}${key}.`),
  );
// `{{count|view|views}}` only chooses a word, which not every language needs.
const placeholders = (text = ''): string => (text.match(/\{\{[^|]*?\}\}|&&\w+&+/g) ?? []).sort().join(' ');

const { en, ...others } = Object.fromEntries(await textsByLanguage());
const english = new Map(byKey(en!));

it('every language has each English text, and no other, with the same placeholders', () => {
  expect(Object.keys(others).sort()).toEqual(['hd', 'sp', 'te']);
  for (const [language, texts] of Object.entries(others)) {
    const translated = new Map(byKey(texts));
    // Goes through the keys of both languages, so that a missing text and a surplus one are both
    // found, and named in the failure.
    const faulty = [...new Set([...english.keys(), ...translated.keys()])].filter(
      (key) =>
        !english.has(key) ||
        !translated.has(key) ||
        placeholders(translated.get(key)) !== placeholders(english.get(key)),
    );
    expect(faulty, language).toEqual([]);
  }
});

it('the guide to queries has the same examples in every language', async () => {
  // Takes fenced blocks and inline code. They are sorted, since a translated sentence may name
  // them in another order.
  const codeIn = (guide: string) => (guide.match(/^```\w*\n[\s\S]*?^```$|`[^`\n]+`/gm) ?? []).sort();
  const guides = await queryGuides();
  expect([...guides.keys()].sort()).toEqual(['en', 'hd', 'sp', 'te']);
  for (const [language, guide] of guides) expect(codeIn(guide), language).toEqual(codeIn(guides.get('en')!));
});

it('every text that the app names is there', async () => {
  const missing = new Set<string>();
  // Finds only keys written out in quotes, such as `'CHAT.SEND'`; one put together at run time
  // goes unnoticed.
  for await (const file of glob('{app,domain}/**/*.{ts,html}', { exclude: (name) => name.endsWith('.test.ts') }))
    for (const [, key] of (await readFile(file, 'utf8')).matchAll(/['"`]([A-Z][A-Z\d_]+\.[A-Z\d_]*[A-Z\d])['"`]/g))
      if (!english.has(key!)) missing.add(`${key} in ${file}`);
  expect([...missing]).toEqual([]);
});
