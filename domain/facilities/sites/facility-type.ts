import { flag, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

export interface FacilityType extends TenantRecord {
  facility_type_name: string;
  is_enabled: boolean;
}

export const facilityType = core<FacilityType>({
  path: 'facilitytypes',
  display: 'facility_type_name',
  fields: { facility_type_name: text({ required: true, max: 120 }), is_enabled: flag(true) },
});
