import type { PageKind } from '../constants/pages.ts';

/** A collection that the global search looks into. */
export interface SearchSource {
  /** Only those who may view the page find its records. */
  readonly page: PageKind;
  /** The page's name, by language code. */
  readonly names: { readonly en: string };
  readonly path: string;
  /** The paths whose values name a record. */
  readonly display: string | readonly string[];
  /** The address of a record's view page, with ":id" for its id. */
  readonly view?: string;
}
