import type { PageKind } from '../constants/pages.ts';
import type { FieldSpec } from './fields.ts';

/** A field of a record, or a dotted path that starts at one. */
export type FieldPath<T> = (keyof T & string) | `${keyof T & string}.${string}`;

/** A record kind whose type does not matter here. */
export interface AnyCore {
  readonly path: string;
  readonly display: string;
  readonly search?: readonly string[];
  readonly page?: PageKind;
  readonly json?: string;
  readonly fields?: { readonly [path: string]: FieldSpec | undefined };
  readonly indexed?: readonly string[];
  readonly unique?: readonly (readonly string[])[];
  readonly perEnterprise?: readonly string[];
  readonly tiles?: { readonly [field: string]: AnyCriterion };
}
/** A record kind as the store takes it: `record` has no value, it only carries the type. */
export type CoreOf<T> = AnyCore & { readonly record?: T };
type Value = string | number | boolean | readonly (string | number)[];
/** The value itself, any other than it, or whether there is one at all. */
type Wanted = Value | { readonly not: Value } | { readonly set: true };
export type AnyCriterion = { readonly [path: string]: Wanted | undefined };

/** What a record must have; several paths must all match, a list means any of its values. */
export type Criterion<T> = { readonly [path in FieldPath<T>]?: Wanted };

/** What the app and the server must agree on about one kind of record. */
export interface RecordCore<T extends object> {
  readonly record?: T;
  /** The collection's name below "api/v1/". */
  readonly path: string;
  /** The field that names a record in pick lists. */
  readonly display: FieldPath<T>;
  /** The fields that a text search looks into; the display field when none are named. */
  readonly search?: readonly FieldPath<T>[];
  /** The page whose rights, phone lines and change date belong to the collection. */
  readonly page?: PageKind;
  /** The multipart part that carries the record, when it travels with files. */
  readonly json?: string;
  readonly fields?: { readonly [path in FieldPath<T>]?: FieldSpec };
  /** Paths that long lists are filtered, sorted or counted by: six at the most. */
  readonly indexed?: readonly FieldPath<T>[];
  /** Sets of fields that no two records of an enterprise may share. */
  readonly unique?: readonly (readonly FieldPath<T>[])[];
  /** Fields that each enterprise sets for itself on a record that all share. */
  readonly perEnterprise?: readonly (keyof T & string)[];
  /** The counts that a list reply carries, each with what it counts. */
  readonly tiles?: { readonly [field: string]: Criterion<T> };
}

export const core = <T extends object>(declaration: RecordCore<T>): RecordCore<T> => Object.freeze(declaration);
