import { inject } from '@angular/core';
import type { DatedLine } from '../../../domain/work/workforce/dated-lines.ts';
import { switchProfile, termsOf } from '../../../domain/work/workforce/employment-rules.ts';
import type { EmploymentProfile, WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { enterpriseLookups } from '../../framework/field-groups/field-group.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { FormDialogs } from '../../framework/forms/form-dialogs.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { datedFields } from './personal-lines.ts';
import { today } from './today.ts';

const directionOf = ({ is_enabled }: EmploymentProfile) => (is_enabled ? 'INACTIVATE' : 'ACTIVATE');

async function askAndSwitch(profiles: readonly EmploymentProfile[], place: number) {
  const day = today();
  const direction = directionOf(profiles[place]!);
  const label = `COMMON_BUTTONS.BUTTON_${direction}`;
  const reasons = await inject(FormDialogs).ask({
    title: label,
    text: direction === 'ACTIVATE' ? 'WORK_WORK_PROFILES.ACTIVATE' : undefined,
    submitLabel: label,
    layout: [
      {
        name: `reason_${direction.toLowerCase()}`,
        label: `COMMON_FIELDS.REASON_${direction}`,
        control: 'select',
        required: true,
        options: enterpriseLookups(`REASONS_EMPLOYMENT_${direction}`),
      },
    ],
  });
  return reasons && switchProfile(profiles, place, reasons as Partial<EmploymentProfile>, day);
}

/** A profile that another one follows has no end of its own. */
function lastDay({ values, record, parent }: FormContext<DatedLine>): string {
  const term = termsOf(parent as WorkResource).find(({ line }) => Object.is(line, record));
  const last = term ? term.last : values.effective_end_date;
  return last ? inject(DatesService).dbTimezoneFormat(last) : '';
}

export const employmentLines = lineTable<EmploymentProfile, WorkResource>({
  label: 'WORK_WORK_PROFILES.LINES',
  name: 'WORK_WORK_PROFILES.LINE',
  fields: {
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    resource_number: { label: 'WORK_WORK_PROFILES.WORK_RESOURCE_NUMBER' },
    designation: { label: 'COMMON_FIELDS.WORK_DESIGNATION' },
    employment_role: { label: 'COMMON_FIELDS.ROLE', pick: 0 },
    department: { label: 'COMMON_FIELDS.DEPARTMENT' },
    department_head: { label: 'COMMON_FIELDS.WORK_DEPARTMENT_HEAD' },
    team: { label: 'WORK_WORK_PROFILES.TEAM' },
    team_lead: { label: 'WORK_WORK_PROFILES.TEAM_LEAD' },
    supervisor: { label: 'WORK_WORK_PROFILES.SUPERVISOR' },
    work_location: { label: 'COMMON_FIELDS.LOCATION' },
    probationary_period_in_days: { label: 'WORK_WORK_PROFILES.PROBATION' },
    notice_period_in_days: { label: 'WORK_WORK_PROFILES.NOTICE' },
    availbility_percentage: { label: 'WORK_WORK_PROFILES.AVAILABILITY' },
    current_year_vacation_in_days: { label: 'WORK_WORK_PROFILES.VACATION' },
    voluntary_termination: { label: 'WORK_WORK_PROFILES.TERMINATION' },
    voluntary_termination_reason: { label: 'WORK_WORK_PROFILES.TERMINATION_REASON' },
    ...datedFields<EmploymentProfile>({ required: ({ mode }) => mode === 'create' }, { view: { text: lastDay } }),
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['edit', 'view'], control: 'shown' },
    reason_activate: {
      label: 'COMMON_FIELDS.REASON_ACTIVATE',
      control: 'shown',
      when: ({ values }) => !!values.reason_activate,
    },
    reason_inactivate: {
      label: 'COMMON_FIELDS.REASON_INACTIVATE',
      control: 'shown',
      when: ({ values }) => !!values.reason_inactivate,
    },
  },
  columns: [
    'business_entity_name',
    'resource_number',
    'designation',
    'department',
    'supervisor',
    'effective_start_date',
    'effective_end_date',
    'is_enabled',
  ],
  phone: ['business_entity_name', 'resource_number', 'designation'],
  start: () => ({
    probationary_period_in_days: 0,
    notice_period_in_days: 0,
    availbility_percentage: 100,
    current_year_vacation_in_days: 0,
    effective_start_date: today(),
    effective_end_date: '',
    is_enabled: true,
  }),
  action: {
    label: (line) => `COMMON_BUTTONS.BUTTON_${directionOf(line)}`,
    icon: ({ is_enabled }) => (is_enabled ? 'ban' : 'circle-check'),
    run: askAndSwitch,
  },
  ids: { VIEW: { dialog: 'viewEmploymentModal' } },
});
