import type { Observable } from 'rxjs';
import type { TrackView } from '../../../domain/constants/track-views.ts';
import type { displayViewsEnum } from '../../../domain/constants/vocabulary.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { FieldPath } from '../../../domain/records/fields.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import type { EntryTone } from '../calendar/calendar-entry.ts';
import type { Values } from '../forms/form-field.ts';
import type { PageContext, Right } from '../kinds/kind.ts';
import type { ShownCell } from '../table/list-row.ts';
import type { ListColumns } from './list-columns.ts';
import type { ListFilters } from './list-filters.ts';

type DisplayView = keyof typeof displayViewsEnum;

/** What the hooks of a list get. They run where `inject()` works, also for the list's `ListState`. */
export interface ListContext<T> extends PageContext<T> {
  /** The open tab's name. */
  readonly tab?: string;
  /** The values of the list's own filters. */
  readonly values: Values;
  readonly ticked: readonly T[];
  /** The list's request; only `fetch` gets its page too. */
  readonly query: readonly QueryPart[];
}

/** A part of the list; its label shows how many records it has. */
export interface ListTab<T> {
  readonly label: string;
  /** One of the core's `tabs`, unless the tab has a query of its own. */
  readonly name?: string;
  readonly query?: readonly QueryPart[];
  readonly when?: (context: PageContext<T>) => boolean;
  /** Shown with its count, but not to be opened. */
  readonly disabled?: (context: PageContext<T>) => boolean;
  readonly columns?: ListColumns;
  /** Its figure, where the parent keeps one. The server is then asked for no tab's count. */
  readonly count?: (context: PageContext<T>) => number;
}

/** Something that the list as a whole offers: a button in the header, the floating button on phones. */
export interface HeaderAction<T> {
  readonly label: string;
  /** Of the free solid set, without "fa-". */
  readonly icon: string;
  /** The right of the action's name when none is given. */
  readonly right?: Right<T>;
  /** Warns while no row is ticked, with this text if it is one, and clears the ticks when done. */
  readonly needsTicks?: true | string;
  readonly toast?: string;
  readonly go?: (context: ListContext<T>) => string;
  /** The list shows what it wrote; a result of `false` means that the person cancelled. */
  readonly run?: (context: ListContext<T>) => unknown;
}

/** The month view of a list whose core has a `period`. */
export interface CalendarDeclaration<T> {
  /** In place of the list's filters. */
  readonly filters?: ListFilters<T>;
  /** The record's display field when not given. */
  readonly title?: (record: T, context: PageContext<T>) => string;
  readonly tone?: (record: T) => EntryTone | undefined;
  /** The period ends when something is due. */
  readonly endsDue?: boolean;
  /** A tap on an entry; like a tap on its row when not given. */
  readonly open?: (record: T, context: ListContext<T>) => unknown;
  /** A tap on a day, given as "2027-03-01". */
  readonly day?: (day: string, context: ListContext<T>) => unknown;
}

type MaybeLater<Value> = Value | undefined | Promise<Value | undefined>;

export interface ListDeclaration<T> {
  /** The page's title, where "All" and the kind's title would be wrong. */
  readonly title?: (context: PageContext<T>) => string | undefined;
  readonly columns: ListColumns;
  /** What a column shows instead of the record's value, by the column's field; nothing leaves the value. */
  readonly cells?: Readonly<Record<string, (record: T, context: PageContext<T>) => MaybeLater<string | ShownCell>>>;
  /** A phone row's lines, each a path or several; the name and the next four columns when not given. */
  readonly lines?: readonly (FieldPath<T> | readonly FieldPath<T>[])[];
  /**
   * Where all rows are one's own, this name says nothing: phone rows leave it out, and in tables the next of the `lines`
   * leads to the record in its place.
   */
  readonly own?: { readonly name: FieldPath<T>; readonly when: (record: T) => boolean | Promise<boolean> };
  /** Rows a page, in place of the person's preference. */
  readonly pageSize?: number;
  /** Phone lines wrap instead of being cut off. */
  readonly wraps?: boolean;
  /**
   * Folder and name of the picture on phone rows and cards. A record without one shows the initials of its display
   * field, or of a cell named `imageName`.
   */
  readonly picture?: (record: T) => string | undefined;
  /** What people must know of the list's actions, above its rows. */
  readonly note?: string;
  /** The text that tells what to do while the list has no records yet. */
  readonly empty?: string | ((context: PageContext<T>) => string);
  /** Shows the enterprise's logo above that text. */
  readonly emptyLogo?: boolean;
  readonly track?: TrackView;
  readonly create?: Right<T>;
  readonly header?: Readonly<Record<string, HeaderAction<T>>>;
  /** Shows the core's tiles, titled "COMMON_TOTALS." and their names, to those with the STATS right. */
  readonly tiles?: Right<T>;
  readonly tabs?: readonly ListTab<T>[];
  /** The name of the tab that the list opens with; the first when there is none. */
  readonly startTab?: (context: PageContext<T>) => string | undefined;
  readonly filters?: ListFilters<T>;
  /** Rows have boxes to tick. */
  readonly ticks?: boolean;
  readonly calendar?: CalendarDeclaration<T>;
  /** The view that the page opens in, when it is not the menu entry's. */
  readonly startView?: (context: PageContext<T>) => Promise<DisplayView | undefined>;
  /** Fields whose text leads to the record's view. */
  readonly links?: readonly FieldPath<T>[];
  /** Where `links` lead when that is not the kind's own view page. */
  readonly linkTo?: (record: T, context: PageContext<T>) => string | Promise<string>;
  /** What the rules of row actions know the list by; the page's name when not given. */
  readonly rowPage?: string;
  readonly sortAs?: Readonly<Record<string, string>>;
  /** More of the list's request. */
  readonly query?: (context: Omit<ListContext<T>, 'query'>) => readonly QueryPart[];
  /** Emits when the records have changed elsewhere; the list then reads again. */
  readonly live?: (context: PageContext<T>) => Observable<unknown>;
  /** Leaves the enterprise out of the request. */
  readonly allEnterprises?: boolean;
  /** Reads in place of the collection's list: one page, or all records for the list to search, sort and page. */
  readonly fetch?: (context: ListContext<T>, force: boolean) => Promise<ListReply<T> | readonly T[]>;
}
