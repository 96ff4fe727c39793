import { appraisalElement } from '../../../domain/work/appraisals/appraisal-element.ts';
import { skillElement } from '../../../domain/work/appraisals/skill-element.ts';
import { collection } from '../../engine/records/collection.ts';

export default [
  collection(appraisalElement, {
    sort: 'element_num$1',
    pick: { fields: ['element_num', 'element_name', 'element_group'] },
  }),
  collection(skillElement, {
    sort: 'skill_num$1',
    pick: { fields: ['skill_num', 'skill_name', 'skill_group'] },
    import: {
      key: ['skill_num'],
      columns: ['skill_num', 'skill_name', 'skill_group', 'business_entity_name', 'description', 'is_enabled'],
    },
  }),
];
