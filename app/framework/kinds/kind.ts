import type { ActivatedRoute, Params } from '@angular/router';
import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { TrackView } from '../../../domain/constants/track-views.ts';
import type { FieldPath, RecordCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import type { ColumnGetter } from '../columns/column-header.ts';
import type { EmbeddedPart } from '../forms/embedded-part.component.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import type { CheckGroup } from '../forms/form-store.ts';
import type { ListRow } from '../table/list-row.ts';
import type { TileSet } from '../tiles/list-stats.ts';

export type Mode = 'create' | 'edit' | 'view';
/** All pages that a kind can have at an address of its own. */
export type PageMode = Mode | 'list' | 'status';

/** Where a page stands: hooks get it, and run where `inject()` works. */
export interface PageContext<T> {
  readonly kind: Kind<T & StoredRecord>;
  readonly route: ActivatedRoute;
  /** The enterprise that the person works in. */
  readonly enterprise: EnterpriseRef;
  /** The default view and the menu entry that the page was opened from. */
  readonly menuQuery: Params;
  readonly me: number;
}

/** A right of the kind's page, a right of another page, or a test of its own. */
export type Right<T> = boolean | RightsField | readonly [PageKind, RightsField] | ((context: PageContext<T>) => boolean);

export interface RowAction<T> {
  /** The right of the same name when none is given. */
  readonly right?: Right<T>;
  /** Only these rows. */
  readonly when?: (row: ListRow & T) => boolean;
  /** The sheet's label; that of the action when none is given. */
  readonly label?: string | ((row: ListRow & T) => string);
  readonly run: (row: ListRow & T, context: PageContext<T>) => unknown;
}

/** An entry of the phone's sheet that is offered under conditions of its own. */
export type SheetAction<T> = Pick<RowAction<T>, 'right' | 'when'>;

export interface ListTab {
  readonly label: string;
  readonly query: readonly QueryPart[];
}

export interface ListDeclaration<T> {
  readonly columns: ColumnGetter;
  readonly track?: TrackView;
  /** Those that every list knows: VIEW, EDIT, DELETE, CHECKBOX to switch a record on and off, STATUS to do so with a reason. */
  readonly actions: readonly ('VIEW' | 'EDIT' | 'DELETE' | 'CHECKBOX' | 'STATUS')[];
  readonly on?: Readonly<Record<string, RowAction<T>>>;
  /** What the phone offers for a row, when it is not what the table offers. */
  readonly phone?: Readonly<Record<string, SheetAction<T>>>;
  readonly create?: Right<T>;
  /** Offers to bring records in from a workbook. */
  readonly importAs?: string;
  readonly tiles?: TileSet;
  readonly tabs?: readonly ListTab[];
  /** What a tap on a row does, when it is not to view the record. */
  readonly open?: (row: ListRow & T, context: PageContext<T>) => unknown;
  /** Fields whose text leads to the record's view. */
  readonly links?: readonly FieldPath<T>[];
  /** What the rules of row actions know the list by; the page's name when not given. */
  readonly rowPage?: string;
  readonly sortAs?: Readonly<Record<string, string>>;
  /** More of the list's request; `false` leaves the enterprise out. */
  readonly query?: (context: PageContext<T>) => readonly QueryPart[];
  readonly allEnterprises?: boolean;
  /** Completes a row for display. */
  readonly row?: (row: ListRow & T, context: PageContext<T>) => void;
  /** Sends more than the new state when a record is switched on or off. */
  readonly switchBody?: (row: ListRow & T) => object;
}

/** A check of the whole form: the key of what is wrong, for the form's error line, or nothing. */
export type FormRule = (values: Values) => string | undefined;

export interface FormDeclaration<T> {
  readonly track?: TrackView;
  /** Names the record in the page's title. */
  readonly title?: (record: T) => string;
  /** Fields and rules in the order in which they are asked; the first that fails stops. All fields, when not given. */
  readonly order?: readonly (string | CheckGroup | FormRule)[];
  /** The fields that are sent; all that are shown, when not given. */
  readonly send?: readonly string[];
  /** What is sent, when more than the fields' values. */
  readonly body?: (values: Values, context: PageContext<T>, record?: T) => object;
  readonly files?: (values: Values) => Readonly<Record<string, Blob | ''>>;
  /** Values of a new record, or further ones of a loaded one. */
  readonly start?: (context: PageContext<T>, record?: T) => Values | Promise<Values>;
  readonly toast?: string;
  /** Leads to the list instead of the previous page. */
  readonly exit?: 'list' | 'previous' | 'stay';
}

export interface ViewField {
  readonly format?: 'lookup' | 'date' | 'datetime' | 'flag' | 'markup' | 'number';
  /** A text, or the translation key of one. */
  readonly text?: (record: never) => string;
}

/**
 * A field of the kind's pages. What the record's core says of it (its kind, whether it is required, its length, the
 * lookup type of its options) makes the form control; the rest stands here.
 */
export interface KindField extends Partial<Omit<FormField, 'name' | 'label'>> {
  readonly label: string;
  readonly in?: readonly Mode[];
  /** Shown, but fixed, in these modes. */
  readonly fixed?: readonly Mode[];
  readonly view?: ViewField;
  /** The heading that the field stands under, with those that name the same. */
  readonly section?: string;
}

/** Fields of the record that a block of controls keeps, such as addresses, preferences or translations. */
export interface KindPart extends EmbeddedPart {
  readonly in?: readonly Mode[];
  /** What the block's value is sent as, when it is more than the field of the part's name. */
  readonly send?: (value: never, mode: Mode) => object;
}

/** Something beside the record's own form, which stores by itself, such as attachments. */
export interface KindBlock {
  readonly in: readonly Mode[];
  readonly title?: string;
  readonly load: () => Promise<unknown>;
  readonly inputs?: Readonly<Record<string, unknown>>;
}

/** How records of the kind are switched on and off with a reason. */
export interface StatusDeclaration {
  readonly statuses: LookupType;
  /** The reasons' lookup types begin like this, and end with "_ACTIVATE" and "_INACTIVATE". */
  readonly reasons: string;
  /** The first reason is chosen from the start. */
  readonly pickFirst?: boolean;
  /** The same toast for both directions. */
  readonly toast?: string;
}

export interface KindDeclaration<T> {
  /** The page whose rights and settings hold; the core's when not given. */
  readonly page?: PageKind;
  readonly title: string;
  /** What the pages of a single record are called, when not like the list. */
  readonly recordTitle?: string;
  /** Where the pages are: the list itself, and below it "create", ":id/edit" and ":id/view". */
  readonly base: string;
  /** Addresses that differ from this. */
  readonly paths?: { readonly [mode in PageMode]?: string };
  /** The word by which kept pages are dropped and changes announced. */
  readonly module?: string;
  readonly fields: { readonly [path in FieldPath<T>]?: KindField };
  readonly list?: ListDeclaration<T>;
  readonly create?: FormDeclaration<T>;
  readonly edit?: FormDeclaration<T>;
  /** The title names the record by its display field when nothing else is said; the hook runs where `inject()` works. */
  readonly view?: { readonly track?: TrackView; readonly title?: (record: T, context: PageContext<T>) => string | Promise<string> };
  readonly status?: StatusDeclaration;
  readonly parts?: { readonly [path in FieldPath<T>]?: KindPart };
  readonly blocks?: Readonly<Record<string, KindBlock>>;
  readonly logAs?: string;
}

export interface Kind<T> extends KindDeclaration<T> {
  readonly core: RecordCore<T & object>;
  readonly page: PageKind;
  readonly module: string;
}

/** A record kind as the app shows it: its list, its forms and its view. */
export const kind = <T extends StoredRecord>(core: RecordCore<T>, declaration: KindDeclaration<T>): Kind<T> => {
  const page = declaration.page ?? core.page;
  if (!page) throw new Error(`${core.path} has no page`);
  return Object.freeze({
    ...declaration,
    core,
    page,
    module: declaration.module ?? page.replaceAll('_', '').toLowerCase(),
  });
};
