import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { DEFAULT_LANGUAGE } from '../../../domain/admin/config/languages.ts';
import { chosenWord } from '../../../domain/records/chosen-word.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Fault } from '../../../domain/records/rules.ts';

const files = new Map<string, Promise<unknown>>();

/** A text of the built app, for those who read it elsewhere; nothing where no app was built. */
export async function appText(
  { text, values = {} }: Fault,
  clientFolder: string,
  language = DEFAULT_LANGUAGE,
): Promise<string | undefined> {
  const file = join(clientFolder, 'assets', 'i18n', `${language}.json`);
  if (!files.has(file))
    files.set(
      file,
      readFile(file, 'utf8').then(JSON.parse, () => undefined),
    );
  const found = valueAt(await files.get(file), text);
  if (typeof found !== 'string') return undefined;
  return found.replace(/{{\s?([^{}]*?)\s?}}/g, (_, key: string) => {
    const [name = '', ...words] = key.split('|');
    const value = values[name] === undefined ? undefined : String(values[name]);
    return (words.length ? chosenWord(name, words, value) : value) ?? '';
  });
}
