import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { lookupTypesEnum } from '../../../domain/constants/lookup-types.ts';
import {
  callConstantsEnum,
  configLookupTypesEnum,
  featureGroupsEnum,
  uiThemesEnum,
} from '../../../domain/constants/app-constants.ts';
import { loadAreas } from '../../engine/areas.ts';

const FIRST_LOOKUPS = (await loadAreas(join(import.meta.dirname, '../..'), [])).all('lookup');
const keys = new Map(FIRST_LOOKUPS.map((type) => [type.name, type.codes.map((code) => code.key)]));

/** Members that name a role or a code that pages compare with, not a type. */
const NO_TYPES = new Set([
  'ADMIN',
  'ADMIN_SUPPORT',
  'ENTERPRISE_ADMIN',
  'ENTERPRISE_END_USER',
  'GUEST_USER',
  'SUB_ADMIN',
  'SUPER_ADMIN',
  'TECH_HELP',
  'AUDIO',
  'EVENT_PARTICIPANTS',
  'FACILITIES',
  'GRID_VIEW',
  'HOME_SCREEN',
  'IMAGE',
  'LEARN_MORE',
  'LIST_VIEW',
  'MESSAGE_READ',
  'NO',
  'PENDING',
  'REQUESTED',
  'RESERVED',
  'SINGLE',
  'TOURNAMENT',
  'TOURNAMENT_PARTICIPANTS',
  'UNREAD',
  'USERS',
  'VIDEO',
  'VIEW',
  'YES',
]);

/** What the app compares with, by type. */
const COMPARED: Readonly<Record<string, readonly string[]>> = {
  APK_TYPES: ['ENTERPRISE_SPECIFIC'],
  APPLICATION_NAMES: Object.values(featureGroupsEnum),
  ATTRIBUTE_TYPES: ['TEXT_FIELD', 'LIST_FIELD', 'MULTI_SELECT_FIELD', 'RANGE_FIELD'],
  BANNER_RULE_VARIABLES: ['CLIENT_IP_ADDRESS', 'CLIENT_LANGUAGE'],
  BOOLEAN: ['YES', 'NO'],
  CALENDAR_DISPLAY_TYPES: ['GRID_VIEW', 'LIST_VIEW', 'CALENDAR_VIEW'],
  CALL_PARTICIPANT_STATUSES: [
    callConstantsEnum.STATUS_ADDED,
    callConstantsEnum.STATUS_JOINED,
    callConstantsEnum.STATUS_LEFT,
    callConstantsEnum.STATUS_REJECTED,
    callConstantsEnum.STATUS_NOT_AVAILABLE,
  ],
  CONTENT_PAGE_TYPES: ['LEARN_MORE'],
  DIGITAL_ASSET_TYPES: ['VIDEO', 'AUDIO', 'IMAGE'],
  DOCUMENT_TYPES: ['TEXT', 'IMAGE', 'VIDEO', 'AUDIO', 'OTHER'],
  EMAIL_STATUSES: ['DRAFT'],
  ENTERPRISE_CATEGORIES: ['ENTERPRISE'],
  ENTERPRISE_TYPES: ['SCHOOLS', 'COUNTRIES'],
  EVENT_LOCATIONS: ['INTERNAL', 'ONLINE'],
  EVENT_STATUSES: ['CANCELLED', 'CLOSED'],
  EVENT_TYPES: ['PUBLIC', 'PRIVATE'],
  FINANCE_REPORT_NAMES: ['TRIAL_BALANCE', 'BALANCE_SHEET', 'PROFIT_AND_LOSS'],
  MAP_VIEW_LAYERS: ['OSM', 'Bing', 'Mapbox'],
  MARITAL_STATUSES: ['SINGLE'],
  MENU_DRAWER_POSITIONS: ['LEFT'],
  MENU_TYPES: ['HEADER', 'FOOTER', 'DRAWER'],
  MESSAGE_TYPES: ['TEXT', 'IMAGE', 'VIDEO', 'AUDIO'],
  PAGE_ACTION_TYPE: ['URL', 'POPUP'],
  PAYGATE_SETTINGS: ['PAYTM', 'PAYPAL', 'WIRE_TRANSFER'],
  REPORT_RUN_STATUSES: ['PENDING', 'RUNNING', 'COMPLETED', 'CANCELLED'],
  RESERVATION_STATUSES: ['RESERVED', 'CHECKED_IN', 'CLOSED', 'CANCELLED'],
  SCREEN_TYPES: ['APPLICATION', 'FACILITY_SPOTLIGHT'],
  SEARCH_FIELD_TYPES: ['TEXT_FIELD', 'LIST_FIELD', 'MULTI_SELECT_FIELD', 'CHECKBOX', 'DATE'],
  SEARCH_MAP: ['facilityName'],
  SPONSOR_BANNER_TYPES: ['LINK_AN_EXTERNAL_BANNER', 'GENERIC_HTML_BANNER'],
  SPONSOR_PRIORITY_LIMITS: ['Impressions', 'Clicks', 'conversion'],
  TRANSACTION_TYPES: ['CHECK', 'CASH', 'PAYMENT'],
  UI_THEMES: ['DEFAULT', ...Object.values(uiThemesEnum)],
  USER_ROLES: [
    'SUPER_ADMIN',
    'SUB_ADMIN',
    'TECH_HELP',
    'ADMIN',
    'ENTERPRISE_ADMIN',
    'ENTERPRISE_END_USER',
    'ENTERPRISE_EXTERNAL_USER',
    'GUEST_USER',
  ],
  USER_STATUSES: ['ACTIVE', 'INACTIVE', 'DEACTIVATE'],
  WELLNESS_ELEMENT_TRX_TYPES: ['AUTOMATED'],
  WIDGET_PARAMETER_TYPES: ['INPUT_TEXT', 'INPUT_EMAIL', 'INPUT_NUMBER', 'DATE', 'LIST'],
  WIDGET_TYPES: ['BIG_SCREEN', 'MOBILE', 'TAB', 'WEB'],
  WORK_ABSENCE_ACTIONS: ['NO', 'SUBMITTED'],
  WORK_APPROVAL_ROLES: [
    'HR_EXECUTIVE',
    'HR_MANAGER',
    'HR_ADMIN',
    'ENTERPRISE_ADMIN',
    'Finance Executive',
    'Finance Manager',
    'Finance Admin',
    'Enterprise Admin',
  ],
  WORK_ATTENDANCE_ACTIONS: [
    'APPROVED_HR_EXECUTIVE',
    'APPROVED_HR_MANAGER',
    'APPROVED_HR_ADMIN',
    'ACCOUNT_EXECUTIVE',
    'ACCOUNT_MANAGER',
    'ACCOUNT_ADMIN',
    'CLOSED',
  ],
  WORK_EFFORT_LOG_STATUSES: ['CREATED', 'SUBMITTED', 'REJECTED', 'APPROVED', 'CANCELLED'],
  WORK_EMPLOYMENT_ROLES: ['ADMIN_SUPPORT'],
};

/** Types whose records are switched on and off by "Active" and "Inactive". */
const SWITCHED = [
  'BRANCH',
  'CRM_ACCOUNT',
  'DONATE_PROJECT',
  'ENTERPRISE',
  'FACILITY',
  'GROUP',
  'POLL',
  'SPONSOR',
  'STAR_PROFILE',
  'TEACHER',
  'TEAM',
  'USER',
  'USER_PROFILE',
  'WORK_CLIENT',
].map((record) => `${record}_STATUSES`);

/** The place of the code that forms propose, where it is not the first. */
const PROPOSED: readonly (readonly [type: string, place: number, key: string])[] = [
  ['ACTIVITY_STATUSES', 3, 'OPEN'],
  ['FEEDBACK_STATUSES', 0, 'OPEN'],
  ['FONT_NAMES', 0, 'OPEN_SANS'],
  ['MARITAL_STATUSES', 1, 'SINGLE'],
  ['OPPORTUNITY_STATUSES', 3, 'OPEN'],
  ['WORK_ABSENCE_ACTIONS', 0, 'YES'],
  ['WORK_PROJECT_CATEGORIES', 3, 'INTERNAL'],
  ['WORK_PROJECT_PRIORITIES', 3, 'MEDIUM'],
  ['WORK_PROJECT_STATUSES', 6, 'NEW'],
  ['WORK_TASK_STATUSES', 6, 'NEW'],
  ['WORK_TASK_TYPES', 1, 'TASK'],
  ['WORK_TICKET_STATUSES', 6, 'NEW'],
];

describe('the lookups of a new installation', () => {
  it('hold every type that the app names, each code once', () => {
    const named = [
      ...Object.keys(lookupTypesEnum).filter((name) => !NO_TYPES.has(name)),
      ...Object.keys(configLookupTypesEnum),
    ];
    expect(named.filter((name) => !keys.get(name)?.length)).toEqual([]);
    expect(keys.size).toBe(FIRST_LOOKUPS.length);
    // The store compares keys without regard to case.
    const twice = FIRST_LOOKUPS.filter(
      ({ codes }) => new Set(codes.map((code) => code.key.toLowerCase())).size < codes.length,
    );
    expect(twice.map((type) => type.name)).toEqual([]);
  });

  it('hold every code that the app compares with, where it looks for it', () => {
    for (const [type, compared] of Object.entries(COMPARED))
      expect(keys.get(type), type).toEqual(expect.arrayContaining([...compared]));
    for (const [type, place, key] of PROPOSED) expect(keys.get(type)?.[place], type).toBe(key);
    for (const name of SWITCHED) {
      const type = FIRST_LOOKUPS.find((one) => one.name === name);
      expect(type?.codes.slice(0, 2), name).toMatchObject([
        { key: 'ACTIVE', text: 'Active' },
        { key: 'INACTIVE', text: 'Inactive' },
      ]);
    }
    // Each enterprise type names the type of its sub-types, each rating type that of its scale.
    for (const type of ['ENTERPRISE_TYPES', 'WORK_APPRAISAL_RATING_TYPES'])
      for (const key of keys.get(type)!) expect(keys.has(key), key).toBe(true);
  });

  it('can be read for their offsets, dialling codes and patterns', () => {
    const codes = (name: string) => FIRST_LOOKUPS.find((type) => type.name === name)!.codes;
    for (const zone of codes('TIME_ZONES')) expect(zone.about).toMatch(/^\(UTC[+-]\d\d:\d\d\) \S/);
    expect(codes('COUNTRY_CODES')).toContainEqual(expect.objectContaining({ key: '+91-INDIA', text: '+91 India' }));
    for (const type of ['DATE_FORMATS', 'CONFIG_FIELD_DATE_TYPES'])
      for (const { key, text } of codes(type)) expect(key).toBe(text);
    // Amounts take their separators from the seventh and the third place from the end.
    for (const { text } of codes('AMOUNT_FORMATS')) expect(text).toMatch(/^\d{3}\D\d{3}\D\d{2}$/);
  });

  it('speak all languages where people read them every day', () => {
    const everyday = FIRST_LOOKUPS.filter(({ name }) =>
      /STATUSES$|^REASONS_|ROLES$|PRIORITIES$|FREQUENCIES$|^GENDER$|CYCLES$|^BOOLEAN$/.test(name),
    );
    const silent = everyday.flatMap(({ name, codes }) =>
      codes.filter(({ translations: { hd, sp, te } }) => !hd || !sp || !te).map((code) => `${name}.${code.key}`),
    );
    expect(everyday.length).toBeGreaterThan(50);
    expect(silent).toEqual([]);
    // Each event's form shows the places of its time zone.
    const zones = FIRST_LOOKUPS.find(({ name }) => name === 'TIME_ZONES')!.codes;
    expect(zones.filter(({ aboutIn }) => /[a-z]/.test(`${aboutIn?.hd}${aboutIn?.te}`))).toEqual([]);
  });
});
