import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { LaidOut } from '../kinds/form-fields.ts';
import type { Option } from '../controls/option.ts';
import type { Values } from './form-field.ts';

export type Mode = 'create' | 'edit' | 'view';

/** A value that only the page has. It is never sent. */
export type OwnName = `$${string}`;

/** The fields of a value and their paths, three steps deep; below that, and in values of no known shape, any path. */
type Path<V, Steps extends unknown[] = []> = V extends readonly (infer Entry)[]
  ? `${number}` | `${number}.${Path<Entry, [...Steps, 1]>}`
  : Steps['length'] extends 3
    ? string
    : V extends string | number | boolean | null | undefined
      ? never
      : [keyof V] extends [never]
        ? string
        : { [Key in keyof V & string]: Key | `${Key}.${Path<V[Key], [...Steps, 1]>}` }[keyof V & string];
export type FieldName<T> = (Path<T> & string) | OwnName;

/** A record while it is being filled in: any field may be missing or emptied. */
export type Draft<T> = { readonly [field in keyof T]?: T[field] | null } & { readonly [name: OwnName]: unknown };

/** Values to put into a form, by field or by dotted path. */
export type Changes<T> = Partial<T> | { readonly [name in FieldName<T>]?: unknown };

/** Where a form stands. */
export interface FormPlace<T = Values> {
  /** The record as it is stored. A new record has none, unless it is made from another one. */
  readonly record?: T;
  /** The record that the page is mounted under. */
  readonly parent?: StoredRecord;
  readonly mode: Mode;
  /** The name of the form variant, such as "extend". */
  readonly variant?: string;
  /** The id of the signed-in person's profile. */
  readonly me: number;
  readonly enterprise: EnterpriseRef;
  /** What the form fills in: its core's rules are asked before it is sent, and its labels name what it doesn't show. */
  readonly kind?: LaidOut;
}

/** The one argument of every form hook. Hooks run where `inject()` works, up to their first `await`. */
export interface FormContext<T = Values> extends FormPlace<T> {
  readonly values: Draft<T>;
  /** The whole option that a field's value was chosen from, once the field's options are there. */
  chosen<O = Values>(name: FieldName<T>): (Option & O) | undefined;
}

export type Hook<Result, T = Values> = (context: FormContext<T>) => Result;
/** A fixed value, or one that follows from the form. */
export type Following<Result, T = Values> = Result | Hook<Result, T>;
/** A check: the translation key of what is wrong, or nothing. */
export type FormRule<T = Values> = Hook<string | undefined, T>;
