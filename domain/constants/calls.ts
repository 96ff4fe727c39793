const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ';

/** Call page kinds, meeting services, call and participant statuses, and the names of the call sounds. */
export const callConstantsEnum = {
  PAGE_GROUP: 'Group',
  PAGE_USER: 'User',
  PAGE_VOIP_CALL: 'voipcall',
  /** The domain of the hosted conference service, used when an enterprise names none. */
  COMMON_DOMAINE: '8x8.vc',
  JAAS_SERVICE: 'Jaas Service',
  JITSI_SERVICE: 'Jitsi Service',
  /** The alphabet from which random room names are drawn. */
  RANDOM_STRING: LETTERS + LETTERS.toLowerCase() + '0123456789',
  STATUS_JOINED: 'JOINED',
  STATUS_LEFT: 'LEFT',
  CONFERENCE_WILL_LEAVE: 'CONFERENCE_WILL_LEAVE',
  CONFERENCE_TERMINATED: 'CONFERENCE_TERMINATED',
  SOCKET_CALL_PAGE: 'group',
  CALL_INITIATED: 'callintiated',
  CALL_ANSWERED: 'callanswered',
  CALL_CANCELLED: 'callcanceled',
  CALL_LEFT: 'left',
  NOT_AVAILABLE_FOR_CALL: 'not available',
  CALL_SWITCH: 'callSwitch',
  BEEP_SOUND: 'beepSound',
  STATUS_ADDED: 'ADDED',
  STATUS_REJECTED: 'REJECTED',
  STATUS_NOT_AVAILABLE: 'NOT_AVAILABLE',
} as const;
