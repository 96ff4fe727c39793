import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { kind } from '../../framework/kinds/kind.ts';

export const workResources = kind(workResource, {
  title: 'COMMON_PAGE_TITLES.WORK_RESOURCES',
  base: '/workresources/workresources',
  fields: {
    f_name: { label: 'COMMON_FIELDS.FIRST_NAME' },
    l_name: { label: 'COMMON_FIELDS.LAST_NAME' },
    'employment_profiles.department': { label: 'COMMON_FIELDS.DEPARTMENT' },
    'employment_profiles.designation': { label: 'COMMON_FIELDS.WORK_DESIGNATION' },
    joining_date: { label: 'WORK_PAYROLL.WORK_PAY_JOINING_DATE' },
  },
  actions: { VIEW: {} },
  list: { columns: 'getWorkresourcesColumnHeaders' },
  view: {},
});
