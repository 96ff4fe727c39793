import { flag, lookup, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

/** One item on which employees are appraised. */
export interface WorkAppraisalElement extends TenantRecord {
  business_entity_name: LookupRef;
  element_num: string;
  element_name: string;
  element_group: LookupRef;
  description?: string;
}

export const appraisalElement = core<WorkAppraisalElement>({
  path: 'workappraisalelements',
  page: 'WORK_APPRAISAL_ELEMENTS',
  display: 'element_name',
  search: ['element_name', 'element_num'],
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: 'kept' }),
    element_num: text({ required: true, fixed: 'kept', max: 30 }),
    element_name: text({ required: true, max: 200 }),
    element_group: lookup('WORK_APPRAISAL_ELEMENT_GROUPS', { required: true, fixed: 'kept' }),
    description: text({ max: 1000 }),
    is_enabled: flag(true),
  },
  unique: [['element_num']],
});
