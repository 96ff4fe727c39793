import { date, flag, lookup, number } from '../../../records/fields.ts';
import { endsAfter } from '../../../records/period-rules.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../records/references.ts';
import { dayOf } from '../../workforce/time-record.ts';

/** An empty number of days sets no limit. */
export interface EffortLogRules {
  effort_log_approver?: LookupRef;
  can_approved_effort_log_be_modified: boolean;
  can_approver_edit_submitted_effort_log: boolean;
  can_approver_delete_submitted_effort_log: boolean;
  can_supervisor_create_effort_log: boolean;
  can_PL_create_effort_log: boolean;
  can_BU_head_create_effort_log: boolean;
  days_past_to_create_effort_log?: number | null;
  days_past_to_edit_rejected_effort_log?: number | null;
  days_past_to_edit_approved_log?: number | null;
}

export interface EffortLogSettings extends TenantRecord, EffortLogRules {
  business_entity_name: LookupRef;
  effective_start_date: string;
  effective_end_date: string;
}

/** What holds on days that no settings cover. */
export const DEFAULT_RULES: EffortLogRules = {
  can_approved_effort_log_be_modified: false,
  can_approver_edit_submitted_effort_log: true,
  can_approver_delete_submitted_effort_log: true,
  can_supervisor_create_effort_log: true,
  can_PL_create_effort_log: true,
  can_BU_head_create_effort_log: true,
};

/** The settings of a business entity whose period holds the day; of several, those that began last. */
export const rulesOn = (
  all: readonly EffortLogSettings[],
  entity: LookupRef | undefined,
  day: string,
): EffortLogRules =>
  all
    .filter((one) => one.business_entity_name.lookup_id === entity?.lookup_id)
    .filter((one) => dayOf(one.effective_start_date) <= dayOf(day) && dayOf(day) <= dayOf(one.effective_end_date))
    .toSorted((a, b) => a.effective_start_date.localeCompare(b.effective_start_date) || a._id - b._id)
    .at(-1) ?? DEFAULT_RULES;

const days = number({ min: 0, max: 3650 });

export const effortLogSettings = core<EffortLogSettings>({
  path: 'workeffortlogsettings',
  page: 'WORK_EFFORT_LOG_SETTINGS',
  display: 'business_entity_name.lookup_name',
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: true }),
    effort_log_approver: lookup('WORK_APPROVAL_ROLES', { required: true }),
    can_approved_effort_log_be_modified: flag(true),
    can_approver_edit_submitted_effort_log: flag(true),
    can_approver_delete_submitted_effort_log: flag(true),
    can_supervisor_create_effort_log: flag(true),
    can_PL_create_effort_log: flag(true),
    can_BU_head_create_effort_log: flag(true),
    days_past_to_create_effort_log: days,
    days_past_to_edit_rejected_effort_log: days,
    days_past_to_edit_approved_log: days,
    effective_start_date: date({ required: true }),
    effective_end_date: date({ required: true }),
  },
  rules: [endsAfter('effective_start_date', 'effective_end_date', { or: 'sameDay' })],
});
