import type { LookupType } from '../constants/lookup-types.ts';
import { LARGEST_AMOUNT } from './amounts.ts';
import type { LookupRef } from './references.ts';
import type { Condition, Rule } from './rules.ts';

interface Common {
  /**
   * Must hold a value when the record is made, and can't be emptied later. A condition on the record is followed by the
   * form while it is filled in, and by the server.
   */
  readonly required?: boolean | Condition<never>;
  /** Only the server writes it: what a request says of it is ignored. */
  readonly owned?: true;
  /**
   * Keeps what it held when the record was made: forms lock it from then on. The server refuses a change, or ignores it
   * with 'kept'.
   */
  readonly fixed?: true | 'kept';
}
/** The values that a field offers, each with its text or the key of one. The field takes no others. */
export type Choices = Readonly<Record<string, string>>;
interface TextSpec extends Common {
  readonly kind: 'text';
  readonly options?: Choices;
  readonly min?: number;
  readonly max?: number;
  readonly format?: 'email' | 'url' | 'digits' | 'color' | 'phone';
  /** Blanks at its ends count, as before a unit. */
  readonly spaced?: true;
  /** The group of the app's texts that has the platform's own values in other languages. */
  readonly texts?: string;
  /** Of a phone number: the code of its country stands in a field of its own. */
  readonly local?: boolean;
}
interface NumberSpec extends Common {
  readonly kind: 'number';
  readonly options?: Choices;
  readonly min?: number;
  readonly max?: number;
  /** Takes fractions; others are counts. Everybody writes the degrees of a place with a 'point'. */
  readonly decimals?: boolean | 'point';
  readonly format?: 'amount';
  /** The amounts, at a path through lines, whose sum forms propose. People may overwrite it, such as by a discount. */
  readonly sums?: string;
}
interface FlagSpec extends Common {
  readonly kind: 'flag';
  /** The value of a record that was made without one. */
  readonly start?: boolean;
}
interface DateSpec extends Common {
  readonly kind: 'date' | 'datetime';
}
export interface LookupSpec<Many extends boolean = boolean> extends Common {
  readonly kind: 'lookup';
  readonly type: LookupType | (string & {});
  readonly many?: Many;
}
export interface ReferenceSpec<Flat extends boolean = boolean, Many extends boolean = boolean> extends Common {
  readonly kind: 'reference';
  /** The collection of the record that the field names. */
  readonly to: string;
  /** A view over that collection, when only its records can be named. */
  readonly view?: string;
  readonly many?: Many;
  /** The key of the id in the stored object; `_id` when not given. */
  readonly id?: string;
  /** The field holds the id itself, and the copies stand beside it. */
  readonly flat?: Flat;
  /** What the server copies from the named record: field names, or paths under the keys to store them by. */
  readonly copy?: readonly string[] | Readonly<Record<string, string>>;
  /** The copies that name the record on a page; the first one when not given. */
  readonly shown?: readonly string[];
  /** What stands between those; a blank when not given. */
  readonly separator?: string;
  /** The group of the app's texts that has the records' names in other languages. */
  readonly texts?: string;
  /** The copy by which the record is found when a body or a workbook gives no id. */
  readonly by?: string;
  /** Copies stay as they were at the time of the choice instead of following the named record. */
  readonly frozen?: boolean;
  /** A cascade: paths of the named record, each with the path of this record whose value it must have. */
  readonly within?: Readonly<Record<string, string>>;
  /** With `false` the cascade only narrows what is offered, and an earlier choice stays valid. */
  readonly strict?: boolean;
  /** The named record may belong to any enterprise in which the caller may act. */
  readonly anyEnterprise?: boolean;
}
export type FieldSpecs = { readonly [path: string]: FieldSpec | undefined };
export interface LinesSpec<L = never> extends Omit<Common, 'owned'> {
  readonly kind: 'lines';
  /** A line keeps these fields and no others. */
  readonly fields: FieldSpecs;
  /** The fewest and the most lines. */
  readonly min?: number;
  readonly max?: number;
  /** Paths whose values, taken together, no two lines may share. */
  readonly unique?: readonly string[];
  /** Only such lines are compared: not those that are over. */
  readonly uniqueWhile?: (line: L) => boolean;
  /** Lines are known by a field of their own, so the server gives them no `_id`. */
  readonly withoutIds?: true;
  /** The flags that mark the primary line, of which there is one at most. */
  readonly primary?: readonly string[];
  /** Numbers that each new line gets as the next one, so that no two lines have the same. */
  readonly numbered?: readonly string[];
  /** What only the server writes: the whole table, or these fields of its lines. */
  readonly owned?: true | readonly string[];
  /** The key under which forms send the ids of the stored lines that were removed. */
  readonly removed?: string;
  /** Asked once the line's own fields are valid. */
  readonly rules?: readonly Rule<L, L>[];
  /** Asked of the line as it is stored. */
  readonly canEdit?: (line: L) => boolean;
  readonly canRemove?: (line: L) => boolean;
}
/** A field of a record, or a dotted path that starts at one. */
export type FieldPath<T> = (keyof T & string) | `${keyof T & string}.${string}`;
type Within<V> = NonNullable<V> extends readonly (infer Entry)[] ? Entry : NonNullable<V>;
type MembersOf<T> = {
  [field in keyof T & string]: keyof Within<T[field]> & string extends infer Member extends string
    ? `${field}.${Member}`
    : never;
}[keyof T & string];
type DeepMembersOf<T> = {
  [field in keyof T & string]: MembersOf<Within<T[field]>> extends infer Member extends string
    ? `${field}.${Member}`
    : never;
}[keyof T & string];
type ValueAt<T, Path> = Path extends keyof T
  ? T[Path]
  : Path extends `${infer Field extends keyof T & string}.${infer Rest}`
    ? ValueAt<Within<T[Field]>, Rest>
    : unknown;
/** A kind of field for each path, which must suit the type of the value there. */
export type SpecsOf<T> = {
  readonly [path in (keyof T & string) | MembersOf<T> | DeepMembersOf<T>]?: SpecFor<ValueAt<T, path>>;
};
interface LinesOf<L> extends Omit<LinesSpec<L>, 'kind'> {
  readonly fields: SpecsOf<L>;
  readonly unique?: readonly FieldPath<L>[];
  readonly primary?: readonly (keyof L & string)[];
  readonly numbered?: readonly (keyof L & string)[];
  readonly owned?: true | readonly (keyof L & string)[];
}
/** Why a JSON file is refused: the code of a text in VALIDATION_MESSAGES, and the value that goes into it. */
export interface JsonFault {
  readonly code: number;
  readonly value?: string | number;
}
interface FileSpec extends Common {
  readonly kind: 'image' | 'file';
  /** The multipart part that carries the file. */
  readonly part: string;
  /** Where the record keeps the file's name; the field itself keeps its folder. Of several: where each entry keeps it. */
  readonly name: string;
  /** Lies among the assets, where everybody who knows its name gets it. Otherwise it follows its record's rights. */
  readonly public?: boolean;
  /** Takes files of unknown kinds too. They are stored as ".bin", which browsers only download. */
  readonly anyKind?: boolean;
  /** Takes nothing but JSON in which this finds no fault. */
  readonly json?: (content: unknown) => JsonFault | undefined;
  /** In bytes; the server's own limit holds when none is given. */
  readonly largest?: number;
  /** The field is a list of files, and each entry keeps its folder under `folder`. */
  readonly many?: { readonly folder: string; readonly most: number };
}
type OneFile = FileSpec & { readonly many?: undefined };
type SeveralFiles = FileSpec & Required<Pick<FileSpec, 'many'>>;
type FileOptions = Pick<FileSpec, 'required' | 'owned' | 'public' | 'anyKind' | 'largest' | 'json'>;
type FilesOptions = FileOptions & { readonly folder?: string; readonly name?: string; readonly most?: number };

/** An entry of `images()` and `files()`, unless these name its first two members otherwise. */
export interface StoredFile {
  file_path: string;
  file_name: string;
  /** As it was called on the sender's device. */
  original_name: string;
  size: number;
}

interface SecretSpec extends Common {
  readonly kind: 'secret';
  readonly max?: number;
}
type OtherKind = 'richtext' | 'translations' | 'object' | 'list' | 'json';
interface OtherSpec<Kind extends OtherKind = OtherKind> extends Common {
  readonly kind: Kind;
  /** Sent for the collection's hooks, and not stored. */
  readonly unstored?: true;
  /** The collection whose records the entries of a list name, where the server's own code checks them. */
  readonly of?: string;
  /** What each entry carries of that record. */
  readonly carries?: readonly string[];
  /** The path by which the entries of a list are known, where they have no id of their own. */
  readonly knownBy?: string;
  /** The entries of a list are chosen one by one, and their order means nothing. */
  readonly isChoice?: true;
}

export type FieldSpec =
  | TextSpec
  | NumberSpec
  | FlagSpec
  | DateSpec
  | LookupSpec
  | ReferenceSpec
  | LinesSpec
  | FileSpec
  | SecretSpec
  | OtherSpec;

type Any = OtherSpec<'json'>;
/** `entry` has no value: it only carries the type. */
type LinesLike<L> = LinesSpec & { readonly entry?: L };
/** The fields that can hold a value of this type. */
type SpecFor<V> = unknown extends V
  ? FieldSpec
  : V extends null | undefined
    ? never
    : V extends string
      ? TextSpec | DateSpec | OneFile | SecretSpec | OtherSpec<'richtext'> | Any
      : V extends number
        ? NumberSpec | ReferenceSpec<true> | Any
        : V extends boolean
          ? FlagSpec | Any
          : V extends readonly (infer L)[]
            ? ListFor<L>
            : V extends { lookup_id: number }
              ? LookupSpec<false> | OtherSpec<'object'> | Any
              : ReferenceSpec<false, false> | OtherSpec<'object'> | Any;
type ListFor<L> =
  | OtherSpec<'list'>
  | Any
  | (L extends object ? LinesLike<Partial<L>> : never)
  | (L extends { lookup_id: number }
      ? LookupSpec<true>
      : L extends object
        ? SeveralFiles | ReferenceSpec<boolean, true>
        : never)
  | (L extends { language: object } ? OtherSpec<'translations'> : never);

type ValueOf<Spec> = Spec extends TextSpec | DateSpec | SecretSpec | OtherSpec<'richtext'>
  ? string
  : Spec extends NumberSpec | ReferenceSpec<true>
    ? number
    : Spec extends FlagSpec
      ? boolean
      : Spec extends LookupSpec<false>
        ? LookupRef
        : Spec extends OtherSpec<'list'>
          ? unknown[]
          : unknown;
/** What these fields hold once they are checked. A flag is always there. */
export type ValuesOf<Specs> = {
  readonly [
    path in keyof Specs as path extends `${string}.${string}` ? never : Specs[path] extends FlagSpec ? path : never
  ]: boolean;
} & {
  readonly [
    path in keyof Specs as path extends `${infer Field}.${string}` ? Field : path
  ]?: path extends `${string}.${infer Member}`
    ? { readonly [member in Member]?: ValueOf<Specs[path]> }
    : ValueOf<Specs[path]>;
};

type Rest<S> = Omit<S, 'kind'>;

export const text = (spec: Rest<TextSpec> = {}): TextSpec => ({ kind: 'text', ...spec });
export const digits = (spec: Rest<TextSpec> = {}): TextSpec => ({ kind: 'text', format: 'digits', ...spec });
/** A phone number, kept without what people put between its digits. */
export const phone = (spec: Common & Pick<TextSpec, 'local'> = {}): TextSpec => ({
  kind: 'text',
  format: 'phone',
  max: 40,
  ...spec,
});
/** A hex code such as "#1a73e8", with 3, 6 or 8 digits. */
export const color = (spec: Common = {}): TextSpec => ({ kind: 'text', format: 'color', ...spec });
export const isColor = (text: string): boolean => /^#([\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.test(text);
/** A whole number, unless it says `decimals`. */
export const number = (spec: Rest<NumberSpec> = {}): NumberSpec => ({ kind: 'number', ...spec });
/** Money, kept to three decimals; not negative unless `min` says so. */
export const amount = (spec: Omit<NumberSpec, 'kind' | 'format'> = {}): NumberSpec =>
  number({ format: 'amount', decimals: true, min: 0, max: LARGEST_AMOUNT, ...spec });
export const flag = (start?: boolean, spec: Common = {}): FlagSpec => ({ kind: 'flag', start, ...spec });
export const date = (spec: Common = {}): DateSpec => ({ kind: 'date', ...spec });
export const datetime = (spec: Common = {}): DateSpec => ({ kind: 'datetime', ...spec });
export const lookup = <Many extends boolean = false>(
  type: LookupSpec['type'],
  spec: Omit<LookupSpec<Many>, 'kind' | 'type'> = {},
): LookupSpec<NoInfer<Many>> => ({
  kind: 'lookup',
  type,
  ...spec,
});
export const reference = <Flat extends boolean = false, Many extends boolean = false>(
  to: string,
  spec: Omit<ReferenceSpec<Flat, Many>, 'kind' | 'to'> = {},
): ReferenceSpec<NoInfer<Flat>, NoInfer<Many>> => ({
  kind: 'reference',
  to,
  ...spec,
});
/** A member of the record's enterprise. */
export const person = <Flat extends boolean = false, Many extends boolean = false>(
  spec: Omit<ReferenceSpec<Flat, Many>, 'kind' | 'to'> = {},
): ReferenceSpec<NoInfer<Flat>, NoInfer<Many>> =>
  reference('userprofiles', {
    id: 'user_profile_id',
    copy: ['f_name', 'l_name'],
    shown: ['f_name', 'l_name'],
    ...spec,
  });
/** A table inside the record. It is sent whole; the server gives each line an `_id`. */
export const lines = <L extends object = Record<string, unknown>>(spec: LinesOf<NoInfer<L>>): LinesLike<L> => ({
  kind: 'lines',
  ...spec,
});
export const image = (part: string, name: string, spec: FileOptions = {}): OneFile => ({
  kind: 'image',
  part,
  name,
  ...spec,
});
export const file = (part: string, name: string, spec: FileOptions = {}): OneFile => ({
  kind: 'file',
  part,
  name,
  ...spec,
});
const several =
  (kind: FileSpec['kind']) =>
  (
    part: string,
    { folder = 'file_path', name = 'file_name', most = 20, ...spec }: FilesOptions = {},
  ): SeveralFiles => ({
    kind,
    part,
    name,
    many: { folder, most },
    ...spec,
  });
export const images = several('image');
export const files = several('file');
/** Markup that people write; the server keeps only harmless tags. */
export const richText = (spec: Common = {}): OtherSpec<'richtext'> => ({ kind: 'richtext', ...spec });
/** Can be written, never read: replies say only whether it is set, and a blank one keeps what is stored. */
export const secret = (spec: Rest<SecretSpec> = {}): SecretSpec => ({ kind: 'secret', ...spec });
/** What replies hold in place of a stored secret. */
export const SECRET_IS_SET = 'set';
export const translations = (spec: Common = {}): OtherSpec<'translations'> => ({ kind: 'translations', ...spec });
/** It keeps the members that are declared by their dotted paths, or any where none are. */
export const object = (spec: Common = {}): OtherSpec<'object'> => ({ kind: 'object', ...spec });
/** What only the hooks of the collection read from a request: a password, a choice. */
export const unstored = (): OtherSpec<'json'> => ({ kind: 'json', unstored: true });
/** Anything, for what the collection's own code checks. */
export const json = (spec: Common = {}): OtherSpec<'json'> => ({ kind: 'json', ...spec });
/** Fields that an action passes on to a record, which checks them itself. */
export const passedOn = (names: Iterable<string>): Readonly<Record<string, OtherSpec<'json'>>> =>
  Object.fromEntries([...names].map((name) => [name, json()]));
export const list = (spec: Rest<OtherSpec> = {}): OtherSpec<'list'> => ({ kind: 'list', ...spec });
