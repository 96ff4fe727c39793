import { DEFAULT_LANGUAGE, LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { facilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { centreOf, isLatLng } from '../../../domain/facilities/sites/floor-files.ts';
import { featureOf, namesOf, pointAt, type FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { closedIds } from './facility-tree.ts';
import { publishedFloor, readFloorFiles } from './floor-plans.ts';

/** Stands for the code of the first building that is open and has a floor plan. No facility's code starts like this. */
export const FIRST_BUILDING = '_first';

/** A floor without a parent is a building of one floor. */
export const buildingIdOf = (floor: Facility): number => floor.parent_facility?.facility_id ?? floor._id;

/** Each open building with its open floors, in the order in which they were made, and what is open on them. */
export default publication('buildings and the first one', {
  from: ['facilities', 'facilitytypes', 'branches', defaultUiSettings.path],
  removesOthers: true,
  async files(work, enterpriseId) {
    const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
    const closed = new Set(await closedIds(work, enterpriseId));
    const places = await work.records.find(facility, own, { sort: '_id$1' });
    const all = places.filter(({ _id }) => !closed.has(_id));
    const types = new Map((await work.records.find(facilityType, own)).map((type) => [type._id, type]));
    const onFloor = Map.groupBy(all, (one) => (one.is_floor_plan_available ? undefined : one.floor_plan_facilityObj));
    const floorsOf = Map.groupBy(
      all.filter((one) => one.is_floor_plan_available),
      buildingIdOf,
    );
    const settings = await work.records.first(defaultUiSettings, own);
    const angle = settings?.map_settings?.rotation_angle ?? 0;
    const [first] = floorsOf.keys();
    const published: [string, unknown][] = LANGUAGES.map(({ language_code }) => [
      `facilities/${FIRST_BUILDING}/${language_code}.json`,
      { floorsData: [] },
    ]);

    for (const building of all.filter(({ _id }) => floorsOf.has(_id))) {
      const floors = [];
      for (const floor of floorsOf.get(building._id)!) {
        const files = await readFloorFiles(work, floor);
        if (!files) continue;
        published.push(...publishedFloor(floor._id, files, angle));
        const point = floor.address?.geo_coordinates;
        floors.push({ floor, geometry: pointAt(isLatLng(point) ? point : centreOf(files.meta)) });
      }
      const { _id, facility_name, facility_code, facility_image_file_path, facility_image_file_name } = building;
      for (const { language_code: language } of LANGUAGES) {
        const content: FloorsData = {
          _id,
          facility_name,
          displayName: namesOf(building)[language] ?? building.facility_display_name,
          facility_code,
          facility_image_file_path,
          facility_image_file_name,
          floorsData: floors.map(({ floor, geometry }) => ({
            _id: floor._id,
            facility_name: floor.facility_name,
            enterprise: floor.enterprise,
            floor_plan_facilityObj: floor._id,
            floor_plan_details: floor.floor_plan_details!,
            geometry,
            features: (onFloor.get(floor._id) ?? []).flatMap(
              (one) => featureOf(one, floor, types.get(one.facility_type.facility_type_id), language) ?? [],
            ),
          })),
        };
        published.push([`facilities/${facility_code}/${language}.json`, content]);
        if (_id === first) published.push([`facilities/${FIRST_BUILDING}/${language}.json`, content]);
        if (language === DEFAULT_LANGUAGE) published.push([`facilities/${facility_code}.json`, content]);
      }
    }

    const files = Object.fromEntries(published);
    // Instead of a closed building the map shows the next one that the settings name, or else the first open one. An
    // earlier look that was brought back may name any of them.
    const named = settings?.buildingCode ?? [];
    const shown = named.find((code) => files[`facilities/${code}.json`]) ?? FIRST_BUILDING;
    const withPlans = new Set(places.filter((one) => one.is_floor_plan_available).map(buildingIdOf));
    const buildings = places.filter(({ _id }) => withPlans.has(_id)).map(({ facility_code }) => facility_code);
    for (const code of [...named, ...buildings])
      for (const { language_code: language } of LANGUAGES)
        files[`facilities/${code}/${language}.json`] ??= files[`facilities/${shown}/${language}.json`];
    return files;
  },
});
