import type { PageKind } from '../constants/pages.ts';
import type { ActionRules } from './action-rules.ts';
import type { Actor } from './actor.ts';
import type { AnyCriteria, AnyTile, Criteria, Tile } from './criteria.ts';
import type { AnyDecided, Decided } from './decided.ts';
import type { FieldPath, FieldSpecs, SpecsOf } from './fields.ts';
import type { Rule } from './rules.ts';
import type { Workflow } from './workflow.ts';

/** "CT-0007" has the prefix "CT-" and four digits. */
export interface Numbering {
  readonly prefix?: string;
  readonly digits?: number;
  /** One sequence for all enterprises, instead of one for each. */
  readonly across?: boolean;
}

/** Figures that a parent record keeps about its children. */
export interface Counters<T, Path = string> {
  readonly on: AnyCore;
  /** The path of the parent's id. */
  readonly by: Path;
  /** By the parent's field: whether a child counts, or the amount that it adds. */
  readonly count: { readonly [field: string]: (record: T) => boolean | number | undefined };
}

/** Fields that stand in another collection's record, which `by` names by its id. Lists are searched and sorted by them, too. */
export interface KeptIn {
  readonly path: string;
  readonly by: string;
  readonly fields: readonly string[];
}

/** A record kind whose type does not matter here. */
export interface AnyCore {
  readonly path: string;
  readonly display: string;
  readonly actions?: ActionRules<never>;
  readonly search?: readonly string[];
  readonly page?: PageKind;
  readonly statusField?: string;
  readonly json?: string;
  readonly fields?: FieldSpecs;
  readonly rules?: readonly Rule<never>[];
  readonly decided?: AnyDecided;
  readonly indexed?: readonly string[];
  readonly addedUp?: boolean;
  readonly unique?: readonly (readonly string[])[];
  readonly perEnterprise?: readonly string[];
  readonly keptIn?: KeptIn;
  readonly owners?: readonly string[];
  readonly parent?: { readonly core: AnyCore; readonly by: string };
  readonly workflow?: Workflow;
  readonly numbered?: { readonly [field: string]: Numbering | undefined };
  readonly counters?: readonly Counters<never>[];
  readonly tiles?: { readonly [field: string]: AnyTile };
  readonly tabs?: { readonly [name: string]: AnyCriteria };
  readonly period?: { readonly start: string; readonly end?: string };
}
/** A record kind as the store takes it: `record` has no value, it only carries the type. */
export type CoreOf<T> = AnyCore & { readonly record?: T };
/** The same kind for records of another type: as replies carry them, or of one kind among several alike. */
export const coreFor = <T>(core: AnyCore): CoreOf<T> => core;

interface CoreOptions<T extends object> {
  readonly record?: T;
  /** The collection's name below "api/v1/". */
  readonly path: string;
  /** The field that names a record in pick lists. */
  readonly display: FieldPath<T>;
  /** The fields that a text search looks into; the display field when none are named. */
  readonly search?: readonly FieldPath<T>[];
  /** The page whose rights, phone lines and change date belong to the collection. */
  readonly page?: PageKind;
  /** When a record may be changed, switched, removed or acted on. */
  readonly actions?: ActionRules<T>;
  /** The lookup that ACTIVATE and INACTIVATE change, where it is not called `status`. */
  readonly statusField?: keyof T & string;
  /** The multipart part that carries the record, when it travels with files. */
  readonly json?: string;
  /** What must hold between the fields. The form asks it before it sends, and the server before `beforeWrite`. */
  readonly rules?: readonly Rule<T>[];
  /** Which fields people decide about: approve, answer, accept or pay. */
  readonly decided?: Decided<T>;
  /** Paths that long lists are filtered, sorted or counted by: eight at the most, with those of `unique`. */
  readonly indexed?: readonly FieldPath<T>[];
  /** Very many are summed by their indexed paths, which must be short: one more index holds them all together. */
  readonly addedUp?: boolean;
  /** Sets of fields that no two records of an enterprise may share. They are indexed. */
  readonly unique?: readonly (readonly FieldPath<T>[])[];
  /** Fields that each enterprise sets for itself on a record that all share. */
  readonly perEnterprise?: readonly (keyof T & string)[];
  readonly keptIn?: KeptIn;
  /** The paths of the profile ids of those whose own a record is; its creator's when none are named. */
  readonly owners?: readonly FieldPath<T>[];
  /** The record that the rules of actions and transitions get as their third argument, and the path of its id. */
  readonly parent?: { readonly core: AnyCore; readonly by: FieldPath<T> };
  readonly workflow?: Workflow;
  /** Fields that the server fills with a running number. */
  readonly numbered?: { readonly [field in keyof T & string]?: Numbering };
  readonly counters?: readonly Counters<T, FieldPath<T>>[];
  /** The counts that a list reply carries, each with what it counts. */
  readonly tiles?: { readonly [field: string]: Tile<T> };
  /** The parts of a list that `tab=NAME` asks for. */
  readonly tabs?: { readonly [name: string]: Criteria<T> };
  /** When a record takes place: where a calendar shows it, and what `period_from` and `period_to` compare. */
  readonly period?: { readonly start: FieldPath<T>; readonly end?: FieldPath<T> };
}

/** What the app and the server must agree on about one kind of record. */
export interface RecordCore<T extends object> extends CoreOptions<T> {
  readonly fields?: FieldSpecs;
}

/** What app and server must agree on about settings that are kept under a name instead of in records. */
export interface SettingsCore<T extends object> extends Pick<CoreOptions<T>, 'rules'> {
  readonly fields?: SpecsOf<T>;
  /** Who changes them, among those with the right to edit their page. */
  readonly changedBy?: (actor: Pick<Actor, 'role'>) => boolean;
}

/**
 * Compares the kinds of the fields with the record's type. Their exact types end here: each use would compare them
 * again, which takes the compiler long.
 */
export const core = <T extends object>(declaration: CoreOptions<T> & { readonly fields?: SpecsOf<T> }): RecordCore<T> =>
  Object.freeze(declaration) as RecordCore<T>;
