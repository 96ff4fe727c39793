import { date, datetime, list, lookup, number } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { type ProjectRef, projectRef } from '../projects/work-project.ts';
import { type WorkResourceRef, workResourceRef } from '../workforce/work-resource.ts';
import {
  type AppraisalTemplateElement,
  type AppraisalTemplateRef,
  resourceListSpec,
  type Level,
  type RatingFactors,
  templateRefSpec,
} from './appraisal-template.ts';

export interface AppraisalElementRating extends AppraisalTemplateElement {
  element_value?: string;
  rating_value?: LookupRef;
  /** The scale, from one end to the other: in replies, and kept with what is confirmed. */
  rating_options?: LookupRef[];
}

export interface AppraisalEffortLine {
  number: string;
  name: string;
  /** Billed, non-billed and all hours. */
  bh: number;
  nbh: number;
  th: number;
}

export interface AppraisalAbsenceLine {
  absence_type: LookupRef;
  absence_type_display_value: string;
  absence_count: number;
}

export interface AppraisalWeekendLine {
  weekend_type_display_value: 'Saturday' | 'Sunday';
  weekend_count: number;
}

export interface AppraisalSummaries {
  effort_log_details: AppraisalEffortLine[];
  absence_log_details: AppraisalAbsenceLine[];
  weekend_details: AppraisalWeekendLine[];
}

/** The summaries are worked out whenever a single appraisal is read. */
export interface WorkAppraisal extends TenantRecord, Partial<AppraisalSummaries> {
  business_entity_name: LookupRef;
  work_resource: WorkResourceRef;
  supervisor?: WorkResourceRef;
  department_head?: WorkResourceRef;
  apparaisal_committee: WorkResourceRef[];
  /** All who hold a role, project leaders included: lists are narrowed by it. */
  raters: { work_resource_id: number }[];
  appraisal_template_name: AppraisalTemplateRef;
  coverage_start_date: string;
  coverage_end_date: string;
  coverage_days: number;
  assigned_date?: string;
  /** The rows of all blocks but the project leaders'. */
  appraisal_elements: AppraisalElementRating[];
  appraisal_self_completed_date?: string;
  appraisal_pl_completed_date?: string;
  appraisal_supervisor_completed_date?: string;
  appraisal_bu_head_completed_date?: string;
  appraisal_committee_completed_date?: string;
  status: LookupRef;
  /** By which it was scored when it was completed, once its template has others. */
  rating_factors?: RatingFactors;
  /** In replies: the blocks that the reader sees, and the one that the reader may fill in and confirm now. */
  may?: { see: readonly Level[]; rate?: Level };
}

/** What the leaders of one of the employee's projects answer. */
export interface WorkAppraisalPL extends TenantRecord {
  business_entity_name: LookupRef;
  work_appraisals_core_id: number;
  work_project: ProjectRef;
  project_leaders: WorkResourceRef[];
  appraisal_elements: AppraisalElementRating[];
  completed_date?: string;
  /** In replies: the reader may not fill it in or confirm it now. */
  disablePLAppraisal?: boolean;
}

export const LONGEST_RESPONSE = 2000;

export const workAppraisal = core<WorkAppraisal>({
  path: 'workappraisals',
  page: 'WORK_APPRAISALS',
  display: 'work_resource.work_resource_name',
  search: ['work_resource.work_resource_name', 'appraisal_template_name.template_name'],
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES'),
    work_resource: workResourceRef(),
    supervisor: workResourceRef(),
    department_head: workResourceRef(),
    apparaisal_committee: resourceListSpec,
    raters: list(),
    appraisal_template_name: templateRefSpec,
    coverage_start_date: date(),
    coverage_end_date: date(),
    coverage_days: number(),
    assigned_date: datetime(),
    status: lookup('WORK_APPRAISAL_STATUSES'),
  },
  indexed: [
    'work_resource.work_resource_id',
    'raters.work_resource_id',
    'appraisal_template_name.template_id',
    'business_entity_name.lookup_id',
    'status.lookup_name',
  ],
  tiles: {
    TOTAL_APPRAISALS: {},
    TOTAL_APPRAISALS_COMPLETED: { 'status.lookup_name': 'AC_DONE' },
    TOTAL_APPRAISALS_IN_REVIEW: {
      'status.lookup_name': ['SELF_DONE', 'PL_DONE', 'SUPERVISOR_DONE', 'DEPARTMENT_HEAD_DONE'],
      is_enabled: true,
    },
    TOTAL_APPRAISALS_WITH_EMPLOYEE: { 'status.lookup_name': 'ASSIGNED', is_enabled: true },
  },
});

export const appraisalPart = core<WorkAppraisalPL>({
  path: 'workappraisalspl',
  page: 'WORK_APPRAISALS',
  display: 'work_project.project_name',
  fields: {
    work_appraisals_core_id: number(),
    work_project: projectRef(),
    project_leaders: resourceListSpec,
    appraisal_elements: list({ required: true }),
  },
  indexed: ['work_appraisals_core_id'],
});
