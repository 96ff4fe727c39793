import type { KindLayout } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';

/** Entries that stand under one heading. Name the record's type to have their paths and hooks typed. */
export const inSection = <T = Values>(section: string, entries: KindLayout<NoInfer<T>>): KindLayout<T> =>
  Object.fromEntries(
    Object.entries(entries).map(([name, entry]) => [name, { section, ...(entry as object) }]),
  ) as KindLayout<T>;
