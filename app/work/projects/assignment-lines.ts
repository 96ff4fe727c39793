import { inject } from '@angular/core';
import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import { later, showDate } from '../../../domain/dates/date-text.ts';
import { wholeMinute } from '../../../domain/dates/time-window.ts';
import { specAt } from '../../../domain/records/field-specs.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { overlaps, type PayType, type ResourceAssignment } from '../../../domain/work/projects/resource-assignment.ts';
import type { WorkItem, WorkTask } from '../../../domain/work/projects/work-item.ts';
import { currentProfile, type WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { isBlank } from '../../framework/controls/field-control.ts';
import { enterpriseLookups } from '../../framework/field-groups/field-group.ts';
import type { FormContext, FormPlace } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { lastChangeFields } from './work-fields.ts';

type Context = FormContext<ResourceAssignment>;

const EXISTS = 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS';

async function payTypesOf(id: number, { path }: AnyCore): Promise<PayType[]> {
  const { rows } = await inject(AuthService).read<{ rows: { pay_type: PayType }[] }>(
    `api/v1/${path}?type=paytypes&work_resource_id=${id}`,
    { fresh: true },
  );
  return rows.map(({ pay_type }) => pay_type);
}

/** The person's pay types, and the line's own even if its pay profile has ended. */
async function payTypes(core: AnyCore, { values, record }: Context) {
  if (!values.work_resource_id) return [];
  const types = await payTypesOf(values.work_resource_id, core);
  const own = record?.pay_type;
  if (own && !types.some(({ pay_setting_id }) => pay_setting_id === own.pay_setting_id)) types.push(own);
  return types.map((type) => ({ ...type, ID: type.pay_setting_id, NAME: type.pay_type_name }));
}

const newLine = () => ({ effective_start_date: wholeMinute(new Date()) });

/** The line of the person for whom a task or a ticket is made. Without a role and a pay type they can't have one. */
export async function firstLines(core: AnyCore, resource: WorkResource, place: Pick<FormPlace, 'enterprise'>) {
  const roles = specAt(core.fields, 'resource_assignments.task_role') as { type: LookupType };
  const [[pay_type], [role]] = await Promise.all([
    payTypesOf(resource._id, core),
    enterpriseLookups(roles.type)(place),
  ]);
  const employment_role = currentProfile(resource)?.employment_role;
  if (!employment_role || !pay_type) return [];
  const { _id: work_resource_id, work_resource_name } = resource;
  const task_role = role && { lookup_id: role.lookup_id, lookup_name: role.lookup_name };
  return [{ ...newLine(), work_resource_id, work_resource_name, employment_role, pay_type, task_role, enabled: true }];
}

const startInForms: KindField<ResourceAssignment>['view'] = {
  text: ({ values: { effective_start_date: start } }) =>
    start ? showDate(later(new Date(start), inject(DatesService).ownOffset(), 'minute'), 'DD-MMM-YYYY HH:mm') : '',
};

/** The table of those who work on a task or a ticket. */
export const assignmentTable = (core: AnyCore, roleLabel: string, inForm = false) =>
  lineTable<ResourceAssignment, WorkTask>({
    label: 'WORK_PROJECTS.RESOURCES',
    name: 'WORK_INFRA_ELEMENTS.ASSIGNMENT',
    fields: {
      work_resource_id: {
        label: 'WORK_PROJECTS.WORK_RESOURCE',
        fixed: ['edit'],
        clears: ['pay_type'],
        changed: ({ chosen }) => ({
          employment_role: chosen<WorkResource>('work_resource_id')?.employment_profile?.[0]?.employment_role ?? null,
        }),
      },
      employment_role: { label: 'WORK_PROJECTS.EMPLOYMENT_ROLE', locked: true },
      pay_type: {
        label: 'WORK_PROJECTS.WORK_PAYMENT_BREAKDOWN_TYPE',
        control: 'select',
        required: true,
        options: (context) => payTypes(core, context),
        dependsOn: ['work_resource_id'],
        missing: 'WORK_PROJECTS.NO_PAY_PROFILE',
        pick: 0,
        store: ({ ID, NAME }) => ({ pay_setting_id: ID, pay_type_name: NAME }),
      },
      task_role: { label: roleLabel, pick: 0 },
      percentage_contribution: { label: 'WORK_PROJECTS.WORK_PERCENTAGE_CONTRIBUTION' },
      enabled: { label: 'COMMON_FIELDS.ENABLED' },
      effective_start_date: { label: 'COMMON_FIELDS.START_DATE', ...(inForm && { view: startInForms }) },
      effective_end_date: { label: 'COMMON_FIELDS.END_DATE', locked: ({ record }) => !!record?.effective_end_date },
      ...lastChangeFields,
    },
    columns: ['work_resource_id', 'task_role', 'percentage_contribution', 'effective_start_date', 'enabled'],
    start: newLine,
    rules: [
      ({ mode, values }) => (mode === 'create' && !values.employment_role ? 'WORK_PROJECTS.NOT_EMPLOYED' : undefined),
      ({ mode, values, parent }) =>
        mode === 'create' && overlaps((parent as WorkItem).resource_assignments ?? [], values as ResourceAssignment)
          ? EXISTS
          : undefined,
    ],
    becomes: (line, before) =>
      before && isBlank(line.percentage_contribution)
        ? { ...line, percentage_contribution: before.percentage_contribution }
        : line,
    ids: { VIEW: { dialog: 'resourceViewPopUp' } },
  });
