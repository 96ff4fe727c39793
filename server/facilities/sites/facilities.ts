import { completedBlocks, completedTranslations } from '../../../domain/facilities/sites/facility-content.ts';
import { facilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { facility, isFacilityCode, pathOfFacility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { SITE_REFUSALS } from '../../../domain/facilities/sites/floor-files.ts';
import { kioskIdOf } from '../../../domain/facilities/sites/kiosk.ts';
import { mediaKindOfFile } from '../../../domain/media/media-kind.ts';
import { hasStatus } from '../../../domain/records/action-rules.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { given, ruleBroken } from '../../engine/http/refusal.ts';
import { among } from '../../engine/records/among.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { countAhead } from '../reservations/room-holds.ts';
import { locationOf, locationOfPerson } from './building-locations.ts';
import { checkedParent, closedAmong, closedIds, moveDescendants, placeBelow } from './facility-tree.ts';
import { flagsOf } from './facility-types.ts';
import { checkFloorFiles, planDetailsOf } from './floor-plans.ts';
import { floor, maplocate } from './map-reads.ts';
import { iconNamed } from './ui-icons.ts';

async function identify(draft: Draft<Facility>, work: Work, before?: Facility): Promise<void> {
  // A floor names itself, so the id is needed before the record is stored.
  if (!before) draft._id = await work.records.nextId();
  draft.facility_code =
    before?.facility_code ?? (draft.facility_code?.trim().toUpperCase() || `F${draft._id ?? before?._id}`);
  if (!isFacilityCode(draft.facility_code)) throw ruleBroken(SITE_REFUSALS.BAD_CODE, 'Not a facility code');
  draft.status ||= before?.status ?? (await lookupRef(work, 'FACILITY_STATUSES', 'ACTIVE'));
}

function mediaKindOf(name: string, allowed: readonly string[]) {
  const kind = mediaKindOfFile(name);
  if (kind === 'OTHER' || !allowed.includes(kind)) throw ruleBroken(SITE_REFUSALS.NOT_MEDIA, 'Not a media file');
  return kind;
}

function describeMedia(draft: Draft<Facility>, now: Date): void {
  if (draft.degree360_file_name) mediaKindOf(draft.degree360_file_name, ['IMAGE', 'VIDEO']);
  for (const visual of draft.visuals ?? []) {
    visual.visual_file_type ??= mediaKindOf(visual.visual_file_name, ['IMAGE', 'AUDIO', 'VIDEO']);
    visual.visual_createdAt ??= now.toISOString();
  }
}

export const facilities = collection(facility, {
  access: { read: 'guests' },
  deep: ['address', 'contact_details', 'settings', 'floor_plan_details'],
  /** Pickers don't offer what lies in a closed floor or building. What names it already keeps it. */
  async visible({ work, picking, query }) {
    if (!picking || !query) return undefined;
    const asked = Number(query['enterprise.enterprise_id'] ?? work.caller.enterprise.enterprise_id);
    return { not: { path: '_id', is: await closedIds(work, asked) } };
  },
  attributes: [
    { field: 'facilityTypeAttributes', changed: 'facilityTypeAttributes', added: 'newFacilityTypeAttributes' },
  ],
  sort: 'facility_name$1',
  sortAs: { facility_type: 'facility_type.facility_type_name' },
  filters: {
    facility_code: ({ value: code }) => ({ path: 'facility_code', is: code.trim() }),
    facilityTypeIds: among('facility_type.facility_type_id'),
  },
  pick: {
    fields: [
      'facility_display_name',
      'facility_code',
      'branch',
      'facility_type',
      'settings',
      'facilityTypeAttributes',
      'address',
      'parent_path',
      'floor_plan_facilityObj',
    ],
  },
  reads: {
    building: {
      openTo: 'guests',
      async run({ work, record }) {
        return locationOf(work, given(record));
      },
    },
    personbuilding: { openTo: 'external', foreignId: true, run: ({ work, id = 0 }) => locationOfPerson(work, id) },
    floor,
    maplocate,
    /** How many reservations and events are still to take place there, or in a room inside. */
    ahead: {
      right: 'INACTIVATE',
      async run({ work, record }) {
        return { count: await countAhead(work, [given(record)._id]) };
      },
    },
  },

  async beforeWrite({ draft, work, before }) {
    await identify(draft, work, before);
    describeMedia(draft, work.now);
    if (draft.facility_icon_file_name) await iconNamed(work, draft.facility_icon_file_name);
    const whole = { ...before, ...draft } as Facility;
    const type = await work.records.get(facilityType, whole.facility_type.facility_type_id);
    const blocks = completedBlocks(whole.custom_content_blocks ?? []);
    Object.assign(draft, {
      ...placeBelow(await checkedParent(work, whole), whole),
      facility_icon_file_name: whole.facility_icon_file_name || type?.facility_type_icon,
      kiosk_id: kioskIdOf(whole),
      settings: { ...whole.settings, ...flagsOf(type!) },
      floor_plan_details: planDetailsOf(whole),
      custom_content_blocks: blocks,
      language_translations: completedTranslations(whole.language_translations ?? [], blocks),
    });
    await checkFloorFiles(work, whole);
  },
  async afterWrite({ record: stored, work, before }) {
    const placeOf = (one: Facility) => [pathOfFacility(one), one.floor_plan_facilityObj, one.branch?.branch_id].join();
    if (before && placeOf(before) !== placeOf(stored)) await moveDescendants(work, stored);
  },
  async present({ records, work }) {
    const closed = await closedAmong(work, records);
    for (const one of records) {
      one.parent_path = pathOfFacility(one);
      one.is_closed = closed.has(one._id);
      if (hasStatus('ACTIVE')(one)) one.closed_with = closed.get(one._id);
    }
  },
});

export default facilities;
