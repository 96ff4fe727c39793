import type { Work } from './work.ts';

/** Runs `read` once per request and key. */
export function oncePerWork<T>(): (work: Work, key: string | number, read: () => Promise<T>) => Promise<T> {
  const known = new WeakMap<Work, Map<string | number, Promise<T>>>();
  return (work, key, read) => {
    const answers = known.get(work) ?? known.set(work, new Map()).get(work)!;
    return answers.get(key) ?? answers.set(key, read()).get(key)!;
  };
}
