import type { Translations } from '../../../domain/admin/config/languages.ts';
import type { ApplicationPage } from '../../../domain/admin/config/module-settings.ts';
import type { MenuKey } from '../../../domain/constants/menus.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { SearchSource } from '../../../domain/records/search-source.ts';
import { pageIdOf } from './page-id.ts';

/** Names in the app's languages, English first. */
export interface Names extends Translations {
  readonly en: string;
}

/**
 * The default rights on a page. Each role also gets those of the roles listed after it: `admin` includes `member`,
 * which includes `external` and `guest`.
 */
export interface PageAccess {
  readonly platform?: readonly RightsField[];
  readonly admin?: readonly RightsField[];
  readonly member?: readonly RightsField[];
  readonly external?: readonly RightsField[];
  readonly guest?: readonly RightsField[];
}

export interface MenuPlace {
  readonly menu: MenuKey;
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
 * and its menu entries at the start.
 */
export interface Page {
  readonly provides: 'page';
  readonly page: PageKind;
  readonly names: Names;
  readonly application: string;
  /** The page's address in the app, as menus open it. */
  readonly route?: string;
  /** The collections behind it, the one that it lists first. */
  readonly tables: readonly string[];
  /** The published folder that devices copy for the page, where it isn't called like the page. */
  readonly folder?: string;
  readonly access: PageAccess;
  readonly places: readonly MenuPlace[];
  /**
   * The global search finds the records of the first table, or what another list below `api/v1/` finds. `view` is their
   * view page, with ":id" for the id.
   */
  readonly search?: { readonly view?: string; readonly list?: Pick<SearchSource, 'path' | 'display'> };
  /**
   * The paths in the first table that the advanced search starts with, where those that follow from its core don't fit.
   * With `false` the page has no filters.
   */
  readonly searchFields?: readonly string[] | false;
  /** Settings beyond the rights, such as `{ display_setttings: { LIST_VIEW: true } }`. */
  readonly settings?: Readonly<Record<string, Readonly<Record<string, boolean>>>>;
}

export const page = (
  name: PageKind,
  declaration: Omit<Page, 'provides' | 'page' | 'tables' | 'places'> & Partial<Pick<Page, 'tables' | 'places'>>,
): Page => ({
  provides: 'page',
  page: name,
  tables: [],
  places: [],
  ...declaration,
  ...(declaration.route && { route: declaration.route.replace(/^(?!\/)/, '/') }),
});

/** A menu that pages ask to be shown in. */
export interface Menu {
  readonly provides: 'menu';
  readonly key: MenuKey;
  readonly names: Names;
  readonly icon: string;
  readonly order: number;
  readonly types: readonly ('HEADER' | 'FOOTER' | 'DRAWER')[];
}

export const menu = (key: MenuKey, declaration: Omit<Menu, 'provides' | 'key'>): Menu => ({
  provides: 'menu',
  key,
  ...declaration,
});

export const applicationPage = (page: Page): ApplicationPage => ({
  page_id: pageIdOf(page.page),
  page_name: page.page,
  page_display_name: page.names.en,
  underlying_tables: page.tables.map((name) => ({ name })),
});

export const isShownToAll = ({ access }: Page): boolean =>
  [access.member, access.external, access.guest].some((may) => may?.includes('VIEW'));
