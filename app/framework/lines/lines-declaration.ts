import type { Changes, FieldName, Following, FormContext, FormRule, Hook } from '../forms/form-context.ts';
import type { KindField } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';
import type { Check } from '../forms/form-store.ts';
import type { EntryAction, LineLink, LinePicture, LineTable } from './line-table.ts';

/** How the lines `L` of a record `T` are shown. What a line must be stands in the core's `lines()`. */
export interface LinesDeclaration<L = Values, T = Values> extends Pick<
  LineTable<object>,
  | 'name'
  | 'duplicate'
  | 'ids'
  | 'bodyClass'
  | 'searchable'
  | 'folded'
  | 'removeQuestion'
  | 'sameOnEdit'
  | 'may'
  | 'sheet'
  | 'editedInPlace'
> {
  readonly label: string;
  /**
   * As in a kind: mode `create` is a new line, `edit` an existing one, `view` the table. In their hooks `values` is the
   * line and `parent` the record as it is being filled in.
   */
  readonly fields: { readonly [name in FieldName<L>]?: KindField<L> };
  /** The fields that the table shows; all that are `in` the view, when not given. */
  readonly columns?: Following<readonly FieldName<L>[], T>;
  /** The fields that a line shows on a phone; the columns, when not given. A hook words the columns' texts itself. */
  readonly phone?: readonly FieldName<L>[] | ((text: (field: FieldName<L>) => string) => readonly string[]);
  /** A flag among the columns that is switched right in the table. */
  readonly switches?: FieldName<L>;
  /** Its `to`, like `may`, runs where `inject()` works. */
  readonly link?: LineLink<L, FieldName<L>>;
  /** A flag that only one line can have, and what is asked before another line takes it over. */
  readonly primary?: { readonly field: FieldName<L>; readonly question: string };
  /** Stands at the start of each line. */
  readonly picture?: (line: L) => LinePicture;
  /** With `false` lines are only added and removed. */
  readonly editable?: boolean;
  /** Where lines are only read, those with the same key are listed once. */
  readonly listedOnce?: (line: L) => string;
  /** Amounts that are added up below the table. */
  readonly totals?: readonly FieldName<L>[];
  /** Lines are filled in on the page itself instead of in dialogs. */
  readonly inline?: boolean;
  /** The values of a new line. */
  readonly start?: Hook<Changes<L>, T>;
  /** Changes a line's values as its dialog opens again. */
  readonly reopened?: (line: L, context: FormContext<T>) => Partial<L>;
  /** Such a line opens to be read only. */
  readonly isReadOnly?: (line: L, context: FormContext<T>) => boolean;
  /** May change the other lines when one is added. Runs where `inject()` works. */
  readonly onAdd?: (others: readonly L[], added: L) => readonly L[];
  /** The order that the lines are put in whenever one is added or changed. */
  readonly sortBy?: (a: L, b: L) => number;
  /** What a changed line becomes, given what it was. */
  readonly onEdit?: (line: L, before: L) => L;
  /** No line is added while there are so many; the core's `max` when not given. */
  readonly most?: Hook<number, T>;
  readonly order?: readonly Check<L>[];
  /** Asked in the dialog before the core's rules. They find the other lines in `parent`. */
  readonly rules?: readonly FormRule<L>[];
  /** Shown below the table while there are fewer lines than the core asks for. */
  readonly tooFew?: string;
  /** A further button on each line. Its `run` starts where `inject()` works. */
  readonly action?: EntryAction<L>;
  /** What follows when a dialog's line was added or changed; `before` is what a changed one was. */
  readonly taken?: (line: L, context: FormContext<T>, before?: L) => unknown;
  /** What follows the removal of a line. With `true` the form is submitted. */
  readonly removed?: (line: L, context: FormContext<T>) => boolean | Promise<boolean>;
}

/** The entry of a kind's `fields` for a `lines()` field. */
export const lineTable = <L, T = Values>(table: LinesDeclaration<L, T>) =>
  ({ label: table.label, control: 'lines', inputs: { table }, readsItself: true, wide: true }) as const;
