import { queryText, type QueryPart } from '../../core/rest/query-text.ts';
import type { Values } from '../forms/form-field.ts';
import type { ListingVariables } from '../table/listing-variables.ts';
import type { ListTab } from './list-declaration.ts';

/** What the person has asked of a list, beside its page. */
export interface ListQuestion {
  readonly search: string;
  /** The open tab's place among those that are shown. */
  readonly tab: number;
  /** The header's ready filter. */
  readonly filter?: string;
  readonly advanced?: object;
  /** The chosen tile's field. */
  readonly tile?: string;
  /** The values of the list's own filters. */
  readonly values: Values;
  /** The days that the calendar shows. */
  readonly period?: Period;
}

/** Two instants; the second is the first one that no longer belongs to it. */
export interface Period {
  readonly from: string;
  readonly to: string;
}

export const hasAdvancedSearch = ({ advanced = {} }: ListQuestion): boolean => Object.keys(advanced).length > 0;

/** Which rows are read; pages count from 1. */
export interface ListedPage {
  readonly pageNumbers: number;
  readonly rowsPerPage: number;
}

export const pagingQuery = ({ pageNumbers, rowsPerPage }: ListedPage): QueryPart[] => [
  ['skip', pageNumbers],
  ['limit', rowsPerPage],
];

export function sortQuery(listing: ListingVariables, sortAs: Readonly<Record<string, string>> = {}): QueryPart {
  const [path = '', order] = (listing.sortOrderColumn ?? '').split('$');
  return ['sort', path && `${sortAs[path] ?? path}$${order}`];
}

export const questionQuery = (question: ListQuestion): QueryPart[] => [
  ['search', question.search],
  ['filtertype', question.filter],
  ['condition', question.tile],
  ['advSearchString', hasAdvancedSearch(question) ? JSON.stringify(question.advanced) : ''],
];

export const tabQuery = <T>(tab: ListTab<T> | undefined): readonly QueryPart[] => tab?.query ?? [['tab', tab?.name]];

/** Asks the server to count these tabs. */
export const tabCountsQuery = <T>(tabs: readonly ListTab<T>[]): QueryPart => [
  'tabs',
  tabs.length ? JSON.stringify(tabs.map((tab) => queryText(tabQuery(tab)))) : '',
];
