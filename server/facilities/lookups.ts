import { lookups, ON_OR_OFF } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

/** Buildings and places, reservations, beacons and the map. */
export default lookups('FACILITIES', words, {
  BEACON_TYPES: ['Entrance', 'Room', 'Exhibit', 'Kiosk', 'Parking'],
  BRANCH_STATUSES: ON_OR_OFF,
  BRANCH_SUB_TYPES: ['Main', 'Regional', 'Local'],
  BRANCH_TYPES: ['Office', 'Campus', 'Store', 'Warehouse', 'Plant'],
  BUILDING_ORIENTATION: ['North', 'East', 'South', 'West'],
  CURRENT_LOCATION_SENSORS: [{ key: 'GPS', text: 'GPS' }, 'Beacons', { key: 'WIFI', text: 'Wi-Fi' }, 'Kiosk'],
  DISTANCE_UNITS: ['Meters', 'Kilometers', 'Feet', 'Miles'],
  FACILITY_STATUSES: ON_OR_OFF,
  FACILITY_TYPES: ['Building', 'Floor', 'Room', 'Desk', 'Court', 'Field', 'Parking', 'Other'],
  MAP_VIEW_LAYERS: [
    { key: 'OSM', text: 'Street map' },
    { key: 'Bing', text: 'Aerial images' },
    { key: 'Mapbox', text: 'Streets and terrain' },
  ],
  REASONS_PLACE_ACTIVATE: ['Ready for use', 'Repaired', 'Inactivated by mistake', 'Other'],
  REASONS_PLACE_INACTIVATE: ['Under repair', 'Closed for now', 'No longer used', 'Other'],
  REASONS_RESERVATION_CANCEL: [
    'Plans changed',
    'Booked by mistake',
    'Other place found',
    'Place not available',
    'Other',
  ],
  REASONS_RESERVATION_EXTEND: ['Late start', 'More time needed', 'More participants', 'Other'],
  RESERVATION_STATUSES: ['Reserved', 'Checked in', 'Closed', 'Cancelled'],
  // The property of a place that the map's search looks into.
  SEARCH_MAP: [
    { key: 'facilityName', text: 'Name' },
    { key: 'facilityId', text: 'Number' },
    { key: 'facilityType', text: 'Type' },
  ],
});
