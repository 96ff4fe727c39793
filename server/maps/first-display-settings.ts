/*
 * Works out the display settings an enterprise starts with, but doesn't store them: the callers
 * insert the result. missingDisplaySettings looks for an existing setting first, and only if there
 * is none does it combine each entry of FIRST with its stored page and the fields built by
 * fieldsOf.
 */
import { displayToMapSetting, settingsOf, type MapField } from '../../domain/maps/display-to-map-setting.ts';
import type { EnterpriseRef } from '../../domain/records/references.ts';
import { storedPage } from '../admin/config/stored-page.ts';
import type { Work } from '../engine/work.ts';

/**
 * The key is a column. A single text serves as the label in both the settings and the map; a pair
 * gives the settings label first and the map label second.
 */
type Fields = Readonly<Record<string, string | readonly [name: string, label: string]>>;

/** Fields that share the label "Address" are joined in one row. */
const ADDRESS: Fields = {
  address_line1: ['Address line 1', 'Address'],
  address_line2: ['Address line 2', 'Address'],
  city: ['City', 'Address'],
  state: ['State', 'Address'],
  ZIP: ['ZIP', 'Address'],
  country: ['Country', 'Address'],
};
const TIMES: Fields = { start_datetime: 'Start Date Time', end_datetime: 'End Date Time' };

/**
 * Within an entry, the order of the keys is the order in which fieldsOf passes the fields on.
 */
const FIRST: readonly { page: string; table: string; selected: Fields; available: Fields }[] = [
  {
    page: 'FACILITIES',
    table: 'facilities',
    selected: { facility_type_name: 'Type', facility_code: 'Code', branch_name: 'Location' },
    available: { facility_display_name: 'Display Name', enterprise_name: 'Enterprise Name', ...ADDRESS },
  },
  {
    page: 'RESERVATIONS',
    table: 'facilityreservations',
    selected: { fname: 'First Name', lname: 'Last Name', event_name: 'Event', notes: 'Notes', ...TIMES },
    available: {
      facility_type_name: 'Type',
      check_in_datetime: 'Check In Date Time',
      phone: 'Work Number',
      enterprise_name: 'Enterprise Name',
      ...ADDRESS,
    },
  },
  {
    page: 'PUBLIC_EVENTS',
    table: 'publicevents',
    selected: { event_name: 'Event', ...TIMES },
    available: { Venue: 'Venue', registration_close_datetime: 'Event Registration Close Date' },
  },
];

/**
 * The entry city: ['City', 'Address'] is called City in the settings and Address on the map, while
 * facility_code: 'Code' is called Code in both. Fields leave here unselected; which ones are
 * selected is told by their place in the call to settingsOf.
 */
const fieldsOf = (fields: Fields): MapField[] =>
  Object.entries(fields).map(([column, names]) => ({
    base_table_column_name: column,
    label_to_show_in_d2m_settings: typeof names === 'string' ? names : names[0],
    label_to_show_in_map: typeof names === 'string' ? names : names[1],
    is_selected: false,
  }));

/** Nobody creates these settings, so each enterprise is given one for each table that the map knows. */
export async function missingDisplaySettings(work: Work, enterprise: EnterpriseRef) {
  const id = enterprise.enterprise_id;
  // One existing setting is enough to return nothing, so running this again later adds no
  // duplicates.
  if (await work.records.first(displayToMapSetting, { path: 'enterprise.enterprise_id', is: id })) return [];
  return Promise.all(
    FIRST.map(async ({ page, table, selected, available }) => ({
      enterprise,
      ...(await storedPage(work, id, { page_name: page })),
      base_table: table,
      settings: settingsOf(fieldsOf(available), fieldsOf(selected)),
    })),
  );
}
