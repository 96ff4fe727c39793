import type { LookupType } from '../constants/lookup-types.ts';

interface Common {
  /** Must hold a value when the record is made, and can't be emptied later. */
  readonly required?: boolean;
}
interface TextSpec extends Common {
  readonly kind: 'text';
  readonly min?: number;
  readonly max?: number;
  readonly format?: 'email' | 'url' | 'digits';
}
interface NumberSpec extends Common {
  readonly kind: 'number';
  readonly min?: number;
  readonly max?: number;
}
interface FlagSpec extends Common {
  readonly kind: 'flag';
  /** The value of a record that was made without one. */
  readonly start?: boolean;
}
interface DateSpec extends Common {
  readonly kind: 'date' | 'datetime';
}
interface LookupSpec extends Common {
  readonly kind: 'lookup';
  readonly type: LookupType | (string & {});
  readonly many?: boolean;
}
interface ReferenceSpec extends Common {
  readonly kind: 'reference';
  /** The collection of the record that the field names. */
  readonly to: string;
  readonly many?: boolean;
}
interface FileSpec extends Common {
  readonly kind: 'image' | 'file';
  /** The multipart part that carries the file. */
  readonly part: string;
  /** Where the record keeps the file's name; the field itself keeps its folder. */
  readonly name: string;
  readonly many?: boolean;
}
interface OtherSpec extends Common {
  readonly kind: 'richtext' | 'secret' | 'translations' | 'object' | 'list';
}

export type FieldSpec =
  | TextSpec
  | NumberSpec
  | FlagSpec
  | DateSpec
  | LookupSpec
  | ReferenceSpec
  | FileSpec
  | OtherSpec;

type Rest<S> = Omit<S, 'kind'>;

export const text = (spec: Rest<TextSpec> = {}): FieldSpec => ({ kind: 'text', ...spec });
export const digits = (spec: Rest<TextSpec> = {}): FieldSpec => ({ kind: 'text', format: 'digits', ...spec });
export const number = (spec: Rest<NumberSpec> = {}): FieldSpec => ({ kind: 'number', ...spec });
export const flag = (start?: boolean): FieldSpec => ({ kind: 'flag', start });
export const date = (spec: Common = {}): FieldSpec => ({ kind: 'date', ...spec });
export const datetime = (spec: Common = {}): FieldSpec => ({ kind: 'datetime', ...spec });
export const lookup = (type: LookupSpec['type'], spec: Omit<LookupSpec, 'kind' | 'type'> = {}): FieldSpec => ({
  kind: 'lookup',
  type,
  ...spec,
});
export const reference = (to: string, spec: Omit<ReferenceSpec, 'kind' | 'to'> = {}): FieldSpec => ({
  kind: 'reference',
  to,
  ...spec,
});
export const image = (part: string, name: string, spec: Common & { many?: boolean } = {}): FieldSpec => ({
  kind: 'image',
  part,
  name,
  ...spec,
});
export const file = (part: string, name: string, spec: Common & { many?: boolean } = {}): FieldSpec => ({
  kind: 'file',
  part,
  name,
  ...spec,
});
/** Markup that people write; the server keeps only harmless tags. */
export const richText = (spec: Common = {}): FieldSpec => ({ kind: 'richtext', ...spec });
/** Can be written, never read: replies say only whether it is set, and a blank one keeps what is stored. */
export const secret = (spec: Common = {}): FieldSpec => ({ kind: 'secret', ...spec });
export const translations = (): FieldSpec => ({ kind: 'translations' });
export const object = (spec: Common = {}): FieldSpec => ({ kind: 'object', ...spec });
export const list = (spec: Common = {}): FieldSpec => ({ kind: 'list', ...spec });
