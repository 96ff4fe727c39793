import type { PageKind } from '../../../domain/constants/pages.ts';
import type { SettingsCore } from '../../../domain/records/record-core.ts';
import type { Ruled } from '../../../domain/records/rules.ts';
import type { Circle } from '../session/caller.ts';

/** What is known about one of an enterprise's named settings. An option that nobody declares is the administrators'. */
export interface Option {
  readonly provides: 'option';
  readonly name: string;
  /** The settings page whose EDIT right changes it; without one, administrators do. */
  readonly page?: PageKind;
  /** Who reads it besides those who change it. */
  readonly read?: Circle;
  /** The members that these readers get; all when not given. Paths lead through lists. */
  readonly shown?: readonly string[];
  /** What its members hold, and what must hold between them. Others are kept as they come. */
  readonly core?: Ruled & Pick<SettingsCore<object>, 'changedBy'>;
  /** The option is a list, which `core` knows under this name. */
  readonly listAs?: string;
  /** Members that are stored encrypted, and shown only as set. */
  readonly secrets?: readonly string[];
  /** Members with addresses that the server calls: each is a public https one. */
  readonly called?: readonly string[];
}

export const option = (name: string, declaration: Omit<Option, 'provides' | 'name'>): Option => ({
  provides: 'option',
  name,
  ...declaration,
});
