import { DEEPEST, tooDeep } from './odd-names.ts';
import { badRequest, Refusal } from './refusal.ts';

const [QUOTE, BACKSLASH, COMMA, LIST, OBJECT, LIST_END, OBJECT_END] = Buffer.from('"\\,[{]}');

/** Every value but the first follows a comma or opens a list or an object. Words in quotes don't count. */
export function hasMoreValues(json: Uint8Array, most: number, deepest = Infinity): boolean {
  let values = 0;
  let depth = 0;
  for (let i = 0; i < json.length && values <= most; i++) {
    const sign = json[i];
    if (sign === QUOTE) for (i++; i < json.length && json[i] !== QUOTE; i++) i += json[i] === BACKSLASH ? 1 : 0;
    else if (sign === COMMA) values++;
    else if (sign === LIST_END || sign === OBJECT_END) depth--;
    else if (sign === LIST || sign === OBJECT) {
      values++;
      if (++depth > deepest) throw tooDeep();
    }
  }
  return values > most;
}

/** Parsing and checking takes time by the number of values, far more than by their length, and nobody else is answered meanwhile. */
export function parseJson(json: Buffer, mostValues: number, name = 'the body'): unknown {
  // What is nested deeply takes far longer to parse and to forget, and would be refused afterwards.
  if (hasMoreValues(json, mostValues, DEEPEST + 1)) throw new Refusal(413, `More than ${mostValues} values: ${name}`);
  try {
    return JSON.parse(json.toString('utf8'));
  } catch {
    throw badRequest(`Not valid JSON: ${name}`);
  }
}
