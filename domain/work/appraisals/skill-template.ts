import { flag, lines, lookup, number, reference } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef } from '../../records/references.ts';
import { yearApplies } from '../workforce/absences/absence-setting.ts';
import {
  type AssignedResource,
  assignedResourceSpecs,
  type ElementRef,
  sequenceSpec,
  type Template,
  templateSpecs,
} from './template.ts';

export const SKILL_RATERS = ['self', 'supervisor', 'bu_head'] as const;
export type SkillRater = (typeof SKILL_RATERS)[number];
export type RaterWeights = Record<`weight_for_${SkillRater}`, number>;

export interface SkillTemplateElement {
  skill_element: ElementRef;
  element_group?: LookupRef;
  sequence: number;
  weight: number;
  is_mandatory: boolean;
}

export interface SkillTemplateResource extends AssignedResource {
  _id?: number;
  /** Who had last changed the work resource when it was assigned, by id and by name, and when. */
  last_updated_by?: number;
  lastupdated?: string;
  last_updatedAt?: string;
}

export interface WorkSkillTemplate extends Template<SkillTemplateResource>, RaterWeights {
  business_entity: LookupRef;
  department: LookupRef;
  skill_elements: SkillTemplateElement[];
}

const weight = number({ required: true, min: 0, max: 1000, decimals: true });

export const skillLineSpecs = {
  skill_element: reference('workskillelements', {
    id: 'element_id',
    copy: { element_name: 'skill_name', element_num: 'skill_num' },
    required: true,
  }),
  element_group: lookup('WORK_SKILL_GROUPS'),
  sequence: sequenceSpec,
  weight,
  is_mandatory: flag(false),
};

export const skillTemplate = core<WorkSkillTemplate>({
  path: 'workskilltemplates',
  page: 'WORK_SKILL_TEMPLATES',
  display: 'template_name',
  search: ['template_name', 'template_num'],
  fields: {
    ...templateSpecs,
    business_entity: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
    department: lookup('WORK_DEPARTMENTS', { required: true }),
    weight_for_self: weight,
    weight_for_supervisor: weight,
    weight_for_bu_head: weight,
    skill_elements: lines<SkillTemplateElement>({
      fields: skillLineSpecs,
      unique: ['skill_element.element_id'],
      withoutIds: true,
      max: 250,
    }),
    assigned_resources: lines<SkillTemplateResource>({
      fields: assignedResourceSpecs,
      unique: ['work_resource_id'],
      owned: ['last_updated_by', 'lastupdated', 'last_updatedAt'],
    }),
  },
  rules: [yearApplies, endsAfter('effective_start_date', 'effective_end_date', { or: 'sameDay' })],
  unique: [['template_num']],
});
