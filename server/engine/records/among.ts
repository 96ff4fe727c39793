import { badRequest } from '../http/refusal.ts';

/** A filter whose value is a list of ids, in JSON or with commas between. */
export const among = (path: string) => (text: string) => {
  if (!/^\[?[\d,\s"]{0,2000}\]?$/.test(text)) throw badRequest('Not a list of ids');
  const is = (text.match(/\d+/g) ?? []).map(Number);
  return is.length ? { path, is } : undefined;
};
