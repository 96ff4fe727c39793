import { badRequest, Refusal } from './refusal.ts';

const [QUOTE, BACKSLASH, COMMA, LIST, OBJECT] = Buffer.from('"\\,[{');

/** Every value but the first follows a comma or opens a list or an object. Words in quotes don't count. */
export function hasMoreValues(json: Uint8Array, most: number): boolean {
  let values = 0;
  for (let i = 0; i < json.length && values <= most; i++) {
    const sign = json[i];
    if (sign === QUOTE) for (i++; i < json.length && json[i] !== QUOTE; i++) i += json[i] === BACKSLASH ? 1 : 0;
    else if (sign === COMMA || sign === LIST || sign === OBJECT) values++;
  }
  return values > most;
}

/** Parsing and checking takes time by the number of values, far more than by their length, and nobody else is answered meanwhile. */
export function parseJson(json: Buffer, mostValues: number, name = 'the body'): unknown {
  if (hasMoreValues(json, mostValues)) throw new Refusal(413, `More than ${mostValues} values: ${name}`);
  try {
    return JSON.parse(json.toString('utf8'));
  } catch {
    throw badRequest(`Not valid JSON: ${name}`);
  }
}
