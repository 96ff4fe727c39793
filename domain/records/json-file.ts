import type { JsonFault } from './fields.ts';

const NOT_JSON = 1600;

/** What is wrong with the text of a JSON file, which is called `name` in the message. */
export function jsonFileFault(
  text: string,
  name: string,
  check: (content: unknown) => JsonFault | undefined,
): JsonFault | undefined {
  let content: unknown;
  try {
    content = JSON.parse(text);
  } catch {
    return { code: NOT_JSON, value: name };
  }
  return check(content);
}
