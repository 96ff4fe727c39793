import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';

let sanitiser: Promise<(markup: string) => string> | undefined;

/** Loaded with the first text that holds markup: few servers ever need it at the start. */
const load = async () => {
  const [{ JSDOM }, { default: createPurifier }] = await Promise.all([import('jsdom'), import('dompurify')]);
  const purifier = createPurifier(new JSDOM('').window as unknown as Parameters<typeof createPurifier>[0]);
  return (markup: string) => purifier.sanitize(markup, HARMLESS_MARKUP);
};

export async function cleanMarkup(markup: string): Promise<string> {
  if (!/[<&]/.test(markup)) return markup;
  sanitiser ??= load();
  return (await sanitiser)(markup);
}
