import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { Work } from '../work.ts';

/** JSON files by their path below the enterprise's published folder; `undefined` removes one. */
export type PublishedFiles = Readonly<Record<string, unknown>>;

/**
 * A set of files that the app reads without asking a collection. Anyone who reads them after a change of a
 * collection that they are made from gets them anew. Anyone who knows an address can read them: no secrets, no personal data.
 */
export interface Publication {
  readonly provides: 'publication';
  readonly name: string;
  /** The collections whose records the files show. A new enterprise gets its files without being named here. */
  readonly from: readonly string[];
  /** For files that are named after records: those that it wrote last time and no longer names are removed. */
  readonly removesOthers?: boolean;
  /** The pages that show the files: an enterprise that has switched one of them off gets the files empty. */
  readonly pages?: readonly PageKind[];
  files(work: Work, enterpriseId: number): Promise<PublishedFiles>;
}

export const publication = (name: string, declaration: Omit<Publication, 'provides' | 'name'>): Publication => ({
  provides: 'publication',
  name,
  ...declaration,
  from: declaration.pages ? [...declaration.from, moduleSettings.path] : declaration.from,
});
