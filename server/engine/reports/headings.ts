import { DEFAULT_LANGUAGE, LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { appText } from '../http/app-texts.ts';
import type { Work } from '../work.ts';

/** What stands above a workbook's column in English, and the key of the app's text that says the same. */
export type Heading = readonly [english: string, text: string];

/** In the reader's language, or in English where no app was built. */
export async function headingsIn(
  language: string | undefined,
  headings: readonly Heading[],
  { server }: Work,
): Promise<string[]> {
  // It names a file.
  const known = language !== DEFAULT_LANGUAGE && LANGUAGES.find(({ language_code }) => language_code === language);
  if (!known) return headings.map(([english]) => english);
  const folder = server.settings.clientFolder;
  const texts = headings.map(([, text]) => appText({ text }, folder, known.language_code));
  return (await Promise.all(texts)).map((text, i) => text ?? headings[i]![0]);
}
