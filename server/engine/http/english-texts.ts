import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Fault } from '../../../domain/records/rules.ts';

const files = new Map<string, Promise<unknown>>();

/** What the built app says of a fault in English, for those who read it elsewhere; nothing where no app was built. */
export async function inEnglish({ text, values = {} }: Fault, clientFolder: string): Promise<string | undefined> {
  const file = join(clientFolder, 'assets', 'i18n', 'en.json');
  if (!files.has(file))
    files.set(
      file,
      readFile(file, 'utf8').then(JSON.parse, () => undefined),
    );
  const found = valueAt(await files.get(file), text);
  return typeof found === 'string'
    ? found.replace(/{{\s*(\w+)\s*}}/g, (_, name: string) => String(values[name] ?? ''))
    : undefined;
}
