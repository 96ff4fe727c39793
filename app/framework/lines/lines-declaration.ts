import type { LinesSpec } from '../../../domain/records/fields.ts';
import type { Changes, FieldName, Following, FormContext, FormRule, Hook } from '../forms/form-context.ts';
import type { KindFields } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';
import type { Check } from '../forms/form-store.ts';

export type LineAction = 'ADD' | 'EDIT' | 'DELETE' | 'VIEW';

/** The element ids by which a dialog and its buttons are known. */
export interface LineDialogIds {
  readonly dialog?: string;
  readonly submit?: string;
  readonly cancel?: string;
}

/** The page that a line leads to. */
export interface LineLink<L, Column = FieldName<L>> {
  /** The column whose text is the link; on phones the link is an entry of the line's sheet, with this label. */
  readonly column: Column;
  readonly label: string | ((line: L) => string);
  /** Nothing where the person may not go there. */
  readonly to: (line: L) => string | undefined;
  readonly id?: (line: L) => string;
}

export interface LinePicture {
  /** A folder and a name below the asset base, or a file that was picked; without either, the name's initials show. */
  readonly picture?: string | Blob;
  readonly name: string;
}

/** A further button on each line, while the table is edited. */
export interface LineButton<L> {
  readonly label: (line: L) => string;
  readonly icon: (line: L) => string;
  /** The lines afterwards; nothing leaves them as they are. */
  readonly run: (lines: readonly L[], place: number) => Promise<readonly L[] | undefined>;
}

/**
 * How the lines `L` of a record `T` are shown and edited. What a line must be stands in the core's `lines()`. Hooks run
 * where `inject()` works.
 */
export interface LinesDeclaration<L = Values, T = Values> {
  /** The table's heading. */
  readonly label: string;
  /** What one line is called, for the titles of dialogs. */
  readonly name?: string;
  /** What a line must be, where the table is no field of a kind whose core says it. */
  readonly core?: LinesSpec;
  /**
   * As in a kind: mode `create` is a new line, `edit` an existing one, `view` the table. In their hooks `values` is the
   * line and `parent` the record as it is being filled in.
   */
  readonly fields: KindFields<L>;
  /** The fields that the table shows; all that are `in` the view, when not given. */
  readonly columns?: Following<readonly FieldName<L>[], T>;
  /** The fields that a line shows on a phone; the columns, when not given. A hook words the columns' texts itself. */
  readonly phone?: readonly FieldName<L>[] | ((text: (field: FieldName<L>) => string) => readonly string[]);
  /** A flag among the columns that is switched right in the table. */
  readonly switches?: FieldName<L>;
  readonly link?: LineLink<L>;
  /** Asked before another line takes the place of the primary one, where the core has `primary` flags. */
  readonly primary?: string;
  /** Stands at the start of each line. */
  readonly picture?: (line: L) => LinePicture;
  /** With `false` lines are only added and removed. */
  readonly editable?: boolean;
  /** Where lines are only read, those with the same key are listed once. */
  readonly listedOnce?: (line: L) => string;
  /** Amounts that are added up below the table. */
  readonly totals?: readonly FieldName<L>[];
  /** A table of more than one page gets a search box. */
  readonly searchable?: boolean;
  /** The table is closed at first, and its heading opens it. */
  readonly folded?: boolean;
  /** On phones a tap on a line offers what can be done with it, instead of opening it. */
  readonly sheet?: boolean;

  /** Whether the person may do this with any line. */
  readonly may?: (action: LineAction) => boolean;
  /** The values of a new line. */
  readonly start?: Hook<Changes<L>, T>;
  /** Changes a line's values as its dialog opens again. */
  readonly reopened?: (line: L, context: FormContext<T>, action: LineAction) => Partial<L>;
  /** Such a line opens to be read only. */
  readonly isReadOnly?: (line: L, context: FormContext<T>) => boolean;
  /** A table inside a line, whose changes stay even when the line's dialog is cancelled. */
  readonly editedInPlace?: string;
  /** Asked before a line is removed, in place of the dialog that shows it. */
  readonly removeQuestion?: string;

  /** No line is added while there are so many; the core's `max` when not given. */
  readonly most?: Hook<number, T>;
  readonly order?: readonly Check<L>[];
  /** Asked in the dialog before the core's rules. They find the other lines in `parent`. */
  readonly rules?: readonly FormRule<L>[];
  /** With `false` a changed line may equal another one in what the core calls `unique`. */
  readonly sameOnEdit?: boolean;
  /** The message about two lines that are equal in that. */
  readonly duplicate?: string;
  /** Shown below the table while there are fewer lines than the core asks for. */
  readonly tooFew?: string;

  /** May change the other lines when one is added. */
  readonly onAdd?: (others: readonly L[], added: L) => readonly L[];
  /** What a line becomes that was filled in; `before` is what a changed one was. */
  readonly becomes?: (line: L, before?: L) => L;
  /** The order that the lines are put in whenever one is added or changed. */
  readonly sortBy?: (a: L, b: L) => number;
  /** A further button on each line. */
  readonly action?: LineButton<L>;
  /** What follows when a dialog's line was added or changed; `before` is what a changed one was. */
  readonly taken?: (line: L, context: FormContext<T>, before?: L) => unknown;
  /** What follows the removal of a line. With `true` the form is submitted. */
  readonly removed?: (line: L, context: FormContext<T>) => boolean | void | Promise<boolean>;

  /** A class that is set on the body while a dialog is open. */
  readonly bodyClass?: string;
  /** Those who only look at the table can open a line when there is one for VIEW. */
  readonly ids?: { readonly [action in LineAction]?: LineDialogIds };
}

/** The entry of a kind's `fields` for a `lines()` field. */
export const lineTable = <L, T = Values>(table: LinesDeclaration<L, T>) =>
  ({ label: table.label, control: 'lines', inputs: { table }, readsItself: true, wide: true }) as const;
