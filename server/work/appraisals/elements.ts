import { appraisalElement } from '../../../domain/work/appraisals/appraisal-element.ts';
import { skillElement } from '../../../domain/work/appraisals/skill-element.ts';
import { collection } from '../../engine/records/collection.ts';
import { fixedAfterCreation } from './fixed-fields.ts';

export default [
  collection(appraisalElement, {
    sort: 'element_num$1',
    adapt: fixedAfterCreation('business_entity_name', 'element_num', 'element_group'),
    pick: { fields: ['element_num', 'element_name', 'element_group'] },
  }),
  collection(skillElement, {
    sort: 'skill_num$1',
    adapt: fixedAfterCreation('business_entity_name', 'skill_num', 'skill_group'),
    pick: { fields: ['skill_num', 'skill_name', 'skill_group'] },
    import: {
      key: ['skill_num'],
      columns: ['skill_num', 'skill_name', 'skill_group', 'business_entity_name', 'description', 'is_enabled'],
    },
  }),
];
