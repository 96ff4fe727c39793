import { badRequest } from '../http/refusal.ts';
import type { Filter } from './hooks.ts';

/** A filter whose value is a list of ids, in JSON or with commas between. */
export const among =
  (path: string) =>
  ({ value }: Filter) => {
    if (!/^\[?[\d,\s"]{0,2000}\]?$/.test(value)) throw badRequest('Not a list of ids');
    const is = (value.match(/\d+/g) ?? []).map(Number);
    return is.length ? { path, is } : undefined;
  };
