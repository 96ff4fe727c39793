import { storageKeysEnum } from '../constants/storage-keys.ts';

/** The session's storage keys, and those that only the map page and its host use. */
export const mapKeys = {
  ...storageKeysEnum,
  LABELS: 'mapNameObj',
  /** Present while the page wants the device's position under `GEO_LOCATION`. */
  LOCATING: 'mapLocating',
  GEO_LOCATION: 'mapCurrentGeoLocation',
  LOCATE_TIMEOUT: 'mapLocatetimeout',
  DEVICE: 'device',
  BOOKMARK_USER_ID: 'bookmarkUserId',
  /** The app changes it when it has changed a reservation, and the page then redraws its floor. */
  RECORDS_CHANGED: 'mapRecordsChanged',

  // What popups show: the last settings file, and the lists for maps that read none.
  D2M_SETTINGS: 'd2MSettingsData',
  DISPLAY_PROPERTIES: 'displayproperties',
  DISPLAY_COLUMNS: 'displayColumns',
  PUBLIC_EVENTS_INFO: 'publiceventsinfo',
  PUBLIC_EVENTS_FLEET_ID: 'publiceventsfleetId',
  PUBLIC_EVENT_PROPERTIES: 'pubiceventsdisplayproperties',
  PUBLIC_EVENT_COLUMNS: 'publiceventsdisplayColumns',

  // What the request under `PAGE_NAME` is about.
  FACILITY_RESERVATION_ID: 'facilityreservationid',
  FLEET_RESERVATION_ID: 'fleetreservationid',
  EVENT_RESERVATION_ID: 'eventreservationid',
  FACILITY_INFO: 'facilityinfo',
  ASKED_PERSON: 'userInfo',

  SHOWN_FLOOR: 'curfloorname',
  UPDATE_MAP: 'updatemap',
  SEARCHED_ID: 'searchedId',
  SHOW_ALL: 'showallFleets',
  ORDINATES: 'ordinates',

  NAVIGATE: 'navigate',
  FROM_NAV_PATH: 'fromNavPath',
  FROM_LOCATION: 'fromlocation',
  CLEAR_PATH: 'clearPath',
  PATH_LAT: 'pathCoordinateslat',
  PATH_LNG: 'pathCoordinateslng',
  ROUTE_NAMES: 'routeNames',
  PATH_ENDING_POINTS: 'pathendingpoints',
  NEAREST_STAIRS: 'neareststairs',
  START_BOUND_LAT: 'startboundlat',
  START_BOUND_LNG: 'startboundlan',
  END_BOUND_LAT: 'endboundlat',
  END_BOUND_LNG: 'endboundlan',

  /** The kiosk flag of a map from stored data, and of one with live data. */
  CHECK_IS_KIOSK: 'checkiskiosk',
  KIOSK_EXIT: 'kioskexit',
  KIOSK_SCREEN: 'kisokScreen',
  KIOSK_DEVICE: 'devicetypecheck',
  KIOSK_MENU_TYPE: 'kioskmenuFleettype',
  KIOSK_FROM_TO: 'kioskFromToAssets',

  // Requests to the app: each holds its own name.
  ASSET_DETAILS: 'assetDetails',
  MESSAGE_DETAILS: 'messgeviewpage',
  CALL_DETAILS: 'callhistoryspage',
  PEOPLE_DETAILS: 'peopleDetails',
  PANORAMA: 'panorama',
  FLEET_LOCATE: 'fleetLocate',
  FLEET_360_IMAGE: 'fleet360AngleImage',
} as const;
