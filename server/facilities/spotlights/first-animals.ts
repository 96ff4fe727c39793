import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { translationsOf } from '../../../domain/admin/config/languages.ts';
import type { FacilityTranslation } from '../../../domain/facilities/sites/facility-content.ts';
import { facilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { latLngOf } from '../sites/campus/campus-layout.ts';
import { ORIGINS } from '../sites/campus/campus-stories.ts';
import { placeBelow } from '../sites/facility-tree.ts';
import { flagsOf } from '../sites/facility-types.ts';
import { ICONS } from '../sites/ui-icons.ts';
import { ANIMALS } from './animal-stories.ts';
import { addWalk, RIGHT, WELCOME, WRONG, type Words } from './sample-walks.ts';

const SCHOOL = 1;
const ICON = 'fa-paw';
const WELL_DONE: Words = ['That is right', 'बिलकुल सही', 'Correcto', 'సరిగ్గా చెప్పారు'];

const pictureOf = (name: string) => readFile(join(import.meta.dirname, 'pictures', `${name.toLowerCase()}.svg`));

/** The school's nature trail has a figure of each animal that the spotlight camera knows. */
export default seed('animal trail', 47, async (seeding) => {
  const { work, add, lookup } = seeding;
  const enterprise = seeding.enterprise(SCHOOL);
  const own = { path: 'enterprise.enterprise_id', is: SCHOOL };
  const site = (await work.records.first(facility, { all: [own, { path: 'facility_code', is: 'MAIN' }] }))!;
  const type = await add(facilityType, {
    enterprise,
    facility_type_name: 'L60-Animal',
    facility_type_display_name: 'Animal',
    facility_type_icon: ICON,
    facility_type_icon_name: ICONS[ICON],
    facility_type_background_color: '#4d7c0f',
    is_special: false,
    is_events_enabled: false,
    is_transactable: false,
    can_child_be_reserved: false,
  });
  for (const [i, { name, fact, question, answers, reason }] of ANIMALS.entries()) {
    const picture = await keepFile(work, facility, { public: true }, SCHOOL, await pictureOf(name[0]), 'svg');
    const place = await add(facility, {
      enterprise,
      facility_name: name[0],
      facility_display_name: name[0],
      facility_code: `TRAIL${i + 1}`,
      branch: site.branch,
      facility_type: referenceTo(facility.fields?.facility_type, type),
      ...placeBelow(undefined, {} as Facility),
      facility_icon_file_name: ICON,
      facility_image_file_path: picture.folder,
      facility_image_file_name: picture.file,
      notes: `<p>A life-size figure, stop ${i + 1} of the nature trail. ${fact[0]}</p>`,
      status: lookup('FACILITY_STATUSES', 'ACTIVE'),
      address: { ...site.address, geo_coordinates: latLngOf(ORIGINS[SCHOOL]!, [i * 14 - 20, -25 - (i % 2) * 12]) },
      contact_details: site.contact_details,
      settings: flagsOf(type),
      language_translations: translationsOf(
        { hd: name[1], sp: name[2], te: name[3] },
        'display_name',
      ) as unknown as FacilityTranslation[],
      is_floor_plan_available: false,
    });
    const screens = [[WELCOME, name, fact], [RIGHT, WELL_DONE, reason], WRONG] as const;
    await addWalk(place, { screens, question, answers, swapsAnswers: i % 3 !== 1 }, seeding);
  }
});
