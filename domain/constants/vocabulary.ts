import { names } from './enumerations.ts';

/** What a page action does: navigate to its URL, or open the page's dialog. */
export const pageActionTypeEnum = names('URL', 'POPUP');
export const displayViewsEnum = names('LIST_VIEW', 'GRID_VIEW', 'CALENDAR_VIEW');
export const deviceTypesEnum = names('MOBILE', 'TAB', 'WEB');
/** Themes that have a style sheet of their own, by the lookup name of the enterprise's theme. */
export const uiThemesEnum = names(
  'DARK',
  'BLUE',
  'BURGANDY',
  'CERULEAN',
  'CHAMOISEE',
  'HUNTER_GREEN',
  'LIGHT_CYAN',
  'LIGHT_BROWN',
  'PURPLE_HEART',
  'VERDIGRIS',
  'CALVENTO',
);
export const themeModesEnum = names('LIGHT_MODE', 'DARK_MODE', 'DEFAULT_MODE');
/** Lookup types of the preferences block. */
export const configLookupTypesEnum = names(
  'UI_THEMES',
  'TIME_ZONES',
  'CURRENCIES',
  'AMOUNT_FORMATS',
  'DATE_FORMATS',
  'FONT_NAMES',
);
export const sportsEnum = names('BASKETBALL', 'AMERICAN_FOOTBALL', 'BASEBALL', 'CRICKET', 'SOCCER', 'SOFTBALL', 'GOLF');
export const fanMetricKindsEnum = names('HEART_RATE', 'CHEERS', 'WHISTLES', 'CLAPS', 'WAVES');
export const featureGroupsEnum = names('CORE_FEATURES_MANAGER', 'ALUMNI_MANAGER', 'COLLABORATION', 'OMBERLY');
export const settingsPagesEnum = names('TAVRIN_PLUGIN_SETTINGS', 'DASHBOARD_SETTINGS');
export const profileMenuPagesEnum = names('LOGIN', 'MY_PROFILE', 'SUBSCRIBE_ENTERPRISES', 'CHANGE_API_END_POINT');
export const menuTypesEnum = names('HEADER', 'FOOTER');
export const searchFieldTypesEnum = names('LIST_FIELD', 'MULTI_SELECT_FIELD', 'RANGE_FIELD');
export const dateFieldTypeEnum = { DATE_FIELD: 'DATE' } as const;
export const dateFormatsEnum = { HOURS_MINS: 'HH:mm' } as const;
export const registrationKindsEnum = names('ATHLETES', 'COACHES', 'FAN');
/** Instances on which the demo users start on the industries list. */
export const instancesEnum = names('DEMO', 'DSUP', 'UAT');
export const demoUsersEnum = { DEMO_ADMIN: 'demo.admin', DEMO_USER: 'demo.user' } as const;
/** Prefixes of the keys that remember a synced page folder; the enterprise id and the page name follow. */
export const pageSyncKeysEnum = {
  PAGE_SYNC_LAST_UPDATED_DATE: 'page_sync_last_updated_date',
  PAGE_SYNC_LAST_PUBLISHED_DATE: 'page_sync_last_published_date',
} as const;
/** Paging and cache time (in seconds) of the home screen's posts. */
export const syncQueryEnum = { SKIP: 1, LIMIT: 10, SYNCFREQ: 600 } as const;
export const enterpriseKindsEnum = names('PREDEFINED_ENTERPRISE', 'FREE_ENTERPRISE');
export const publishStatusEnum = names('PUBLISH', 'DRAFT');
export const liveDashboardEnum = { ANIMATION_PLAY_LIMIT_PERCENTAGE: 80 } as const;
export const tournamentDefaultsEnum = { NAME: 'Friendly matches' } as const;
export const enterpriseTypesEnum = names('SCHOOLS');
export const enterpriseCategoriesEnum = names('ENTERPRISE');
export const apkTypesEnum = names('ENTERPRISE_SPECIFIC');
/** Grid columns of the share buttons. */
export const columnSizesEnum = { COLUMN_SIZE_SIX: 'col-6', COLUMN_SIZE_FIVE: 'col-5' } as const;
export const deleteAlertTypesEnum = names('DELETEBASIC');
export const filterKeysEnum = names('ADVANCED_SEARCH');
export const externalUserRoleEnum = names('ENTERPRISE_EXTERNAL_USER');
