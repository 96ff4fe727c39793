import { page } from '../../engine/pages/page.ts';

const appraisals = {
  application: 'WORK',
  tables: ['workappraisals'],
  searchFields: ['work_resource', 'appraisal_template_name.template_name', 'status', 'coverage_end_date'],
};
const skills = {
  application: 'WORK',
  tables: ['workskills'],
  searchFields: ['work_resource', 'skill_template_name.template_name', 'status', 'applicable_year', 'logged_date'],
};

export default [
  page('WORK_APPRAISALS', {
    ...appraisals,
    names: { en: 'Appraisals', hd: 'मूल्यांकन', sp: 'Evaluaciones', te: 'పనితీరు సమీక్షలు' },
    route: '/workresourcetransactions/workappraisals/list',
    // Members get only the appraisals in which they hold a role.
    access: { member: ['VIEW', 'EDIT', 'STATS'] },
    places: [{ menu: 'WORK', icon: 'clipboard-check', order: 150 }],
  }),
  page('WORK_SKILLS', {
    ...skills,
    names: { en: 'Skill appraisals', hd: 'कौशल मूल्यांकन', sp: 'Evaluaciones de competencias', te: 'నైపుణ్య సమీక్షలు' },
    route: '/workresourcetransactions/workskills/list',
    access: { member: ['VIEW', 'EDIT'] },
    places: [{ menu: 'WORK', icon: 'screwdriver-wrench', order: 160 }],
  }),
  page('WORK_RESOURCE_APPRAISALS', {
    ...appraisals,
    names: {
      en: 'Employee appraisals',
      hd: 'कर्मचारी के मूल्यांकन',
      sp: 'Evaluaciones del empleado',
      te: 'ఉద్యోగి పనితీరు సమీక్షలు',
    },
    route: '/workresources/:id/workappraisals/list',
    access: { admin: ['VIEW'] },
    places: [{ menu: 'WORK', icon: 'clipboard-check', order: 320, below: 'WORK_RESOURCES' }],
  }),
  page('WORK_RESOURCE_SKILLS', {
    ...skills,
    names: { en: 'Employee skills', hd: 'कर्मचारी के कौशल', sp: 'Competencias del empleado', te: 'ఉద్యోగి నైపుణ్యాలు' },
    route: '/workresources/:id/workskills/list',
    access: { admin: ['VIEW'] },
    places: [{ menu: 'WORK', icon: 'screwdriver-wrench', order: 321, below: 'WORK_RESOURCES' }],
  }),
  page('WORK_APPRAISAL_TEMPLATES', {
    names: { en: 'Appraisal templates', hd: 'मूल्यांकन टेम्पलेट', sp: 'Plantillas de evaluación', te: 'పనితీరు సమీక్ష టెంప్లేట్‌లు' },
    application: 'WORK',
    route: '/admin/workappraisaltemplates/list',
    tables: ['workappraisaltemplates', 'workappraisalscore'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'WORK', icon: 'clipboard-list', order: 400 }],
    searchFields: ['template_name', 'template_num', 'applicable_year', 'business_entity_name'],
  }),
  page('WORK_APPRAISAL_ELEMENTS', {
    names: { en: 'Appraisal elements', hd: 'मूल्यांकन तत्व', sp: 'Elementos de evaluación', te: 'పనితీరు సమీక్ష అంశాలు' },
    application: 'WORK',
    route: '/admin/workappraisalelements/list',
    tables: ['workappraisalelements'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'WORK', icon: 'list-check', order: 410 }],
    searchFields: false,
  }),
  page('WORK_SKILL_TEMPLATES', {
    names: { en: 'Skill templates', hd: 'कौशल टेम्पलेट', sp: 'Plantillas de competencias', te: 'నైపుణ్య టెంప్లేట్‌లు' },
    application: 'WORK',
    route: '/admin/workskilltemplates/list',
    tables: ['workskilltemplates'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'WORK', icon: 'table-list', order: 420 }],
    searchFields: ['template_name', 'template_num', 'applicable_year', 'department', 'business_entity'],
  }),
  page('WORK_SKILL_ELEMENTS', {
    names: { en: 'Skill elements', hd: 'कौशल तत्व', sp: 'Elementos de competencia', te: 'నైపుణ్య అంశాలు' },
    application: 'WORK',
    route: '/admin/workskillelements/list',
    tables: ['workskillelements'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'IMPORT'] },
    places: [{ menu: 'WORK', icon: 'toolbox', order: 430 }],
  }),
];
