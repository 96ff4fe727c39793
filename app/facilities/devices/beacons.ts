import { beacon, storedCoordinate, typedCoordinate, type Beacon } from '../../../domain/facilities/sites/beacon.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { reasonFields } from '../../framework/field-groups/reason-fields.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { coordinatesAt, typedCoordinates } from '../sites/place-fields.ts';

export const beacons = kind(beacon, {
  title: 'COMMON_PAGE_TITLES.BEACONS',
  recordTitle: 'COMMON_PAGE_TITLES.BEACON',
  base: '/admin/beacons',
  paths: { list: '/admin/beacons/list' },
  module: 'beacon-mgmt',
  fields: {
    beacon_name: { label: 'NEW_VARIABLES.BEACON_NAME' },
    beacon_type: { label: 'NEW_VARIABLES.BEACON_TYPE', pick: 0 },
    beacon_address: { label: 'NEW_VARIABLES.BEACON_ADDRESS' },
    facility_type: { label: 'NEW_VARIABLES.ASSET_TYPE' },
    'facility.facility_id': {
      label: 'RESERVATIONS.ASSET',
      changed: ({ chosen }) => coordinatesAt(chosen<Facility>('facility.facility_id')),
    },
    ...typedCoordinates<Beacon>({
      stored: ({ facility }) => facility?.geo_coordinates?.map(typedCoordinate),
      send: (typed) => ({ facility: { geo_coordinates: typed.map(storedCoordinate) } }),
    }),
    display_duration_in_sec: { label: 'BEACONS.DISPLAY_DURATION' },
    cool_off_period_in_min: { label: 'BEACONS.COOL_OFF_PERIOD' },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0 },
    ...reasonFields<Beacon>(),
  },
  actions: { ACTIVATE: {}, DELETE: {}, EDIT: {}, INACTIVATE: {} },
  list: {
    columns: 'getBeaconsHeaders',
    lines: ['beacon_name', 'beacon_address', ['facility.facility_name', 'status']],
  },
  create: {},
  edit: { title: ({ beacon_name }) => beacon_name },
  status: { statuses: 'ENTERPRISE_STATUSES', reasons: 'REASONS_PLACE' },
});
