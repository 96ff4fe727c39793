import { datetime, flag, lines, lookup, number, reference } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { DatedLine } from '../workforce/dated-lines.ts';
import { yearApplies } from '../workforce/absences/absence-setting.ts';
import { type WorkResourceRef, workResourceRef } from '../workforce/work-resource.ts';
import {
  type AssignedResource,
  assignedResourceSpecs,
  type ElementRef,
  sequenceSpec,
  type Template,
  templateSpecs,
} from './template.ts';

/** The codes of `WORK_APPRAISAL_LEVELS`, in the order of their steps. */
export const LEVELS = ['SELF', 'PROJECT_LEADER', 'SUPERVISOR', 'BU_HEAD', 'APPRAISAL_COMMITTEE'] as const;
export type Level = (typeof LEVELS)[number];

export interface AppraisalTemplateElement {
  appraisal_element: ElementRef;
  element_group?: LookupRef;
  level: LookupRef;
  /** Its scale is the lookup type of the same name. */
  rating_type: LookupRef;
  sequence: number;
  is_mandatory: boolean;
}

export interface RatingAdjustmentEntry {
  level: LookupRef;
  /** Percentage points that are added to the level's score. */
  adjustment_factor: number;
}

export interface RatingWeightageEntry {
  level: LookupRef;
  weightage_factor: number;
}

type Stamps = Pick<DatedLine, 'last_updated_by' | 'last_updatedAt'>;
export type AppraisalTemplateResource = AssignedResource & Stamps;

/** What ratings are worth. */
export interface RatingFactors {
  rating_adjustment_factors: RatingAdjustmentEntry[];
  rating_weightage_factors: RatingWeightageEntry[];
}

export interface WorkAppraisalTemplate extends Template<AppraisalTemplateResource>, RatingFactors {
  business_entity_name: LookupRef;
  apparaisal_committee: WorkResourceRef[];
  appraisal_elements: AppraisalTemplateElement[];
}

export interface AppraisalTemplateRef {
  template_id: number;
  template_name: string;
  applicable_year: number;
}

/** One resource's assignment to a template. */
export interface WorkAppraisalScore extends TenantRecord, Stamps {
  appraisal_template_name: AppraisalTemplateRef;
  work_resource: WorkResourceRef;
  assigned_date?: string;
  is_enabled: boolean;
}

export const isAt = (level: Level) => (row: { level: LookupRef }) => row.level.lookup_name === level;

export const byElementOrder = (a: AppraisalTemplateElement, b: AppraisalTemplateElement): number =>
  a.level.lookup_name.localeCompare(b.level.lookup_name) ||
  (a.element_group?.lookup_name ?? '').localeCompare(b.element_group?.lookup_name ?? '') ||
  a.sequence - b.sequence;

const level = lookup('WORK_APPRAISAL_LEVELS', { required: true });
const perLevel = { unique: ['level.lookup_id'], withoutIds: true } as const;

export const resourceListSpec = reference('workresources', {
  id: 'work_resource_id',
  copy: ['work_resource_name'],
  many: true,
});
export const templateRefSpec = reference('workappraisaltemplates', {
  id: 'template_id',
  copy: ['template_name', 'applicable_year'],
});

export const appraisalTemplate = core<WorkAppraisalTemplate>({
  path: 'workappraisaltemplates',
  page: 'WORK_APPRAISAL_TEMPLATES',
  display: 'template_name',
  search: ['template_name', 'template_num'],
  fields: {
    ...templateSpecs,
    template_num: { ...templateSpecs.template_num, fixed: 'kept' },
    applicable_year: { ...templateSpecs.applicable_year, fixed: 'kept' },
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: 'kept' }),
    apparaisal_committee: { ...resourceListSpec, required: true },
    rating_adjustment_factors: lines<RatingAdjustmentEntry>({
      fields: { level, adjustment_factor: number({ required: true, min: -100, max: 100, decimals: true }) },
      ...perLevel,
    }),
    rating_weightage_factors: lines<RatingWeightageEntry>({
      fields: { level, weightage_factor: number({ required: true, min: 0, max: 1000, decimals: true }) },
      ...perLevel,
    }),
    appraisal_elements: lines<AppraisalTemplateElement>({
      fields: {
        appraisal_element: reference('workappraisalelements', {
          id: 'element_id',
          copy: ['element_name', 'element_num'],
          required: true,
        }),
        element_group: lookup('WORK_APPRAISAL_ELEMENT_GROUPS'),
        level,
        rating_type: lookup('WORK_APPRAISAL_RATING_TYPES', { required: true }),
        sequence: sequenceSpec,
        is_mandatory: flag(false),
      },
      unique: ['appraisal_element.element_id', 'level.lookup_id'],
      withoutIds: true,
      max: 250,
      // Administrators can add codes to the lookup, but nobody would answer at such a level.
      rules: [
        ({ level: at }) =>
          !at || LEVELS.some((one) => isAt(one)({ level: at }))
            ? undefined
            : { text: 'WORK_APPRAISALS.LEVEL_WITHOUT_RATER', field: 'level' },
      ],
    }),
    assigned_resources: lines<AppraisalTemplateResource>({
      fields: assignedResourceSpecs,
      unique: ['work_resource_id'],
      withoutIds: true,
    }),
  },
  rules: [yearApplies, endsAfter('effective_start_date', 'effective_end_date', { or: 'sameDay' })],
  unique: [['template_num']],
});

export const appraisalScore = core<WorkAppraisalScore>({
  path: 'workappraisalscore',
  page: 'WORK_APPRAISAL_TEMPLATES',
  display: 'work_resource.work_resource_name',
  fields: { appraisal_template_name: templateRefSpec, work_resource: workResourceRef(), assigned_date: datetime() },
  indexed: ['appraisal_template_name.template_id'],
});
