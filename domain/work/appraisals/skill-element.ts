import { flag, lookup, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

export interface WorkSkillElement extends TenantRecord {
  business_entity_name: LookupRef;
  skill_num: string;
  skill_name: string;
  skill_group: LookupRef;
  description?: string;
}

export const skillElement = core<WorkSkillElement>({
  path: 'workskillelements',
  page: 'WORK_SKILL_ELEMENTS',
  display: 'skill_name',
  search: ['skill_name', 'skill_num'],
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: 'kept' }),
    skill_num: text({ required: true, fixed: 'kept', max: 30 }),
    skill_name: text({ required: true, max: 200 }),
    skill_group: lookup('WORK_SKILL_GROUPS', { required: true, fixed: 'kept' }),
    description: text({ max: 1000 }),
    is_enabled: flag(true),
  },
  unique: [['skill_num']],
});
