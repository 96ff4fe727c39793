import { isDeepStrictEqual } from 'node:util';

/** As they are stored: without what is undefined, and dates as texts. */
export const isSame = (a: unknown, b: unknown): boolean =>
  isDeepStrictEqual(...([a, b].map((value) => JSON.parse(JSON.stringify(value ?? null))) as [unknown, unknown]));

/** Whether a write changes any field. Forms send an empty value for a field that was never filled in. */
export const changesAnything = <T extends object>(draft: Partial<T>, before: T): boolean =>
  Object.entries(draft).some(([name, value]) => !isSame(value || null, before[name as keyof T] || null));
