/** The twelve menus of the sidebar, the phone's footer tabs and the menu below the person's name. */
export type MenuKey =
  | 'HOME'
  | 'COMMUNITY'
  | 'MESSAGES'
  | 'TAKE_PART'
  | 'SPORTS'
  | 'PLACES'
  | 'HEALTH'
  | 'WORK'
  | 'BUSINESS'
  | 'REPORTS'
  | 'ADMIN'
  | 'SETTINGS'
  | 'FOOTER'
  | 'PROFILE_MENU';
