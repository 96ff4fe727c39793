import type { AttributeDefinition } from '../../admin/config/attribute-definition.ts';
import { statusRules } from '../../records/action-rules.ts';
import { reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import { branchReference } from './branch.ts';
import { facility, type Facility } from './facility.ts';

/** The attribute that makes a facility a kiosk. */
export const KIOSK_ID = 'KIOSK_ID';

export function kioskIdOf({ facilityTypeAttributes }: Pick<Facility, 'facilityTypeAttributes'>): string {
  const attribute = facilityTypeAttributes?.find(({ attribute_name }) => attribute_name === KIOSK_ID);
  return String(attribute?.attribute_values?.[0] ?? '');
}

/** The facility type for which an enterprise has defined the kiosk id, if it has tied it to one. */
export function kioskTypeIdIn(definitions: readonly AttributeDefinition[]): number | undefined {
  const tied = definitions.find((one) => one.attribute_name === KIOSK_ID && one.is_field_level_attribute);
  return Number(tied?.ref_field_value) || undefined;
}

/** The facilities that have a kiosk id. A new one is placed at another facility, whose type the form sends. */
export const kiosk = core<Facility>({
  path: 'kiosks',
  page: 'KIOSK',
  display: 'facility_name',
  actions: statusRules,
  rules: facility.rules,
  fields: {
    ...facility.fields,
    kiosk_id: text({ required: true, max: 40 }),
    facility_display_name: text({ max: 120 }),
    branch: branchReference({ owned: true }),
    parent_facility: reference('facilities', {
      id: 'facility_id',
      copy: ['facility_name'],
      required: true,
      within: { 'facility_type.facility_type_id': 'facility_type.facility_type_id' },
      strict: false,
    }),
  },
});
