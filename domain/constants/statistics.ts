import { names } from './enumerations.ts';

/** Counters of the login history and the users report. */
export const userStatsEnum = names(
  'ACTIVE_IN_CANADA',
  'ACTIVE_IN_LATAM',
  'ACTIVE_IN_USA',
  'ACTIVE_MEXICO',
  'ACTIVE_USERS',
  'ACTIVE_VENDORS',
  'ACTIVITY150',
  'ACTIVITY30',
  'ACTIVITY365',
  'ACTIVITY7',
  'ACTIVITY90',
  'BUYER_USERS',
  'EXTERNAL_USERS',
  'INACTIVE_USERS',
  'INACTIVE_VENDORS',
  'INTERNAL_USERS',
  'SALESREP_USERS',
  'USER_COUNT',
);

/** Categories of the figures that are kept per sport. */
export const sportStatCategoriesEnum = names(
  'PASSING',
  'RUSHING',
  'RECEIVING',
  'FUMBLES',
  'TACKLES',
  'INTERCEPTIONS',
  'FIELD_GOALS',
  'KICKOFFS',
  'KICKOFF_RETURNS',
  'PUNTING',
  'PUNT_RETURNS',
  'SUMMARY',
  'DEFENSIVE',
  'OFFENSIVE',
  'DETAILED',
  'BATTING',
  'BOWLING',
  'FIELDING',
  'HITTING',
  'PITCHING',
);

export const dashboardCountsEnum = {
  ENTERPRISE_COUNT: 'enterprisecount',
  EVENT_COUNT: 'eventcount',
  EVENT_REGISRATIONS_COUNT: 'eventregistrationscount',
  GROUP_COUNT: 'groupcount',
  MESSAGE_COUNT: 'messagescount',
  PEOPLE_COUNT: 'peoplecount',
  POST_COUNT: 'postcount',
  PROJECT_AMOUNT_COUNT: 'projectamountcount',
  PROJECT_COUNT: 'projectcount',
} as const;
