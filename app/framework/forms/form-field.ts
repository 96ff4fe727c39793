import type { DateValue } from '../../../domain/dates/date-text.ts';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import type { FileTypes } from '../controls/accepted-file.ts';
import type { Option, OptionId } from '../controls/option.ts';
import type { Changes, FieldName, Following, FormRule, FormContext, Hook } from './form-context.ts';
import type { LazyControl, LazyControlKind } from './lazy-controls.ts';

/** What a form holds, by field. Names may be dotted paths. */
export type Values = Readonly<Record<string, unknown>>;

export type ControlKind =
  | 'text'
  | 'email'
  | 'url'
  | 'password'
  | 'textarea'
  /** Digits stay a text, such as an account's number; a number becomes one. */
  | 'digits'
  | 'number'
  | 'check'
  /** One choice: from a short list, from a long one by typing, or with all in sight. */
  | 'select'
  | 'search'
  | 'radio'
  | 'multi'
  | 'date'
  | 'datetime'
  | 'file'
  | 'image'
  /** A text to read, which is never sent. */
  | 'shown'
  | LazyControlKind;

/** How people cut a picture to size: a square, any part of it, or not at all. */
export type CropFrame = 'square' | 'free' | 'none';

export type Options = readonly Option[];

/** How a chosen option becomes the stored value. */
export type StoreAs = 'lookup' | 'id' | 'whole' | ((option: Option) => unknown);

/** How a field reads where it can't be changed. */
export interface ViewField<T = Values> {
  readonly format?: 'lookup' | 'date' | 'datetime' | 'flag' | 'markup' | 'number' | 'amount' | 'duration' | 'secret';
  /** Writes a day in this pattern instead of the person's own. */
  readonly pattern?: string;
  /** A text, or the translation key of one. */
  readonly text?: Hook<string | undefined, T>;
}

/** What every entry of a layout has. */
export interface Placed<T = Values> {
  readonly name: FieldName<T>;
  /** The heading above this entry and its neighbours that name the same. */
  readonly section?: string;
  /** The entry is shown, checked and sent only while this holds. */
  readonly when?: Hook<boolean, T>;
}

/** One field of a form: what it asks for, and how its value is kept. */
export interface FormField<T = Values> extends Placed<T> {
  /** A translation key. */
  readonly label: string;
  /** The control's label, where that follows the form. */
  readonly relabel?: Hook<string | undefined, T>;
  readonly control: ControlKind | LazyControl;
  /** What a lazy control needs to know besides. */
  readonly inputs?: Values;
  /** A lazy control that stands on view pages too, locked, in place of the value as a text. */
  readonly readsItself?: boolean;
  /** What the record's core says of the field. */
  readonly spec?: FieldSpec;
  /** Takes a whole row. */
  readonly wide?: boolean;
  readonly required?: Following<boolean, T>;
  /** Bounds of a number or a date; of a text, the fewest and most characters. */
  readonly min?: Following<DateValue, T>;
  readonly max?: Following<DateValue, T>;
  /**
   * Whether a number may have decimals. It is then typed as amounts are, except for the degrees of a place, which
   * everybody writes with a 'point'.
   */
  readonly decimals?: boolean | 'point';
  /** A rule whose message stands at the control. */
  readonly check?: FormRule<T>;
  /** The message of `check` shows as soon as it holds, not only on submit. */
  readonly checksAtOnce?: boolean;
  /** The pattern in which a day is typed; the person's own when there is none. */
  readonly pattern?: Hook<string | undefined, T>;
  /** The description of the time zone in which a date and time is entered; the person's own when there is none. */
  readonly zone?: Hook<string | undefined, T>;
  readonly options?: Following<Options | Promise<Options>, T>;
  /** What to do first, while there is nothing to choose from, or while a table of lines is locked. */
  readonly missing?: Following<string, T>;
  /** Brings more options for what is being typed. */
  readonly find?: (text: string, context: FormContext<T>) => Promise<Options>;
  /** Of a search whose choice overwrites other values: leaving it with a matching text chooses nothing. */
  readonly picksOnly?: boolean;
  /** The ids of options that are not offered, as something beside the record has them and only one may. */
  readonly inUse?: Hook<readonly OptionId[], T>;
  /** Narrows the options of a `reference()` beyond its cascade. */
  readonly query?: Hook<readonly QueryPart[], T>;
  /** The value follows from others, or from a request. Such a field is locked, unless it says `locked: false`. */
  readonly derive?: Hook<unknown, T>;
  /** `options` and `derive` are asked again when one of these fields changes. */
  readonly dependsOn?: readonly FieldName<T>[];
  /** Fields that are emptied when the person changes this one. */
  readonly clears?: readonly FieldName<T>[];
  /** Further values to set when the person changes this field, or `pick` fills it. */
  readonly changed?: Hook<Changes<T> | undefined | Promise<Changes<T> | undefined>, T>;
  /** The option that an empty field starts with, by its place; 'me' is the signed-in person, if they are on offer. */
  readonly pick?: number | 'me';
  /** Shown, but not to be changed. */
  readonly locked?: Following<boolean, T>;
  /** `true`: also while locked or hidden. `false`: never. A hook: these fields in its place. */
  readonly send?: boolean | Hook<object, T>;
  /** Lookups are stored as such and other options by their id, when nothing is said. */
  readonly store?: StoreAs;
  /** What a stored choice is called until its options are there, where they say more than its own name. */
  readonly nameOf?: (stored: never) => string;
  readonly view?: ViewField<T>;
  /** The kinds and the size, in bytes, of files that are taken. */
  readonly accept?: FileTypes;
  readonly maxSize?: number;
  /** Where the record keeps the stored file's name; the field itself keeps its folder. */
  readonly fileName?: string;
  /** The id of the element that names the chosen file. A picture shows its name only when this is given. */
  readonly nameId?: string;
  /** The field whose text names the record, for the initials in place of a picture. */
  readonly subject?: string;
  readonly frame?: CropFrame;
}

/** A text to read among the controls: what the hook gives, or the value of the field's name. */
export const shown = <T = Values>(label: string, text?: Hook<string | undefined, T>) =>
  ({ label, control: 'shown', ...(text && { view: { text } }) }) as const;
