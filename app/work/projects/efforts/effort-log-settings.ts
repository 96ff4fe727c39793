import { inject } from '@angular/core';
import {
  type EffortLogSettings,
  effortLogSettings,
} from '../../../../domain/work/projects/efforts/effort-log-settings.ts';
import { midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { withZeros } from '../../workforce/time-record-fields.ts';

const BASE = '/configoptions/workeffortlogsettings';
const FIRST_PERIOD_DAYS = 10;

const labelled = (name: string) => ({ label: `WORK_EFFORT_LOGS.WORK_${name}` });
const entityOf = ({ business_entity_name }: EffortLogSettings) =>
  inject(LookupNames).lookupLanguageTranslations(business_entity_name.lookup_id);

export const effortSettings = kind(effortLogSettings, {
  title: 'COMMON_PAGE_TITLES.WORK_EFFORT_LOG_SETTINGS',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    effort_log_approver: { ...labelled('EFFORT_LOG_APPROVER'), pick: 0 },
    effective_start_date: { label: 'COMMON_FIELDS.START_DATE' },
    effective_end_date: { label: 'COMMON_FIELDS.END_DATE' },
    ...inSection<EffortLogSettings>('WORK_EFFORT_LOGS.WHO_MAY', {
      can_approved_effort_log_be_modified: labelled('CAN_APPROVED_EFFORT_LOG_BE_MODIFIED'),
      can_approver_edit_submitted_effort_log: labelled('CAN_APPROVER_EDIT_SUBMITTED_EFFORT_LOG'),
      can_approver_delete_submitted_effort_log: labelled('CAN_APPROVER_DELETE_SUBMITTED_EFFORT_LOG'),
      can_supervisor_create_effort_log: labelled('CAN_SUPERVISOR_CREATE_EFFORT_LOG'),
      can_PL_create_effort_log: labelled('CAN_PL_CREATE_EFFORT_LOG'),
      can_BU_head_create_effort_log: labelled('CAN_BU_HEAD_CREATE_EFFORT_LOG'),
    }),
    ...inSection<EffortLogSettings>('WORK_EFFORT_LOGS.TIME_LIMITS', {
      days_past_to_create_effort_log: labelled('DAYS_PAST_TO_CREATE_EFFORT_LOG'),
      days_past_to_edit_rejected_effort_log: labelled('DAYS_PAST_TO_EDIT_REJECTED_EFFORT_LOG'),
      days_past_to_edit_approved_log: labelled('DAYS_PAST_TO_EDIT_APPROVED_EFFORT_LOG'),
    }),
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getWorkEffortLogssettings',
    cells: withZeros(
      'days_past_to_create_effort_log',
      'days_past_to_edit_rejected_effort_log',
      'days_past_to_edit_approved_log',
    ),
    lines: ['business_entity_name', ['effective_start_date', 'effective_end_date'], 'effort_log_approver'],
  },
  create: {
    start() {
      const today = inject(DatesService).today();
      return { effective_start_date: today, effective_end_date: midnightOf(today, FIRST_PERIOD_DAYS) };
    },
  },
  edit: { title: entityOf },
  view: {},
});
