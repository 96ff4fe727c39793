import type { FieldPath } from './fields.ts';

type Value = string | number | boolean | readonly (string | number)[];

/** What a field must hold: a value, any value of a list, or one of the tests below. */
export type Wanted =
  | Value
  | { readonly not: Wanted }
  | { readonly set: true }
  | { readonly time: 'past' | 'future' }
  /** From the first to the second number of days, counted from now. */
  | { readonly days: readonly [from: number, to: number] }
  | { readonly mine: true };

/** What a record must have; all of its paths must match. */
export type Criterion<T> = { readonly [path in FieldPath<T>]?: Wanted };
export type AnyCriterion = { readonly [path: string]: Wanted | undefined };

/** One criterion, or several of which any may match. */
export type Criteria<T> = Criterion<T> | readonly Criterion<T>[];
export type AnyCriteria = AnyCriterion | readonly AnyCriterion[];

/** A tile counts the records that match; given a path, it counts the different values at that path. */
export type Tile<T> = Criteria<T> | `distinct:${FieldPath<T>}`;
export type AnyTile = AnyCriteria | `distinct:${string}`;

/** Before now. A date without a time is past from the next day on. */
export const past: Wanted = { time: 'past' };
/** After now. A date without a time is in the future until its day begins. */
export const future: Wanted = { time: 'future' };
export const lastDays = (days: number): Wanted => ({ days: [-days, 0] });
/** The field holds the caller's profile id. */
export const mine: Wanted = { mine: true };
export const distinct = <const Path extends string>(path: Path) => `distinct:${path}` as const;

export const distinctPathOf = (tile: AnyTile): string | undefined =>
  typeof tile === 'string' ? tile.slice('distinct:'.length) : undefined;

/** The records that choosing the tile shows. */
export const criteriaOf = (tile: AnyTile): AnyCriteria =>
  typeof tile === 'string' ? { [distinctPathOf(tile)!]: { set: true } } : tile;
