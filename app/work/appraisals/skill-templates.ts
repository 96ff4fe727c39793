import {
  skillTemplate,
  type SkillTemplateElement,
  type SkillTemplateResource,
  type WorkSkillTemplate,
} from '../../../domain/work/appraisals/skill-template.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { skillLineFields, skillPhoneLines } from './skill-lines.ts';
import {
  assignedResourceFields,
  assignedResourceTable,
  dialogIds,
  lastUpdatedAt,
  templateFields,
  thisYearsPeriod,
} from './template-fields.ts';

const BASE = '/admin/workskilltemplates';
const { template_num, template_name, applicable_year, ...period } = templateFields;

export const skillTemplates = kind(skillTemplate, {
  title: 'COMMON_PAGE_TITLES.WORK_SKILL_TEMPLATES',
  recordTitle: 'WORK_SKILLS.TEMPLATE',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    template_num,
    template_name,
    business_entity: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    department: { label: 'COMMON_FIELDS.DEPARTMENT' },
    applicable_year,
    weight_for_self: { label: 'WORK_SKILLS_TEMPLATES.WEIGHT_FOR_SELF' },
    weight_for_supervisor: { label: 'WORK_SKILLS_TEMPLATES.WEIGHT_FOR_SUPERVISOR' },
    weight_for_bu_head: { label: 'WORK_SKILLS_TEMPLATES.WEIGHT_FOR_BU_HEAD' },
    ...period,
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    skill_elements: lineTable<SkillTemplateElement, WorkSkillTemplate>({
      label: 'COMMON_PAGE_TITLES.WORK_SKILL_ELEMENTS',
      name: 'COMMON_PAGE_TITLES.WORK_SKILL',
      fields: skillLineFields,
      phone: skillPhoneLines,
      duplicate: 'COMMON_VALIDATION_MESSAGES.VALID_SKILL_ELEMENT_EXIST',
      ids: dialogIds('exampleModal1', 'exampleModal2', 'exampleModal3'),
    }),
    assigned_resources: lineTable<SkillTemplateResource, WorkSkillTemplate>({
      ...assignedResourceTable,
      fields: {
        ...assignedResourceFields,
        lastupdated: { label: 'WORK_PROJECTS.LAST_UPDATED_BY', control: 'shown', when: lastUpdatedAt.when },
        last_updatedAt: lastUpdatedAt,
      },
      ids: dialogIds('exampleModal4', 'exampleModal5', 'exampleModal6'),
    }),
  },
  actions: { EDIT: {}, VIEW: { only: 'tap' } },
  list: {
    columns: 'getSkillTemplatesColumnHeaders',
    lines: ['template_name', ['template_num', 'applicable_year'], 'department'],
    links: ['template_name'],
  },
  create: { start: thisYearsPeriod },
  edit: {},
  view: {},
});
