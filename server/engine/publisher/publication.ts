import type { Work } from '../work.ts';

/** Files by their path below the enterprise's published folder; `undefined` removes one. */
export type PublishedFiles = Readonly<Record<string, unknown>>;

/**
 * A set of files that the app reads without asking a collection. They are written anew, before the reply, with every
 * change of a collection that they are made from. Whoever knows an address can read them: no secrets, no personal data.
 */
export interface Publication {
  readonly provides: 'publication';
  readonly name: string;
  /** The collections whose records the files show. */
  readonly from: readonly string[];
  files(work: Work, enterpriseId: number): Promise<PublishedFiles>;
}

export const publication = (name: string, declaration: Omit<Publication, 'provides' | 'name'>): Publication => ({
  provides: 'publication',
  name,
  ...declaration,
});
