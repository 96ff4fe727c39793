import type { AnyCollection } from '../records/collection.ts';

/** The collections whose replies may differ after these were written: they themselves, and those that follow them. */
export function staleCollections(all: readonly AnyCollection[], written: readonly string[]): string[] {
  const followers = all.filter(({ follows }) => follows?.some(({ path }) => written.includes(path)));
  return [...new Set([...written, ...followers.map(({ servedAs, core }) => servedAs ?? core.path)])];
}
