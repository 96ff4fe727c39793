import type { ActivatedRoute, Params } from '@angular/router';
import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { TrackView } from '../../../domain/constants/track-views.ts';
import type { Actor } from '../../../domain/records/actor.ts';
import type { AnyCore, CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { Mode } from '../forms/form-context.ts';
import type { FormDeclaration, FormVariant, KindLayout } from '../forms/form-declaration.ts';
import type { ListDeclaration } from '../lists/list-declaration.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import type { RecordActionTable } from '../actions/record-action.ts';
import type { Parent } from './mount.ts';

/** All pages that a kind can have at an address of its own. */
export type PageMode = Mode | 'list' | 'status';
/** One of those, or the name of a form variant. */
export type PageName = PageMode | (string & {});

/** Where a page stands, and whom the rules of its records are asked about. Hooks get it, and run where `inject()` works. */
export interface PageContext<T> extends Actor {
  readonly kind: Kind<T & StoredRecord>;
  readonly route: ActivatedRoute;
  /** The enterprise that the page acts in: the parent's under a mount, else the selected one. */
  readonly enterprise: EnterpriseRef;
  /** The default view and the menu entry that the page was opened from. */
  readonly menuQuery: Params;
  readonly can: (right: Right<T>) => boolean;
  /** The record of ":parentId", on pages that have one in their address. */
  readonly parent?: StoredRecord;
  readonly parentName: string;
  /** What narrows a list to the parent. */
  readonly parentQuery: readonly QueryPart[];
  /** What a new record gets from the parent. */
  readonly parentValues: object;
  /** The address of another page of this mount. The record gives its id, and its parent's where the page has none. */
  readonly pathTo: (mode: PageName, record?: { readonly _id: number } | null) => string;
}

/** A right of the kind's page, a right of another page, or a test of its own. */
export type Right<T> =
  | boolean
  | RightsField
  | readonly [PageKind, RightsField]
  | ((context: PageContext<T>) => boolean);

/** How records of the kind are switched on and off with a reason. */
export interface StatusDeclaration {
  readonly statuses: LookupType;
  /** The reasons' lookup types begin like this, and end with "_ACTIVATE" and "_INACTIVATE". Without it no reason is asked. */
  readonly reasons?: string;
  /** The first reason is chosen from the start. */
  readonly pickFirst?: boolean;
  /** The same toast for both directions. */
  readonly toast?: string;
  /** The button that leaves the page, when it is not Cancel. */
  readonly cancelLabel?: string;
  /** Where an activation leads, when not back. */
  readonly afterActivation?: string;
  /** For kinds that name the status or the reasons otherwise. */
  readonly body?: (change: Readonly<Record<string, unknown>>) => object;
  /** Runs before the change is sent, where `inject()` works: more of the body, or nothing to call the change off. */
  readonly prepare?: (record: StoredRecord, direction: 'ACTIVATE' | 'INACTIVATE') => Promise<object | undefined>;
}

export interface KindDeclaration<T> {
  /** The page whose rights and settings hold; the core's when not given. */
  readonly page?: PageKind;
  /** The page whose rights hold, where that is not the page of the header and the menu entry. */
  readonly rightsPage?: PageKind;
  readonly title: string;
  /** What the pages of a single record are called, when not like the list. */
  readonly recordTitle?: string;
  /** Where the pages are: the list itself, and below it "create", ":id/edit" and ":id/view". */
  readonly base: string;
  readonly parent?: Parent;
  /** Addresses that differ from this. They may hold ":id", ":parentId" and ":enterpriseId". */
  readonly paths?: { readonly [mode in PageName]?: string };
  /** The key by which cached pages are evicted and changes announced. */
  readonly module?: string;
  readonly fields: KindLayout<T>;
  readonly actions?: RecordActionTable<T>;
  /** The phone's sheet is in the order of its translated texts. */
  readonly sortsSheet?: boolean;
  readonly list?: ListDeclaration<T>;
  readonly create?: FormDeclaration<T>;
  readonly edit?: FormDeclaration<T>;
  /** Further forms over a stored record, each at ":id/" and its name. */
  readonly variants?: Readonly<Record<string, FormVariant<T>>>;
  /** The title names the record by its display field when nothing else is said; the hook runs where `inject()` works. */
  readonly view?: {
    readonly track?: TrackView;
    /** The last word of the page's title, when it is not View. */
    readonly label?: string;
    readonly title?: (record: T, context: PageContext<T>) => string | Promise<string>;
    /** Runs when the record has been read. */
    readonly opened?: (record: T, context: PageContext<T>) => void;
  };
  readonly status?: StatusDeclaration;
  readonly logAs?: string;
}

export interface Kind<T> extends KindDeclaration<T> {
  readonly core: CoreOf<T>;
  readonly page: PageKind;
  readonly module: string;
}
/** A kind whose records' type does not matter here. */
export interface AnyKind extends Pick<Kind<never>, 'base' | 'module' | 'page' | 'title'> {
  readonly core: AnyCore;
}

/** A record kind as the app shows it: its list, its forms and its view. */
export const kind = <T extends StoredRecord>(core: CoreOf<T>, declaration: KindDeclaration<T>): Kind<T> => {
  const page = declaration.page ?? core.page;
  if (!page) throw new Error(`${core.path} has no page`);
  return Object.freeze({
    ...declaration,
    core,
    page,
    module: declaration.module ?? page.replaceAll('_', '').toLowerCase(),
  });
};
