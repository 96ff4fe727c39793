import type { FirstLookups } from './first-code.ts';

/** What administrators choose from when they shape menus, pages, lists and fields. */
export const configurationLookups: FirstLookups = {
  APPLICATION_NAMES: [
    { key: 'CORE_FEATURES_MANAGER', text: 'Core features' },
    { key: 'ALUMNI_MANAGER', text: 'Alumni' },
    'Collaboration', 'Omberly', 'Social', 'Media', 'Messaging', 'Engagement', 'Events', 'Sports', 'Facilities', 'Maps', 'Health',
    'Commerce', 'Work', { key: 'CRM', text: 'Customers' }, 'Finance', 'Reports',
  ],
  APP_PLATFORMS: ['Android', 'iOS', 'Web'],
  ATTRIBUTE_GROUPS: ['General', 'Personal', 'Contact', 'Academic', 'Sports', 'Work', 'Technical'],
  ATTRIBUTE_TYPES: [
    { key: 'TEXT_FIELD', text: 'Text' },
    { key: 'LIST_FIELD', text: 'List' },
    { key: 'MULTI_SELECT_FIELD', text: 'Multiple choice' },
    { key: 'RANGE_FIELD', text: 'Range' },
    'Checkbox', 'Date',
  ],
  BOOLEAN: ['Yes', 'No'],
  CALENDAR_DISPLAY_TYPES: ['Grid view', 'List view', 'Calendar view'],
  CONFIG_FIELD_DATE_TYPES: [
    'DD-MMM-YYYY', 'DD-MMM-YYYY HH:mm', 'DD/MM/YYYY', 'MM/DD/YYYY', 'YYYY-MM-DD', 'MMM D, YYYY', 'MMM YYYY', 'HH:mm',
  ].map((pattern) => ({ key: pattern, text: pattern })),
  CONTENT_PAGE_TYPES: ['Learn more', 'Information', 'Help', 'Terms and conditions', 'Privacy policy'],
  DEFAULT_DURATION: ['5', '10', '15', '20', '30'].map((minutes) => ({ text: minutes, about: `Steps of ${minutes} minutes` })),
  FIELD_ENCLOSINGS: ['None', 'Parentheses', 'Brackets', 'Quotes'],
  LABEL_GROUPS: ['List labels', 'Form labels', 'Buttons', 'Messages', 'Report labels'],
  MAP_ACTION_TYPES: ['Directions', 'Locate', 'Open page', 'Search'],
  MENU_DRAWER_POSITIONS: ['Left', 'Center', 'Right'],
  MENU_ICON_TYPES: ['Icon', 'Image', 'Text only'],
  MENU_TYPES: ['Header', 'Footer', 'Drawer'],
  PAGE_ACTION_TYPE: [{ key: 'URL', text: 'Open a page' }, { key: 'POPUP', text: 'Open a dialog' }],
  PAGE_NAMES: [
    'Posts', 'Events', 'Live events', 'Groups', 'Users', 'Facilities', 'Sports', 'Teams', 'Tournaments', 'Digital assets', 'Polls',
    'Surveys', 'Coupons', 'Donate projects', 'Onboarding',
  ],
  SCREEN_TYPES: ['Application', 'Facility spotlight'],
  SEARCH_FIELD_TYPES: [
    { key: 'TEXT_FIELD', text: 'Text' },
    { key: 'LIST_FIELD', text: 'List' },
    { key: 'MULTI_SELECT_FIELD', text: 'Multiple choice' },
    'Checkbox', 'Date',
  ],
};
