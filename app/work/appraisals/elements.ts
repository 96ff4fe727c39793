import { appraisalElement } from '../../../domain/work/appraisals/appraisal-element.ts';
import { skillElement } from '../../../domain/work/appraisals/skill-element.ts';
import { enterpriseLink } from '../../framework/columns/enterprise-link.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { importing } from '../../framework/lists/header-actions.ts';

const last = {
  business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
  description: { label: 'COMMON_FIELDS.DESCRIPTION' },
  is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
} as const;
const pages = { actions: { EDIT: {}, VIEW: { only: 'tap' } }, create: {}, edit: {}, view: {} } as const;

export const appraisalElements = kind(appraisalElement, {
  ...pages,
  title: 'COMMON_PAGE_TITLES.WORK_APPRAISAL_ELEMENTS',
  base: '/admin/workappraisalelements',
  paths: { list: '/admin/workappraisalelements/list' },
  fields: {
    element_num: { label: 'WORK_SKILLS_TEMPLATES.WORK_ELEMENT_NUMBER' },
    element_name: { label: 'COMMON_PAGE_TITLES.ELEMENT_NAME' },
    element_group: { label: 'WORK_SKILLS_TEMPLATES.WORK_ELEMENT_GROUP', pick: 0 },
    ...last,
  },
  list: {
    columns: 'getAppraisalElementsColumnHeaders',
    lines: ['element_name', ['element_num', 'element_group']],
    links: ['element_name'],
  },
});

export const skillElements = kind(skillElement, {
  ...pages,
  title: 'COMMON_PAGE_TITLES.WORK_SKILL_ELEMENTS',
  base: '/admin/workskillelements',
  paths: { list: '/admin/workskillelements/list' },
  fields: {
    skill_num: { label: 'WORK_SKILLS.WORK_SKILL_NUMBER' },
    skill_name: { label: 'WORK_SKILLS.WORK_SKILL_NAME' },
    skill_group: { label: 'WORK_SKILLS.WORK_SKILL_GROUP', pick: 0 },
    ...last,
  },
  list: {
    columns: 'getSkillElementsColumnHeaders',
    cells: { 'enterprise.short_name': enterpriseLink },
    lines: ['skill_name', ['skill_num', 'skill_group']],
    links: ['skill_name'],
    header: { IMPORT: importing('workskillelements') },
  },
});
