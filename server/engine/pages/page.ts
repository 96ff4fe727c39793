import { pageEnum, type PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';

/** Names in the app's languages, English first. */
export interface Names {
  readonly en: string;
  readonly hd?: string;
  readonly sp?: string;
}

/**
 * Who may do what on a page. Members' rights are the administrators' too, and the platform has all that anyone has; all
 * that members may do is open to external users only where it is said again.
 */
export interface PageAccess {
  readonly platform?: readonly RightsField[];
  readonly admin?: readonly RightsField[];
  readonly member?: readonly RightsField[];
  readonly external?: readonly RightsField[];
  readonly guest?: readonly RightsField[];
}

export interface MenuPlace {
  /** The key of the menu that shows the page. */
  readonly menu: string;
  /** When the page's own name doesn't say what the entry does. */
  readonly caption?: string;
  readonly icon: string;
  readonly order: number;
  readonly phone?: boolean;
  readonly web?: boolean;
  readonly view?: 'LIST_VIEW' | 'GRID_VIEW' | 'CALENDAR_VIEW';
  /** The page whose records this one is about: the entry opens from such a record. */
  readonly below?: PageKind;
}

/**
 * A page of the app, as its area brings it: the server gives it module settings, its place in the rights of every role
 * and its menu entries the first time it meets it.
 */
export interface Page {
  readonly provides: 'page';
  readonly page: PageKind;
  readonly names: Names;
  readonly application: string;
  /** The page's address in the app, as menus open it. */
  readonly route?: string;
  readonly tables: readonly string[];
  readonly access: PageAccess;
  readonly places: readonly MenuPlace[];
  /** Settings beyond the rights, such as `{ display_setttings: { LIST_VIEW: true } }`. */
  readonly settings?: Readonly<Record<string, Readonly<Record<string, boolean>>>>;
}

export const page = (name: PageKind, declaration: Omit<Page, 'provides' | 'page' | 'places'> & { places?: Page['places'] }): Page => ({
  provides: 'page',
  page: name,
  places: [],
  ...declaration,
  ...(declaration.route && { route: declaration.route.replace(/^(?!\/)/, '/') }),
});

/** A menu that pages ask to be shown in. */
export interface Menu {
  readonly provides: 'menu';
  readonly key: string;
  readonly names: Names;
  readonly icon: string;
  readonly order: number;
  readonly types: readonly ('HEADER' | 'FOOTER' | 'DRAWER')[];
}

export const menu = (key: string, declaration: Omit<Menu, 'provides' | 'key'>): Menu => ({ provides: 'menu', key, ...declaration });

const pageNames = Object.keys(pageEnum);
const FIRST_PAGE_ID = 501;

/** Every installation knows a page by the same id. */
export const pageIdOf = (name: PageKind): number => FIRST_PAGE_ID + pageNames.indexOf(name);
