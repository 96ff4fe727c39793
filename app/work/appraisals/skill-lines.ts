import type { WorkSkillElement } from '../../../domain/work/appraisals/skill-element.ts';
import type { SkillTemplateElement } from '../../../domain/work/appraisals/skill-template.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { labelled } from './template-fields.ts';

export const skillLineFields = {
  skill_element: {
    label: 'WORK_SKILLS_TEMPLATES.WORK_SKILL_ELEMENT_NAME',
    fixed: ['edit'],
    changed: ({ chosen }: Pick<FormContext<SkillTemplateElement>, 'chosen'>) => ({
      element_group: chosen<WorkSkillElement>('skill_element')?.skill_group ?? null,
    }),
  },
  'skill_element.element_num': { label: 'WORK_SKILLS_TEMPLATES.WORK_ELEMENT_NUMBER', control: 'shown' },
  element_group: { label: 'WORK_SKILLS_TEMPLATES.WORK_ELEMENT_GROUP', control: 'shown' },
  sequence: { label: 'COMMON_FIELDS.SEQUENCE' },
  weight: { label: 'SPONSOR_BANNERS.SPONSOR_WEIGHT' },
  is_mandatory: { label: 'COMMON_FIELDS.MANDATORY' },
} as const;

const PHONE_LINES = [
  ['skill_element.element_num', 'skill_element'],
  ['element_group'],
  ['sequence', 'weight'],
] as const;

export const skillPhoneLines = (text: (name: keyof typeof skillLineFields) => string): string[] =>
  PHONE_LINES.map((names) => labelled(...names.map((name) => [skillLineFields[name].label, text(name)] as const)));
