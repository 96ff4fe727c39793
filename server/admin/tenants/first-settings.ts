import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import {
  type DefaultUiSettings,
  defaultUiSettings,
  firstUiSettings,
} from '../../../domain/admin/tenants/default-ui-settings.ts';
import { firstOptions } from '../config/first-options.ts';
import { lookupRef } from '../config/lookup-ref.ts';
import type { Work } from '../../engine/work.ts';

/** The first UI settings with their coded choices, so that the editor has none to preselect. */
export async function startingUiSettings(work: Work) {
  const code = async (type: string, name: string) => {
    const { lookup_id, lookup_name } = await lookupRef(work, type, name);
    return { lookup_id, lookup_name };
  };
  const first = structuredClone(firstUiSettings);
  const action_type = await code('PAGE_ACTION_TYPE', 'URL');
  return {
    ...first,
    home_screen: { menu_settings: { action_type } },
    kiosk_screen: { ...first.kiosk_screen, menu_settings: { ...first.kiosk_screen.menu_settings, action_type } },
    screen_saver_dispay_device_type: await code('SCREEN_SAVER_DEVICE_TYPES', 'KIOSK'),
    general_settings: {
      ...first.general_settings,
      facility_list_type: await code('CALENDAR_DISPLAY_TYPES', 'GRID_VIEW'),
    },
    map_settings: {
      ...first.map_settings,
      current_location_sensors: await code('CURRENT_LOCATION_SENSORS', 'GPS'),
      distance_unit: await code('DISTANCE_UNITS', 'METERS'),
      search_map: await code('SEARCH_MAP', 'facilityName'),
      building_orientation: await code('BUILDING_ORIENTATION', 'NORTH'),
      map_view_layer: await code('MAP_VIEW_LAYERS', 'OSM'),
    },
  } satisfies Partial<DefaultUiSettings>;
}

/** The settings that administrators find when their enterprise is new. Anyone who adds an enterprise past its collection calls this too. */
export async function addFirstSettings(work: Work, enterprise: EnterpriseRef, isPrivate = false): Promise<void> {
  const guest_user_settings = { is_guest_user_enabled: !isPrivate, is_guest_user_link_enable: !isPrivate };
  const settings = { ...(await startingUiSettings(work)), guest_user_settings };
  await work.records.insert(defaultUiSettings, { ...settings, enterprise });
  for (const option of firstOptions(enterprise)) await work.records.insert(configOption, option);
}
