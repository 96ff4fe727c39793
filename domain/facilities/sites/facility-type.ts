import type { StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { color, flag, list, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

export const FIRST_TYPE_COLOR = '#012f6b';

export interface FacilityTypeRef {
  facility_type_id: number;
  facility_type_name: string;
  facility_type_display_name: string;
}

export interface FacilityType extends TenantRecord {
  /** A code, "-" and a word, as in "L70-Staircase". The map joins floors at facilities whose word is "Staircase". */
  facility_type_name: string;
  facility_type_display_name: string;
  facility_type_icon?: string;
  facility_type_icon_name?: string;
  facility_type_background_color: string;
  /** The map hides such facilities until someone asks for the nearest one. */
  is_special: boolean;
  is_events_enabled: boolean;
  /** Its facilities can be reserved. */
  is_transactable: boolean;
  can_child_be_reserved: boolean;
  facilityTypeAttributes?: StoredAttribute[];
}

export const facilityTypeReference = <Many extends boolean = false>(
  spec: { required?: boolean; fixed?: 'kept'; many?: Many } = {},
) =>
  reference<false, Many>('facilitytypes', {
    id: 'facility_type_id',
    copy: ['facility_type_name', 'facility_type_display_name'],
    shown: ['facility_type_display_name'],
    ...spec,
  });

/** "Staircase" of "L70-Staircase"; a name without a code stays whole. */
export const typeWordOf = (name: string): string => name.replace(/^[A-Z]+\d+-/, '');

export const facilityType = core<FacilityType>({
  path: 'facilitytypes',
  page: 'FACILITY_TYPES',
  display: 'facility_type_name',
  search: ['facility_type_name', 'facility_type_display_name'],
  fields: {
    facility_type_name: text({ required: true, fixed: 'kept', max: 80 }),
    facility_type_display_name: text({ required: true, max: 80 }),
    facility_type_icon: text({ max: 60 }),
    facility_type_icon_name: text({ max: 60 }),
    facility_type_background_color: color(),
    is_special: flag(false),
    is_events_enabled: flag(false),
    is_transactable: flag(false),
    can_child_be_reserved: flag(false),
    facilityTypeAttributes: list({ fixed: 'kept' }),
  },
  unique: [['facility_type_name']],
});
