import type { ColumnDefinition } from '../columns/column-definition.ts';
import type { FormPlace, FormRule } from '../forms/form-context.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import type { Check } from '../forms/form-store.ts';

export type LineAction = 'ADD' | 'EDIT' | 'DELETE' | 'VIEW';

/** Of all entries only one can be the primary one; its row comes first. */
export interface PrimaryRule<T> {
  /** The dialog's check box. */
  readonly field: string;
  /** Asked before another entry takes the place of the primary one. */
  readonly question: string;
  readonly is: (entry: T) => boolean;
  readonly without: (entry: T) => T;
}

/** The element ids by which a dialog and its buttons are known. */
export interface LineDialogIds {
  readonly dialog?: string;
  readonly submit?: string;
  readonly cancel?: string;
}

/** The page that an entry leads to. */
export interface LineLink<T, Column = string> {
  /** The column whose text is the link; on phones the link is an entry of the line's sheet, with this label. */
  readonly column: Column;
  readonly label: string | ((entry: T) => string);
  /** Nothing where the person may not go there. */
  readonly to: (entry: T) => string | undefined;
  readonly id?: (entry: T) => string;
}

export interface LinePicture {
  /** A folder and a name below the asset base, or a file that was picked; without either, the name's initials show. */
  readonly picture?: string | Blob;
  readonly name: string;
}

/** A further button on each entry, while the list is edited. */
export interface EntryAction<T> {
  readonly label: (entry: T) => string;
  readonly icon: (entry: T) => string;
  /** The list afterwards; nothing leaves it as it is. */
  readonly run: (entries: readonly T[], place: number) => Promise<readonly T[] | undefined>;
}

/** A list inside a record that is edited in dialogs and travels with the record. */
export interface LineTable<T extends object> {
  /** What one entry is called, for the titles of dialogs. */
  readonly name?: string;
  readonly columns: readonly ColumnDefinition[];
  /** An entry on a phone: labels with the fields whose values follow them, or finished texts. */
  readonly phone: readonly (readonly [label: string, field: string])[] | ((row: T & Values) => readonly string[]);
  /** What rows show beside the entry's own fields. */
  readonly row?: (entry: T) => Values;
  /** The column that is a switch, and the entry's flag that it sets. */
  readonly switches?: { readonly column: string; readonly flag: string };
  /** A last row, by the columns' fields. */
  readonly totals?: (entries: readonly T[]) => Values | undefined;

  readonly fields: readonly FormField[] | ((action: LineAction) => readonly FormField[]);
  /** What the fields' hooks know besides the entry. */
  readonly place?: () => Partial<FormPlace>;
  /** A table inside an entry, whose changes stay even when the entry's dialog is cancelled. */
  readonly editedInPlace?: string;
  /** Fields that an entry keeps once it is there. */
  readonly lockedOnEdit?: readonly string[];
  /** What is asked first when an entry is taken, in this order. */
  readonly order?: (action: LineAction) => readonly Check[] | undefined;
  readonly rules?: readonly FormRule[];
  /** What a dialog starts with; a copy of the entry when not given. */
  readonly values?: (entry: T | undefined, action: LineAction) => Values;
  /** The entry that the dialog's values make; the values themselves when not given. */
  readonly entry?: (values: Values) => T;

  /** Two entries that can't be in one list. */
  readonly same?: (a: T, b: T) => boolean;
  /** Asks that also when an entry is changed. */
  readonly sameOnEdit?: boolean;
  readonly duplicate?: string;
  readonly primary?: PrimaryRule<T>;
  /** The field that counts the entries from 1. */
  readonly number?: string;

  readonly most?: number;
  /** A list of more than one page gets a search box. */
  readonly searchable?: boolean;
  /** The list is closed at first, and its title opens it. */
  readonly folded?: boolean;
  /** Asked before an entry is removed, in place of the dialog that shows it. */
  readonly removeQuestion?: string;
  readonly canEdit?: (entry: T) => boolean;
  /** Such an entry opens to be read only. */
  readonly isReadOnly?: (entry: T) => boolean;
  readonly canRemove?: (entry: T) => boolean;

  /** Whether the person may do this with any entry. */
  readonly may?: (action: LineAction) => boolean;
  readonly link?: LineLink<T>;
  readonly picture?: (entry: T) => LinePicture;
  /** On phones a tap on a line offers what can be done with it, instead of opening it. */
  readonly sheet?: boolean;

  /** The order that the entries are put in whenever one is added or changed. */
  readonly sortBy?: { compare(a: T, b: T): number }['compare'];
  /** May change the others when an entry is added. */
  readonly onAdd?: (others: readonly T[], added: T) => readonly T[];
  /** What a changed entry becomes, given what it was. */
  readonly onEdit?: (entry: T, before: T) => T;
  readonly afterChange?: (entries: readonly T[]) => void;
  readonly action?: EntryAction<T>;
  /** `before` is what a changed entry was. */
  readonly afterTake?: (entry: T, before?: T) => void;
  readonly afterRemove?: (entry: T) => void;
  /** A class that is set on the body while a dialog is open. */
  readonly bodyClass?: string;
  /** Those who only look at the list can open an entry when there is one for VIEW. */
  readonly ids?: { readonly [action in LineAction]?: LineDialogIds };
}
