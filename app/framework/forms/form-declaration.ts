import type { TrackView } from '../../../domain/constants/track-views.ts';
import type { RecordFiles } from '../../core/rest/collections.ts';
import type { Right } from '../kinds/kind.ts';
import type { Changes, FieldName, Following, FormContext, Hook, Mode } from './form-context.ts';
import type { FormField, Values } from './form-field.ts';
import type { FormBlock, FormPart } from './layout.ts';
import type { FormChecks } from './submit.ts';

interface InModes {
  /** The pages that show it; all, when not given. */
  readonly in?: readonly Mode[];
}

/**
 * A field of a kind's pages. What the record's core says of it (its kind, whether it is required, its length, the
 * lookup type of its options) makes the form control; the rest stands here.
 */
export interface KindField<T = Values> extends Partial<Omit<FormField<T>, 'name' | 'label' | 'spec'>>, InModes {
  readonly label: string;
  /** Shown, but locked, in these modes. */
  readonly fixed?: readonly Mode[];
}
export type KindFields<T = Values> = { readonly [name in FieldName<T>]?: KindField<T> };
export interface KindPart<T = Values> extends Omit<FormPart<T>, 'name'>, InModes {}
export interface KindBlock<T = Values> extends Omit<FormBlock<T>, 'name'>, InModes {}
export type KindEntry<T = Values> = KindField<T> | KindPart<T> | KindBlock<T>;

/** Fields, parts and blocks in the order in which the pages show them. */
export type KindLayout<T = Values> = { readonly [name in FieldName<T>]?: KindEntry<T> };

/** One way to submit a form. */
export interface SubmitButton<T = Values> {
  readonly label: string;
  /** Sent with the form's values, such as a status. */
  readonly body?: Following<Changes<T>, T>;
  readonly when?: Hook<boolean, T>;
  readonly confirm?: string;
  readonly toast?: string;
}

export interface FormDeclaration<T = Values> extends FormChecks<T> {
  readonly track?: TrackView;
  /** Names the record in the page's title. */
  readonly title?: (record: T) => string;
  /** Shows only these entries of the kind's layout. */
  readonly only?: readonly FieldName<T>[];
  /** Shows the record as its view does; only the entries in `fields` are controls. */
  readonly reads?: boolean;
  /** Changes entries of the kind's layout for this form, and adds further ones at its end. */
  readonly fields?: { readonly [name in FieldName<T>]?: Partial<KindEntry<T>> };
  /** Values of a new record, or further ones of a loaded one. */
  readonly start?: Hook<Changes<T> | Promise<Changes<T>>, T>;
  /** What is sent besides the fields' values. */
  readonly body?: Hook<object, T>;
  readonly files?: Hook<RecordFiles, T>;
  /** The server's action that takes the body, in place of a create or an update. */
  readonly action?: string;
  /** The person decides about what the form shows, as with an `action`: they look again where that has changed. */
  readonly decides?: Hook<boolean, T>;
  /** In place of Submit. The last one is the main button. */
  readonly buttons?: readonly SubmitButton<T>[];
  /** In place of Cancel. */
  readonly cancelLabel?: string;
  /** A whole translation key. */
  readonly toast?: Following<string, T>;
  /** What else follows once the record is stored. */
  readonly saved?: (record: T, context: FormContext<T>) => unknown;
  /** Where the page goes then; back, when not given. A hook gives an address. */
  readonly exit?: 'list' | 'view' | 'previous' | 'stay' | ((record: T, context: FormContext<T>) => string);
}

/**
 * A further form that starts from a stored record: extend, copy, rerun, respond. It is the kind's create or edit form,
 * apart from what it says itself and from that form's `start` and `track`.
 */
export interface FormVariant<T = Values> extends FormDeclaration<T> {
  /** Whether it makes a new record or changes the one that it starts from. */
  readonly saves: 'create' | 'edit';
  /** The last word of the page's title. */
  readonly label: string;
  /** CREATE or EDIT, when not given. */
  readonly right?: Right<T>;
}
