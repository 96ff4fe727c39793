import { valueAt } from '../../records/paths.ts';
import { searchedText } from '../../records/searched-text.ts';

export interface ListPart<T> {
  data: T[];
  totalRecordsCount: number;
}

const textAt = (entry: unknown, path: string): string | undefined => {
  const value = valueAt(entry, path);
  return typeof value === 'string' ? searchedText(value) : undefined;
};

/** The entries in which a text occurs at one of the paths; all of them when nothing is searched. */
export function searched<T>(
  entries: readonly T[],
  paths: readonly string[] | undefined,
  search: string | undefined,
): T[] {
  if (!paths?.length || !search) return [...entries];
  const wanted = searchedText(search);
  return entries.filter((entry) => paths.some((path) => textAt(entry, path)?.includes(wanted)));
}

const compare = (a: unknown, b: unknown): number => {
  if (a === b) return 0;
  if (a === undefined || a === null) return 1;
  if (b === undefined || b === null) return -1;
  return typeof a === 'string' && typeof b === 'string' ? a.localeCompare(b) : a < b ? -1 : 1;
};

/** Searches, sorts ("path$1" ascending, any other order descending) and cuts out a page; pages count from 1. */
export function pageOf<T>(
  entries: readonly T[] | undefined,
  paths?: readonly string[],
  search?: string,
  sort?: string,
  page?: number,
  rows?: number,
): ListPart<T> {
  const found = searched(entries ?? [], paths, search);
  if (sort?.includes('$')) {
    const [path, order] = sort.split('$') as [string, string];
    const direction = order === '1' ? 1 : -1;
    found.sort((a, b) => direction * compare(valueAt(a, path), valueAt(b, path)));
  }
  return {
    data: page && rows ? found.slice((page - 1) * rows, page * rows) : found,
    totalRecordsCount: found.length,
  };
}
