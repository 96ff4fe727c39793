import type { QueryPart } from '../../core/rest/query-text.ts';
import type { ListingVariables } from '../table/listing-variables.ts';

/** What the person has asked of a list, beside its page. */
export interface ListQuestion {
  search: string;
  filter?: string;
  advanced?: object;
  /** The chosen tile's field. */
  tile?: string;
}

/** The request of a list in the order that all lists share. */
export function listRequest(
  listing: ListingVariables,
  question: ListQuestion,
  enterpriseId: number | undefined,
  isPhone: boolean,
  sortAs: Readonly<Record<string, string>> = {},
): QueryPart[] {
  const [path = '', order] = (listing.sortOrderColumn ?? '').split('$');
  const advanced = question.advanced && Object.keys(question.advanced).length ? JSON.stringify(question.advanced) : '';
  return [
    ['enterprise.enterprise_id', enterpriseId],
    ['skip', listing.pageNumbers ?? 1],
    ['limit', listing.rowsPerPage],
    ['sort', path && `${sortAs[path] ?? path}$${order}`],
    ['search', question.search],
    ['mobileview', isPhone ? 'true' : ''],
    ['filtertype', question.filter],
    ['condition', question.tile],
    ['advSearchString', advanced],
  ];
}
