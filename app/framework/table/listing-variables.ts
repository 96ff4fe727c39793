/** The paging state of one list; the page and its table hold the same object. */
export class ListingVariables {
  rowsPerPage = 10;
  totalRecords = 0;
  /** Pages count from 1. */
  pageNumbers?: number;
  totalpages?: number;
  sortField?: string;
  sortOrder?: number;
  sortColumn?: string;
  sortOrderAscDsc?: number;
  /** "path$1" or "path$-1", as the list request takes it. */
  sortOrderColumn?: string;
}

export interface LoadPageDataEvent {
  listingVariables: ListingVariables;
  forceRefresh: boolean;
  /** The request starts at the first row: the phone rows are to be emptied. */
  clearMobileData: boolean;
  isPaginationChange: boolean;
  selectedFilterType?: string;
  selectedAdvancedSearchObj?: object;
  /** The rows that come are added to those shown. */
  isLoadMoreClicked?: boolean;
}
