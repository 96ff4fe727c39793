import type { JsonFault } from './fields.ts';

const NOT_JSON = 1600;
const TOO_DEEP = 1611;
const DEEPEST = 32;

/** Parsing takes any depth, but what walks or writes the content later would overflow the stack. */
const isDeeper = (value: unknown, levels: number): boolean =>
  typeof value === 'object' && !!value && (!levels || Object.values(value).some((part) => isDeeper(part, levels - 1)));

/** What is wrong with the text of a JSON file, which is called `name` in the message. */
export function jsonFileFault(
  text: string,
  name: string,
  check: (content: unknown) => JsonFault | undefined,
): JsonFault | undefined {
  let content: unknown;
  try {
    // Some editors put a byte order mark first.
    content = JSON.parse(text.replace(/^\uFEFF/, ''));
  } catch {
    return { code: NOT_JSON, value: name };
  }
  return isDeeper(content, DEEPEST) ? { code: TOO_DEEP, value: name } : check(content);
}
