/** Names of REST collections (lower case) and of the menus that responsibility paths start from (upper case). */
export const objectTypesEnum = {
  CLIENTS: 'clients',
  EVENTS: 'events',
  FACILITY_RESERVATIONS: 'facilityreservations',
  STARS: 'stars',
  USERS: 'users',
  USER_PROFILES: 'userprofiles',
  WORKRESOURCES: 'workresources',
  WORK_CLIENTS: 'workclients',
  WORK_PROJECTS: 'workprojects',

  ADMIN: 'ADMIN',
  CATALOG: 'CATALOG',
  CONFIG_OPTIONS: 'CONFIG_OPTIONS',
  EMPLOYEE_TRANSACTIONS: 'EMPLOYEE_TRANSACTIONS',
  EMPTRANSACTIONS: 'EMPTRANSACTIONS',
  EMPTRANSACTIONS_WORK_SKILLS: 'EMPTRANSACTIONS_WORK_SKILLS',
  FACILITY: 'FACILITY',
  FINANCESETTINGS: 'FINANCESETTINGS',
  MY_PROFILE: 'MY_PROFILE',
  PROFILE_MENU: 'PROFILE_MENU',
} as const;
