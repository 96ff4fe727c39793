import type { Params } from '@angular/router';

/** An entry of a page's title. */
export interface PageTitleItem {
  key?: string;
  /** A finished text; "-" stands before what the page does with its record. */
  value?: string;
  showSubMenuDisplayName?: boolean;
}

/** Something that a page as a whole can do. */
export interface PageActionItem {
  actionName: string;
  displayName: string;
  actionType: string;
  redirectURL: string | readonly (string | number)[];
  isRelativeRoute?: boolean;
  isClearCache?: boolean;
  queryParams: Params | '';
  iconClass: string;
}

export interface PageFilterItem {
  label: string;
  key: string;
  iconClass: string;
}

export interface HeaderItemClickEvent {
  type: 'search' | 'search_close' | 'display_views' | 'filters' | 'advanced_search' | 'page_actions';
  event: unknown;
}
