/*
 * Turns a page's filter settings into menu entries, the advanced search first and then the ready
 * filters in the order of `READY_FILTERS`; whatever is missing or off in the settings is left out.
 */
import { READY_FILTERS } from '../../../domain/admin/config/module-settings.ts';
import { filterKeysEnum } from '../../../domain/constants/vocabulary.ts';
import type { PublishedPage } from '../../core/configuration/configuration-service.ts';
import type { PageFilterItem } from './page-header-items.ts';

const ICON = 'fas icon-filter mr-1';
/**
 * Stands apart because its label isn't built from its key.
 */
const ADVANCED_SEARCH: PageFilterItem = {
  label: 'COMMON_FIELDS.ADVANCED_SEARCH',
  key: filterKeysEnum.ADVANCED_SEARCH,
  iconClass: ICON,
};

/** The filters that the enterprise has switched on for a page. */
export const filtersOf = ({ filters }: PublishedPage): PageFilterItem[] => [
  ...(filters['advanced_search'] ? [ADVANCED_SEARCH] : []),
  ...READY_FILTERS.filter((key) => filters[key]).map((key) => ({
    label: `PAGE_HEADER.FILTER_${key}`,
    key,
    iconClass: ICON,
  })),
];
