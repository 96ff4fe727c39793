import { lowerNames, names } from './enumerations.ts';

/** The settings of a page in the rights by page. */
export const pageSettingEnum = { ACTIONS: 'actions' } as const;

/** What a role may be granted on a page; the texts are the field names of the published rights files. */
export const pageSettingFieldsEnum = lowerNames(
  'ACTIVATE',
  'APPROVE',
  'ARRANGE',
  'ATHLETE_APPROVE',
  'CALL',
  'CANCEL',
  'CANCELLED',
  'CAREER_STATS',
  'CHECKIN',
  'CHECKOUT',
  'CHILD_CREATE',
  'COACH_APPROVE',
  'COMMENT',
  'COPY',
  'CREATE',
  'DELETE',
  'DONATE',
  'DOWNLOAD',
  'EDIT',
  'ENABLED',
  'EXTEND',
  'FILTERS',
  'GENERATE',
  'GOAL_SETTINGS',
  'GROUP_POST',
  'HEAT_MAP',
  'IMPORT',
  'INACTIVATE',
  'INVITE_MEMBERS',
  'LIKE',
  'LOCATE',
  'MASTER_PUBLISH',
  'MASTER_ROLEBACK',
  'MESSAGE',
  'PREVIEW',
  'PUBLISH',
  'REJECT',
  'REQUEST',
  'RESPOND',
  'ROLEBACK',
  'SHARE',
  'STATS',
  'VIEW',
  'VIEWCALENDER',
  'VOTE',
  'WEB_DASHBOARD',
);
export type RightsField = keyof typeof pageSettingFieldsEnum;

/** The parts of a responsibility path: MENUS.<menu>.SUBMENUS.<sub-menu>.<field>. */
export const responsibilityLevelsEnum = names('MENUS', 'SUBMENUS');
export const menuSettingFieldsEnum = names('ENABLED');
