import { completeUiSettings, defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { publication } from '../../engine/publisher/publication.ts';
import type { Work } from '../../engine/work.ts';
import { buildingIdOf } from './building-files.ts';
import { closedIds } from './facility-tree.ts';

/** The code of the first building that is open and has a floor plan. */
async function firstBuilding(work: Work, enterpriseId: number): Promise<string[]> {
  const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const withPlan = { path: 'is_floor_plan_available', is: true };
  const closed = await closedIds(work, enterpriseId);
  const floor = (await work.records.find(facility, { all: [own, withPlan] }, { sort: '_id$1' })).find(
    ({ _id }) => !closed.includes(_id),
  );
  const building = floor && (await work.records.get(facility, buildingIdOf(floor)));
  return building ? [building.facility_code] : [];
}

/** Also names the building that the map and trips show, when the settings don't. */
export default publication('ui settings with a building', {
  from: [defaultUiSettings.path, 'enterprises', 'facilities', 'branches'],
  async files(work, enterpriseId) {
    const own = await work.records.first(defaultUiSettings, { path: 'enterprise.enterprise_id', is: enterpriseId });
    const settings = completeUiSettings(own);
    const buildingCode = settings.buildingCode.length ? settings.buildingCode : await firstBuilding(work, enterpriseId);
    const named = (await work.server.enterpriseNames()).get(enterpriseId);
    return { 'default_ui_settings/defaultUI.json': { ...settings, buildingCode, enterprise: named } };
  },
});
