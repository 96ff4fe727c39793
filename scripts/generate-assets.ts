import { copyFile, mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { themeSheet, THEMES } from '../app/core/themes/themes.ts';
import { buildMapPage } from './build-map-page.ts';
import { guideMarkup } from './guide-markup.ts';

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const output = join(root, '.cache', 'assets');

type Texts = { [key: string]: string | Texts };

function merge(into: Texts, texts: Texts, file: string, path = ''): void {
  for (const [key, value] of Object.entries(texts)) {
    const known = into[key];
    if (typeof value === 'object' && (known === undefined || typeof known === 'object'))
      merge((into[key] ??= {}) as Texts, value, file, `${path}${key}.`);
    else if (known !== undefined && known !== value) throw new Error(`${file} gives ${path}${key} another text`);
    else into[key] = value;
  }
}

/** Every area keeps its texts beside its pages, as texts.en.json and so on; the app loads one file per language. */
export async function textsByLanguage(): Promise<Map<string, Texts>> {
  const languages = new Map<string, Texts>();
  const files = (await readdir(join(root, 'app'), { recursive: true }))
    .filter((file) => /texts\.\w+\.json$/.test(file))
    .sort();
  for (const file of files) {
    const language = /texts\.(\w+)\.json$/.exec(file)![1]!;
    const texts = languages.get(language) ?? {};
    languages.set(language, texts);
    merge(texts, JSON.parse(await readFile(join(root, 'app', file), 'utf8')) as Texts, file);
  }
  return languages;
}

/** The guide to the query language, by language. */
export async function queryGuides(): Promise<Map<string, string>> {
  const guides = new Map<string, string>();
  for (const file of await readdir(join(root, 'docs'))) {
    const [name, language = 'en'] = /^queries(?:\.(\w+))?\.md$/.exec(file) ?? [];
    if (name) guides.set(language, await readFile(join(root, 'docs', file), 'utf8'));
  }
  return guides;
}

/** Writes the assets that are made from others: texts, style sheets, the map page, guides, and a script for PDFs. */
export async function generateAssets(): Promise<void> {
  await rm(output, { recursive: true, force: true });
  await mkdir(join(output, 'i18n'), { recursive: true });
  await mkdir(join(output, 'css', 'theme'), { recursive: true });
  for (const [language, texts] of await textsByLanguage())
    await writeFile(join(output, 'i18n', `${language}.json`), JSON.stringify(texts));
  for (const theme of THEMES) await writeFile(join(output, theme.sheet.replace(/^assets\//, '')), themeSheet(theme));
  await mkdir(join(output, 'guides'));
  for (const [language, guide] of await queryGuides())
    await writeFile(join(output, 'guides', `queries.${language}.html`), guideMarkup(guide));
  await buildMapPage(output);
  // An iPhone may not take it for a script by the name that its package gives it.
  await mkdir(join(output, 'pdf'));
  await copyFile(join(root, 'node_modules/pdfjs-dist/legacy/build/pdf.worker.min.mjs'), join(output, 'pdf/worker.js'));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await generateAssets();
