import type { ApplicationPage } from '../admin/config/module-settings.ts';
import { flag, lines, lookup, object, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

export interface MapField {
  /** A key of the record, at any depth. */
  base_table_column_name: string;
  label_to_show_in_d2m_settings: string;
  label_to_show_in_map: string;
  is_selected: boolean;
}

/** Which fields of a table's records the map's popup shows, under which labels and in which order. */
export interface DisplayToMapSetting extends TenantRecord {
  application: LookupRef;
  page: ApplicationPage;
  base_table: string;
  /** The unselected ones first. */
  settings: MapField[];
}

const name = text({ required: true, max: 200 });

export const displayToMapSetting = core<DisplayToMapSetting>({
  path: 'displaytomapsettings',
  page: 'DISPLAY_TO_MAP_SETTINGS',
  display: 'page.page_display_name',
  search: ['page.page_display_name', 'application.lookup_name', 'base_table'],
  fields: {
    application: lookup('APPLICATION_NAMES', { required: true }),
    page: object({ required: true }),
    base_table: text({ required: true, max: 100 }),
    settings: lines<MapField>({
      withoutIds: true,
      fields: {
        base_table_column_name: name,
        label_to_show_in_d2m_settings: name,
        label_to_show_in_map: name,
        is_selected: flag(false),
      },
    }),
  },
});

export const DISPLAY_SETTINGS_FILE = 'displaytomapsettings/display_to_map_settings.json';

/** The name by which the published file knows a collection. */
export const baseTableOf = (collection: string): string =>
  collection === 'facilityreservations' ? 'facility_reservations' : collection;

/** The popup finds "address.city" by its last step, and shows it as "City". */
export function fieldOfColumn(column: string): MapField {
  const key = column.split('.').at(-1)!;
  const words = key.split(/_|(?<=[a-z])(?=[A-Z])/).filter(Boolean);
  return {
    base_table_column_name: key,
    label_to_show_in_d2m_settings: column,
    label_to_show_in_map: words.map((word) => word[0]!.toUpperCase() + word.slice(1)).join(' '),
    is_selected: false,
  };
}

/** Of the first settings' names, and of those made from common columns, the key of the app's text below `MAP_LABELS`. */
export const fieldTextKey = (name: string): string => `row_${name.replaceAll(' ', '').toLowerCase()}`;

/** The stored form of the two lists. A name counts once, where it is first. */
export function settingsOf(available: readonly MapField[], selected: readonly MapField[]): MapField[] {
  const all = [
    ...available.map((field) => ({ ...field, is_selected: false })),
    ...selected.map((field) => ({ ...field, is_selected: true })),
  ];
  return [...Map.groupBy(all, (field) => field.label_to_show_in_d2m_settings).values()].map(([first]) => first!);
}

export interface PopupColumns {
  readonly columns: readonly string[];
  readonly labels: readonly string[];
}

/** What all published settings of a table ask for, in the file's order. */
export function popupColumnsOf(
  published: readonly Pick<DisplayToMapSetting, 'base_table' | 'settings'>[],
  table: string,
): PopupColumns {
  const fields = published.filter(({ base_table }) => base_table === table).flatMap(({ settings }) => settings);
  return {
    columns: fields.map((field) => field.base_table_column_name),
    labels: fields.map((field) => field.label_to_show_in_map),
  };
}
