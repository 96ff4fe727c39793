import type { DateValue } from '../../../domain/dates/date-text.ts';
import type { FileTypes } from '../controls/accepted-file.ts';
import type { Option } from '../controls/option.ts';
import type { FormStore } from './form-store.ts';

/** What a form holds, by field. Names may be dotted paths. */
export type Values = Readonly<Record<string, unknown>>;

export type ControlKind =
  | 'text' | 'email' | 'url' | 'password' | 'textarea'
  /** Digits stay a text, such as a phone number; a number becomes one. */
  | 'digits' | 'number'
  | 'check'
  /** One choice: from a short list, from a long one by typing, or with all in sight. */
  | 'select' | 'search' | 'radio'
  | 'multi'
  | 'date' | 'datetime'
  | 'file' | 'image';

/** How people cut a picture to size: a square, any part of it, or not at all. */
export type CropFrame = 'square' | 'free' | 'none';

/** A fixed value, or one that follows from the form's values. */
export type Following<T> = T | ((values: Values) => T);
export type Options = readonly Option[];

/** How a chosen option becomes the stored value. */
export type StoreAs = 'lookup' | 'id' | 'whole' | ((option: Option) => unknown);

/** One field of a form: what it asks for, and how its value is kept. */
export interface FormField {
  readonly name: string;
  /** A translation key. */
  readonly label: string;
  readonly control: ControlKind;
  readonly required?: Following<boolean>;
  /** Bounds of a number or a date; of a text, the fewest and most signs. */
  readonly min?: Following<DateValue>;
  readonly max?: Following<DateValue>;
  /** Whether a number may have decimals. */
  readonly decimals?: boolean;
  readonly options?: Following<Options | Promise<Options>>;
  /** Brings more options for what is being typed. Like `options`, it runs where `inject()` works. */
  readonly find?: (text: string, values: Values) => Promise<Options>;
  /** The options are asked for again when one of these fields changes. */
  readonly dependsOn?: readonly string[];
  /** Fields that are emptied when the person changes this one. */
  readonly clears?: readonly string[];
  /** What else follows when the person changes this field. */
  readonly changed?: (form: FormStore) => void;
  /** The option that an empty field starts with, by its place. */
  readonly pick?: number;
  /** The field is there only while this holds. */
  readonly when?: (values: Values) => boolean;
  /** Shown, but not to be changed. */
  readonly locked?: Following<boolean>;
  /** Lookups are stored as such and other options by their id, when nothing is said. */
  readonly store?: StoreAs;
  /** The kinds and the size, in bytes, of files that are taken. */
  readonly accept?: FileTypes;
  readonly maxSize?: number;
  /** Where the record keeps the stored file's name; the field itself keeps its folder. */
  readonly fileName?: string;
  /** The field whose text names the record, for the initials in place of a picture. */
  readonly subject?: string;
  readonly frame?: CropFrame;
}

export const follow = <T>(value: Following<T> | undefined, values: Values): T | undefined =>
  typeof value === 'function' ? (value as (values: Values) => T)(values) : value;
