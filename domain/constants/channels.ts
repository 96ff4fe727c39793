/** Topics of the in-app event bus. */
export const eventTopicsEnum = {
  Counts: 'count',
  sidebarUpdate: 'sidebarUpdate',
  facilityTypesUpdate: 'facilityTypesUpdate',
  refreshUserList: 'refreshUserList',
  WebChat: 'WebChat',
  UPDATELASTREADMESSAGE: 'UPDATELASTREADMESSAGE',
} as const;
export const appEventsEnum = { LoadData: 'LoadData' } as const;
export const tripPlannerEventsEnum = { TRIP_FACILITIES_COUNT: 'TRIP_FACILITIES_COUNT' } as const;
export const deviceEventsEnum = { DEVICE_DETECT: 'DEVICE_DETECT' } as const;

/** Events that the app sends on the socket to join a call room or to report its ringing. */
export const socketEventsEnum = {
  SET_VIDEO_AUDIO_ROOM: 'setVideoAudioRoom',
  USER_CALLER_TUNE: 'userCallerTune',
} as const;

/** The socket event that tells a person's devices that the person may open less than before, or more. */
export const ACCESS_CHANGED = 'accessChanged';

/** The installed app's window for pages of others adds it to its user agent. */
export const PAGE_WINDOW = 'PageWindow';
