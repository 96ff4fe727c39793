import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';

let sanitiser: Promise<(markup: string) => string> | undefined;

/** Loaded with the first text that needs it, since that takes a second in which nobody else is served. */
const load = async () => {
  const [{ JSDOM }, { default: createPurifier }] = await Promise.all([import('jsdom'), import('dompurify')]);
  const purifier = createPurifier(new JSDOM('').window as unknown as Parameters<typeof createPurifier>[0]);
  return (markup: string) => purifier.sanitize(markup, HARMLESS_MARKUP);
};

const PLAIN_TAG = new RegExp(`^</?(${HARMLESS_MARKUP.ALLOWED_TAGS.join('|')}) ?/?>$`, 'i');

export async function cleanMarkup(markup: string): Promise<string> {
  // Most texts hold only harmless tags without attributes.
  if ((markup.match(/<[^>]*>?/g) ?? []).every((tag) => PLAIN_TAG.test(tag))) return markup;
  sanitiser ??= load();
  return (await sanitiser)(markup);
}
