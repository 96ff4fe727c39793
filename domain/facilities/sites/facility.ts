import type { AddressEntry, EnterpriseContact, StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { statusRules } from '../../records/action-rules.ts';
import {
  date,
  file,
  files,
  flag,
  image,
  list,
  lookup,
  number,
  object,
  reference,
  richText,
  text,
} from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID, type Rule } from '../../records/rules.ts';
import { branchReference, type BranchRef } from './branch.ts';
import {
  contentBlockSpec,
  facilityTranslationSpec,
  isTakenBlock,
  type FacilityContentBlock,
  type FacilityTranslation,
} from './facility-content.ts';
import { facilityTypeReference, type FacilityTypeRef } from './facility-type.ts';
import {
  boundariesFault,
  isLatLng,
  LARGEST_FLOOR_FILE,
  metaDataFault,
  networkFault,
  SITE_REFUSALS,
} from './floor-files.ts';
import { placeSpecs } from './place-specs.ts';

/** How far ahead and for how long a facility can be booked. A window that is not set limits nothing. */
export interface ReservationWindows {
  advanced_reservation_window_in_days?: number | null;
  early_checkin_window_in_mins?: number | null;
  expiration_grace_period_in_mins?: number | null;
  max_reservation_window_in_hrs?: number | null;
}

/** The flags follow the facility's type. */
export interface FacilitySettings extends ReservationWindows {
  is_special?: boolean;
  is_transactable?: boolean;
  is_events_enabled?: boolean;
}

export interface FacilityVisual {
  visual_file_path: string;
  visual_file_name: string;
  visual_file_type: 'IMAGE' | 'AUDIO' | 'VIDEO';
  visual_createdAt: string;
  original_name?: string;
}

/** The server names the files, relative to the asset base. */
export interface FloorPlanDetails {
  floor_plan_image_file_name?: string;
  floor_meta_data_json?: string;
  path_boundaries_json?: string;
  nav_path_json?: string;
  start_zoom?: number | null;
  final_zoom?: number | null;
}

/** A building, a floor of one, or a point on a floor. A floor is a facility with a plan; its parent is its building. */
export interface Facility extends TenantRecord {
  facility_name: string;
  facility_display_name: string;
  /** Never changes: it names a building's published files and is printed in QR codes. */
  facility_code: string;
  branch: BranchRef;
  facility_type: FacilityTypeRef;
  parent_facility?: { facility_id: number; facility_name: string } | null;
  /** The codes of its ancestors from the top, joined by "=>". */
  parent_facility_hierarchy: string;
  /** The floor on whose plan it is; of a floor, its own id. */
  floor_plan_facilityObj?: number | null;
  /** The coordinates are latitude, then longitude. */
  address?: Partial<AddressEntry> & { geo_coordinates?: number[] };
  contact_details?: EnterpriseContact;
  notes?: string;
  facility_icon_file_name?: string;
  facility_image_file_path?: string;
  facility_image_file_name?: string;
  visuals?: FacilityVisual[];
  custom_content_blocks?: FacilityContentBlock[];
  language_translations?: FacilityTranslation[];
  facilityTypeAttributes?: StoredAttribute[];
  /** A copy of the attribute KIOSK_ID, by which lists search and sort. */
  kiosk_id?: string;
  settings?: FacilitySettings;
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;

  /** Switching it off keeps the uploaded files. */
  is_floor_plan_available?: boolean;
  floor_plan_details?: FloorPlanDetails;
  floor_image_file_path?: string;
  floor_image_file_name?: string;
  meta_data_file_path?: string;
  meta_data_file_name?: string;
  boundaries_file_path?: string;
  boundaries_file_name?: string;
  nav_path_file_path?: string;
  nav_path_file_name?: string;

  degree360_file_path?: string;
  degree360_file_name?: string;
  degree360_created_at?: string;

  /** In pick lists: its ancestors' codes and its own. */
  parent_path?: string;
  /** In replies: whether it, or what it lies in, is closed. */
  is_closed?: boolean;
  /** In replies: the closed branch, building or floor of a facility that is open itself. */
  closed_with?: string;
}

/** A code becomes a folder's name, beside those that are named by floors' ids. */
export const isFacilityCode = (code: string): boolean => /^[A-Z][A-Z\d_-]*$/i.test(code);

export const pathOfFacility = (one: Pick<Facility, 'parent_facility_hierarchy' | 'facility_code'>): string =>
  [one.parent_facility_hierarchy, one.facility_code].filter(Boolean).join('=>');

/** What a floor plan consists of. */
const PLAN_FILES = ['floor_image', 'meta_data', 'nav_path', 'boundaries'] as const;

const planIsWhole: Rule<Facility> = (one) => {
  const lacking = one.is_floor_plan_available && PLAN_FILES.find((name) => !one[`${name}_file_path`]);
  return lacking
    ? { text: `VALIDATION_MESSAGES.${SITE_REFUSALS.FLOOR_FILES_MISSING}`, field: `${lacking}_file_path` }
    : undefined;
};

const blocksDiffer: Rule<Facility> = ({ custom_content_blocks: blocks = [] }) => {
  for (const [place, block] of blocks.entries()) {
    // Blocks may come without the number that the server gives them.
    const others = blocks.slice(0, place).map((one) => ({ ...one, block_id: -1 }));
    const name = (['block_name', 'display_sequence'] as const).find((one) => isTakenBlock(others, block, one));
    if (name)
      return {
        text: 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS',
        field: `custom_content_blocks.${place}.${name}`,
      };
  }
  return undefined;
};

const FLOOR_FILE = { public: true, largest: LARGEST_FLOOR_FILE } as const;

export const facility = core<Facility>({
  path: 'facilities',
  page: 'FACILITIES',
  json: 'FacilitiesData',
  display: 'facility_name',
  search: ['facility_name', 'facility_display_name', 'facility_code', 'kiosk_id'],
  actions: statusRules,
  fields: {
    facility_name: text({ required: true, max: 120 }),
    facility_display_name: text({ required: true, max: 120 }),
    facility_code: text({ max: 40 }),
    branch: branchReference({ required: true }),
    facility_type: facilityTypeReference({ required: true }),
    parent_facility: reference('facilities', {
      id: 'facility_id',
      copy: ['facility_name'],
      within: { 'branch.branch_id': 'branch.branch_id' },
    }),
    notes: richText(),
    facility_icon_file_name: text({ max: 60 }),
    status: lookup('FACILITY_STATUSES'),
    ...placeSpecs({ needsAddress: false }),
    'address.geo_coordinates': list(),
    settings: object(),
    'settings.advanced_reservation_window_in_days': number({ min: 0, max: 3650 }),
    'settings.max_reservation_window_in_hrs': number({ min: 0, max: 8760, decimals: true }),
    'settings.early_checkin_window_in_mins': number({ min: 0, max: 1440 }),
    'settings.expiration_grace_period_in_mins': number({ min: 0, max: 1440 }),
    facilityTypeAttributes: list(),
    custom_content_blocks: contentBlockSpec,
    language_translations: facilityTranslationSpec,

    facility_image_file_path: image('imgFile', 'facility_image_file_name', { public: true }),
    visuals: files('videoFile', { public: true, folder: 'visual_file_path', name: 'visual_file_name', most: 50 }),
    degree360_file_path: file('Degree360Image', 'degree360_file_name', { public: true }),
    degree360_created_at: date(),

    is_floor_plan_available: flag(false),
    floor_plan_details: object(),
    'floor_plan_details.start_zoom': number({ min: 1, max: 24 }),
    'floor_plan_details.final_zoom': number({ min: 1, max: 24 }),
    floor_image_file_path: image('floorImagefile', 'floor_image_file_name', { public: true }),
    meta_data_file_path: file('metadataJson', 'meta_data_file_name', { ...FLOOR_FILE, json: metaDataFault }),
    boundaries_file_path: file('boundariesJson', 'boundaries_file_name', { ...FLOOR_FILE, json: boundariesFault }),
    nav_path_file_path: file('navpathimgFile', 'nav_path_file_name', { ...FLOOR_FILE, json: networkFault }),
    parent_facility_hierarchy: text({ owned: true }),
    floor_plan_facilityObj: number({ owned: true }),
    parent_path: text({ owned: true }),
    kiosk_id: text({ owned: true }),
  },
  rules: [
    planIsWhole,
    blocksDiffer,
    ({ address: { geo_coordinates: point } = {} }) =>
      !point?.length || isLatLng(point) ? undefined : { text: NOT_VALID, field: 'address.geo_coordinates' },
  ],
  unique: [['facility_code']],
  indexed: [
    'facility_name',
    'facility_type.facility_type_id',
    'parent_facility.facility_id',
    'branch.branch_id',
    'status.lookup_name',
  ],
});
