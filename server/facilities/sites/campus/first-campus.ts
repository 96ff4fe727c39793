/*
 * Seeds a complete campus for each demo enterprise: a branch, facility types, attribute
 * definitions and the tree of facilities with their pictures and plans. The order follows the
 * references between records. The branch and types come first because facilities point to them,
 * and a parent is stored before its children because they carry its id. Names and texts come from
 * the story chosen for the enterprise, positions and rooms from the shared layout, and the
 * drawings are made on the spot and kept as files. Facilities that already exist under the same
 * name are updated, so that ids used elsewhere stay valid.
 */
import { attributeDefinition } from '../../../../domain/admin/config/attribute-definition.ts';
import { translationsOf } from '../../../../domain/admin/config/languages.ts';
import { defaultUiSettings } from '../../../../domain/admin/tenants/default-ui-settings.ts';
import { branch, type BranchRef } from '../../../../domain/facilities/sites/branch.ts';
import { completedBlocks, type FacilityTranslation } from '../../../../domain/facilities/sites/facility-content.ts';
import {
  facilityType,
  type FacilityType,
  type FacilityTypeRef,
} from '../../../../domain/facilities/sites/facility-type.ts';
import { facility, type Facility } from '../../../../domain/facilities/sites/facility.ts';
import { referenceTo } from '../../../../domain/records/reference-values.ts';
import {
  addressOf,
  DEMO_ENTERPRISES,
  preferencesOf,
  type DemoEnterprise,
} from '../../../admin/tenants/demo-enterprises.ts';
import { keepScene, storyOf } from '../../../admin/tenants/scenes.ts';
import { keepFile } from '../../../engine/files/stored-files.ts';
import { pageIdOf } from '../../../engine/pages/page-id.ts';
import { seed, type SeedWork } from '../../../engine/seeds/seed.ts';
import { placeBelow } from '../facility-tree.ts';
import { flagsOf } from '../facility-types.ts';
import { planDetailsOf } from '../floor-plans.ts';
import { ICONS } from '../ui-icons.ts';
import { floorFilesOf, FLOORS, GATE, KIOSK, latLngOf, spotOf, type Spot } from './campus-layout.ts';
import { COMPANY, ORIGINS, SCHOOL, TYPES, type PlaceStory, type TypeWord } from './campus-stories.ts';
import { panoramaOf } from './panorama-drawing.ts';
import { planOf, roofOf } from './plan-drawing.ts';

/**
 * Serves both as the story key of the building and as the buildingCode in the interface settings,
 * so the two cannot drift apart.
 */
const BUILDING_CODE = 'MAIN';
/**
 * The building and both of its floors share this one spot, in the same units as the plan drawings.
 */
const MIDDLE: Spot = [30, 17];
/**
 * Lies far to the east of the drawn grounds, whose fence ends at x = 63, so the track has a place
 * on the map but not on the plan.
 */
const TRACK: Spot = [140, 20];

/**
 * Spread into the settings of a facility only if its type can be reserved or can host events.
 */
const WINDOWS = {
  advanced_reservation_window_in_days: 365,
  early_checkin_window_in_mins: 15,
  expiration_grace_period_in_mins: 15,
  max_reservation_window_in_hrs: 48,
};

/**
 * Returns the stored types by their word, since later steps need their ids. The types are awaited
 * one by one, so they are added in the order of TYPES.
 */
async function addTypes({ add, enterprise }: SeedWork, id: number): Promise<Record<TypeWord, FacilityType>> {
  const types: Record<string, FacilityType> = {};
  for (const [word, [code, icon, colour, ...uses]] of Object.entries(TYPES)) {
    // The cast is needed because the uses are tuples of exact words, whose includes would not
    // accept an arbitrary string.
    const has = (use: string) => (uses as string[]).includes(use);
    types[word] = await add(facilityType, {
      enterprise: enterprise(id),
      facility_type_name: `${code}-${word}`,
      facility_type_display_name: word,
      facility_type_icon: icon,
      facility_type_icon_name: ICONS[icon],
      facility_type_background_color: colour,
      is_special: has('special'),
      is_events_enabled: has('events'),
      is_transactable: has('reserved'),
      can_child_be_reserved: word === 'Building' || word === 'Floor',
    });
  }
  // Complete for each TypeWord, because the loop above runs over the same object from which
  // TypeWord is derived.
  return types;
}

/** The other attributes are those of every facility. */
const OF_ONE_TYPE: Readonly<Record<string, TypeWord>> = { Lanes: 'Grounds', KIOSK_ID: 'Kiosk' };

/**
 * Needs the stored types, because a definition for one type refers to it by id. Lanes is tied to
 * Grounds and KIOSK_ID to Kiosk; for the other attributes the conditional spread adds nothing, and
 * they stay open to every facility.
 */
function addAttributes({ addAll, enterprise, lookup }: SeedWork, id: number, types: Record<TypeWord, FacilityType>) {
  return addAll(
    attributeDefinition,
    ['Capacity', 'Equipment', 'Surface', 'Lanes', 'KIOSK_ID'].map((attribute_name, i) => ({
      enterprise: enterprise(id),
      page_name: { page_id: pageIdOf('FACILITIES'), page_name: 'FACILITIES', page_display_name: 'Facilities' },
      attribute_name,
      attribute_display_name: attribute_name === 'KIOSK_ID' ? 'Kiosk ID' : attribute_name,
      attribute_type: lookup('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
      attribute_group: lookup('ATTRIBUTE_GROUPS', 'GENERAL'),
      sequence_order: i + 1,
      is_enabled: true,
      is_mandatory: attribute_name === 'KIOSK_ID',
      is_field_level_attribute: attribute_name in OF_ONE_TYPE,
      ...(attribute_name in OF_ONE_TYPE && {
        table: { name: 'facilities' },
        ref_field: 'facility_type',
        ref_field_value: types[OF_ONE_TYPE[attribute_name]!]._id,
      }),
    })),
  );
}

/**
 * Numbers blocks and entries from 1 in the order they are written; entry numbers start again in
 * each block. The entry whose title equals spotlight exactly links to the spotlight screen, as 'A
 * short tour' does in the Library. Without a spotlight no title matches, and all entries get the
 * APPLICATION screen type.
 */
const blocksOf = ({ blocks = {}, spotlight }: PlaceStory, { lookup }: SeedWork) =>
  completedBlocks(
    Object.entries(blocks).map(([block_name, entries], i) => ({
      block_id: i + 1,
      block_name,
      display_sequence: i + 1,
      block_content: Object.entries(entries).map(([block_content_title, text], n) => ({
        block_content_id: n + 1,
        block_content_title,
        html_content: `<p>${text}</p>`,
        position: lookup('MENU_DRAWER_POSITIONS', 'LEFT'),
        link_to_screen: {
          screen_type: lookup('SCREEN_TYPES', block_content_title === spotlight ? 'FACILITY_SPOTLIGHT' : 'APPLICATION'),
        },
      })),
    })),
  );

/**
 * Stores the scenes of a place and returns just the fields that point to them, ready to be spread
 * into the record.
 */
async function mediaOf(
  { scenes = [] }: PlaceStory,
  demo: DemoEnterprise,
  { work }: SeedWork,
): Promise<Partial<Facility>> {
  // A place without scenes contributes no keys at all, rather than an empty picture path.
  if (!scenes[0]) return {};
  const picture = await keepScene(work, facility, demo, scenes[0]);
  const visuals: Facility['visuals'] = [];
  // Starts again from the first scene, so the picture is also the first visual: ['people', 'fair']
  // gives a picture of people and two visuals.
  for (const scene of scenes) {
    const { folder, file } = await keepScene(work, facility, demo, scene);
    visuals.push({
      visual_file_path: folder,
      visual_file_name: file,
      visual_file_type: 'IMAGE',
      visual_createdAt: work.now.toISOString(),
      original_name: `${scene}.svg`,
    });
  }
  return { facility_image_file_path: picture.folder, facility_image_file_name: picture.file, visuals };
}

/**
 * Builds one enterprise's campus from the top down. The nested helpers share the address, branch,
 * types and story worked out here, so they can run only after those are set.
 */
async function addCampus(demo: DemoEnterprise, seeding: SeedWork): Promise<void> {
  const { work, add, lookup } = seeding;
  // ORIGINS must have an entry for the id of each demo enterprise; the exclamation mark only
  // silences the compiler.
  const [enterprise, origin] = [seeding.enterprise(demo.id), ORIGINS[demo.id]!];
  const own = { path: 'enterprise.enterprise_id', is: demo.id };
  const story = storyOf(demo, { school: SCHOOL, company: COMPANY, platform: COMPANY });
  // Takes primary out, so that the address on the branch and on the facilities does not carry it.
  const { primary: _, ...address } = await addressOf(demo, seeding);
  const { email, phone, phone_country_code } = address;
  const contact_details = { contact_type: lookup('CONTACT_TYPES'), email, phone, phone_country_code };
  // Older data folders have some of these facilities already, and events that name them.
  const earlier = new Map((await work.records.find(facility, own)).map((one) => [one.facility_name, one._id]));
  // Floor ids are drawn in advance, because a floor's plan details are worked out from the record
  // before it is stored, and it must carry its id by then.
  const floorIds = await work.records.nextIds(FLOORS.length);
  const look = await work.records.first(defaultUiSettings, own);
  // Fills in the building and panorama only where no building code is set, so settings that
  // already name a building are left alone.
  if (look && !look.buildingCode?.length) {
    const panorama = Buffer.from(panoramaOf(demo.name, demo.colour));
    const { folder, file } = await keepFile(work, defaultUiSettings, { public: true }, demo.id, panorama, 'svg');
    await work.records.update(defaultUiSettings, look._id, {
      buildingCode: [BUILDING_CODE],
      map_settings: { ...look.map_settings, degree_image_path: folder, degree_image_name: file },
    });
  }

  const names = { branch_name: `${demo.name}, ${demo.address.city}`, branch_short_name: demo.address.city };
  // The branch type depends on the story being the very SCHOOL object, so passing a copy of it
  // would turn a campus into a plant.
  const { _id: branch_id } = await add(branch, {
    enterprise,
    ...names,
    branch_type: lookup('BRANCH_TYPES', story === SCHOOL ? 'CAMPUS' : 'PLANT'),
    branch_sub_type: lookup('BRANCH_SUB_TYPES', 'MAIN'),
    description: demo.about,
    status: lookup('BRANCH_STATUSES', 'ACTIVE'),
    address,
    contact_details,
    preferences: preferencesOf(demo, lookup),
  });
  // Can be built only now, as it needs the id of the stored branch; the facilities all share it.
  const site: BranchRef = { branch_id, ...names };
  const types = await addTypes(seeding, demo.id);
  await addAttributes(seeding, demo.id, types);

  // Keeps a file and returns the two fields that point to it: 'floor_image' gives
  // floor_image_file_path and floor_image_file_name. The keys are put together at run time, so the
  // compiler does not catch a misspelt field.
  const keep = async (field: string, content: string, extension: string) => {
    const { folder, file } = await keepFile(work, facility, { public: true }, demo.id, Buffer.from(content), extension);
    return { [`${field}_file_path`]: folder, [`${field}_file_name`]: file };
  };

  // Stores one place and returns the record, which the caller passes on as the parent of the
  // places inside it. No parent means a place at the top of the tree.
  async function addPlace(
    code: string,
    spot: Spot,
    parent?: Facility,
    more: Partial<Facility> = {},
  ): Promise<Facility> {
    const told = story[code]!;
    const [[name, hd, sp, te], type] = [told.names, types[told.type]];
    // The order of the spreads matters: more comes last, so a floor can turn on
    // is_floor_plan_available and the building can set the roof as its picture.
    const record = {
      enterprise,
      facility_name: name,
      facility_display_name: name,
      facility_code: code,
      branch: site,
      facility_type: referenceTo<FacilityTypeRef>(facility.fields?.facility_type, type),
      parent_facility: parent && { facility_id: parent._id, facility_name: parent.facility_name },
      ...placeBelow(parent, more as Facility),
      facility_icon_file_name: told.icon ?? type.facility_type_icon,
      notes: told.notes && `<p>${told.notes}</p>`,
      status: lookup('FACILITY_STATUSES', 'ACTIVE'),
      address: { ...address, geo_coordinates: latLngOf(origin, spot) },
      contact_details,
      settings: { ...((type.is_transactable || type.is_events_enabled) && WINDOWS), ...flagsOf(type) },
      facilityTypeAttributes: Object.entries(told.attributes ?? {}).map(([attribute_name, value], i) => ({
        _id: i + 1,
        attribute_name,
        attribute_values: [String(value)],
      })),
      kiosk_id: String(told.attributes?.['KIOSK_ID'] ?? ''),
      custom_content_blocks: blocksOf(told, seeding),
      language_translations: translationsOf({ hd, sp, te }, 'display_name') as unknown as FacilityTranslation[],
      is_floor_plan_available: false,
      ...(await mediaOf(told, demo, seeding)),
      ...more,
    };
    // Has to wait until more is merged in, since the flag, the zooms and the file paths arrive
    // with it.
    if (record.is_floor_plan_available) record.floor_plan_details = planDetailsOf(record as Facility);
    // A record that brings its own id, as the floors do, is never matched by name and is always
    // added.
    const id = more._id ? undefined : earlier.get(name);
    return id ? work.records.update(facility, id, record) : add(facility, record);
  }

  const roof = await keep('facility_image', roofOf(demo.name, demo.colour), 'svg');
  const building = await addPlace(BUILDING_CODE, MIDDLE, undefined, roof);
  // Level 0 is the ground floor. Any higher level takes the code FIRST, so a third entry in FLOORS
  // would need a story code of its own.
  for (const [level, rooms] of FLOORS.entries()) {
    const { meta, boundaries, network } = floorFilesOf(origin, level);
    const plan = planOf(level, ({ code }) => story[code]!.names[0], demo.colour);
    const floor = await addPlace(level ? 'FIRST' : 'GROUND', MIDDLE, building, {
      _id: floorIds[level],
      is_floor_plan_available: true,
      floor_plan_details: { start_zoom: 19, final_zoom: 21 },
      ...(await keep('floor_image', plan, 'svg')),
      ...(await keep('meta_data', JSON.stringify(meta), 'json')),
      ...(await keep('boundaries', JSON.stringify(boundaries), 'json')),
      ...(await keep('nav_path', JSON.stringify(network), 'json')),
    });
    // Awaited one at a time, so rooms are stored in layout order.
    for (const room of rooms) await addPlace(room.code, spotOf(room), floor);
    // The kiosk and the gate hang below the ground floor, so upper levels stop here.
    if (level > 0) continue;
    await addPlace('KIOSK1', KIOSK, floor);
    await addPlace('GATE', GATE, floor);
  }
  // Has no parent, so it stands beside the building in the tree, not inside it.
  if (story['TRACK']) await addPlace('TRACK', TRACK);
}

export default seed('campus', 26, async (seeding) => {
  // One enterprise is finished before the next begins.
  for (const demo of DEMO_ENTERPRISES) await addCampus(demo, seeding);
});
