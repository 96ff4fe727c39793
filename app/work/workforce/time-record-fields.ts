import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { isIn, snapshotFrom, snapshotOf, type TimeRecord } from '../../../domain/work/workforce/time-record.ts';
import {
  type Employment,
  employmentOf,
  refOf,
  type WorkResource,
  workResource,
  type WorkResourceOption,
  type WorkResourceRef,
} from '../../../domain/work/workforce/work-resource.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { OwnEmployment } from '../../core/users/own-work-resource.ts';
import type { EntryTone } from '../../framework/calendar/calendar-entry.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField, KindLayout } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { under } from '../../framework/kinds/mount.ts';
import type { ListFilters } from '../../framework/lists/list-filters.ts';
import { ListState } from '../../framework/lists/list-state.ts';

const RESOURCE = 'WORK_PROJECTS.WORK_RESOURCE';
const ENTITY = 'COMMON_FIELDS.BUSINESS_ENTITY';

type Offered = WorkResourceOption & { is_own: boolean };

const lastNameFirst = ({ l_name, f_name }: WorkResource) => `${l_name}, ${f_name}`;

export const underEmployee = under(workResource, {
  key: 'work_resource.work_resource_id',
  values: snapshotOf,
  name: lastNameFirst,
});

export const ownRecords = {
  name: 'work_resource.work_resource_name',
  when: (record: { readonly work_resource: WorkResourceRef }) => inject(OwnEmployment).isAbout(record),
} as const;

const offeredBy = (core: AnyCore, { enterprise_id }: EnterpriseRef, search = '', id?: number) =>
  inject(Collections)
    .of(core)
    .special<Offered[]>(
      'resources',
      [
        ['enterprise.enterprise_id', enterprise_id],
        ['search', search],
        ['work_resource_id', id],
      ],
      true,
    );

const snapshotIn = (option: WorkResourceOption | undefined) => ({
  ...snapshotFrom(option?.employment_profiles ?? {}),
  work_resource: option ? refOf({ _id: option.ID, work_resource_name: option.NAME }) : null,
});

/** Whom a new record starts with: the one wanted, else the signed-in person if alone on offer or in administrative support. */
export async function presetEmployee(core: AnyCore, enterprise: EnterpriseRef, wantedId?: number): Promise<object> {
  const asked = [offeredBy(core, enterprise), wantedId ? offeredBy(core, enterprise, '', wantedId) : []] as const;
  const [[first, other], [wanted]] = await Promise.all(asked);
  if (wanted) return snapshotIn(wanted);
  const role = first?.employment_profiles.employment_role?.lookup_name;
  return first?.is_own && (!other || role === 'ADMIN_SUPPORT') ? snapshotIn(first) : {};
}

const isEmployeePage = ({ parent }: Pick<FormContext, 'parent'>) => !!parent && 'employment_profile' in parent;

/** Whose record it is: a picker of those for whom the person may make one, and their employment to read. */
export function employeeFields<T extends TimeRecord>(core: AnyCore): KindLayout<T> {
  const known = (label: string, name: keyof TimeRecord): KindField<TimeRecord> => ({
    ...shown(label),
    when: ({ values, variant }) => !!values[name] && variant !== 'respond',
  });
  const fields: KindLayout<TimeRecord> = {
    work_resource: {
      label: RESOURCE,
      locked: isEmployeePage,
      options: (context) =>
        context.mode === 'edit' || isEmployeePage(context) ? [] : offeredBy(core, context.enterprise),
      find: (text, { enterprise }) => offeredBy(core, enterprise, text),
      changed: ({ chosen }) => snapshotIn(chosen<Offered>('work_resource')) as never,
    },
    business_entity_name: known(ENTITY, 'business_entity_name'),
    role: known('COMMON_FIELDS.ROLE', 'role'),
    designation: known('TIME_RECORDS.DESIGNATION', 'designation'),
    department: known('COMMON_FIELDS.DEPARTMENT', 'department'),
    'department_head.work_resource_name': known('TIME_RECORDS.DEPARTMENT_HEAD', 'department_head'),
    team: known('TIME_RECORDS.TEAM', 'team'),
    'supervisor.work_resource_name': known('TIME_RECORDS.SUPERVISOR', 'supervisor'),
  };
  return fields as KindLayout<T>;
}

/** Whoever answers a record of closed days should know it beforehand. */
export function closedRun<T extends TimeRecord>(): KindLayout<T> {
  const field: KindField<TimeRecord> = {
    ...shown<TimeRecord>('TIME_RECORDS.CLOSED_RUN', ({ values: { closed_run } }) =>
      inject(TranslateService).instant('TIME_RECORDS.NEXT_RUN', { name: closed_run }),
    ),
    wide: true,
    in: ['edit', 'view'],
    when: ({ values }) => !!values.closed_run,
  };
  return { closed_run: field } as KindLayout<T>;
}

const entityName = (employment: Pick<Employment, 'business_entity_name'> | undefined) =>
  inject(LookupNames).lookupLanguageTranslations(employment?.business_entity_name?.lookup_id);

type FilterFields = ListFilters<TimeRecord>['fields'];

export const enterpriseFilter: FilterFields = {
  $enterprise: shown('COMMON_PAGE_TITLES.ENTERPRISE', ({ enterprise }) => enterprise.short_name),
};

/** Above a calendar of several people's records: the first one's business entity. */
export const entityFilter: FilterFields = {
  $entity: shown(ENTITY, () => entityName(inject(ListState).rows()[0] as Partial<TimeRecord> | undefined)),
};

/** Above a calendar: whose records it shows. All but those who oversee employees start with their own. */
export const employeeFilters = (required: boolean): FilterFields => ({
  ...enterpriseFilter,
  work_resource: {
    label: RESOURCE,
    required,
    locked: false,
    dependsOn: [],
    async derive() {
      if (session.role !== 'ENTERPRISE_END_USER' && inject(RightsService).can('WORK_RESOURCES', 'EDIT')) return null;
      const own = await inject(OwnEmployment).getWorkResourceName('calendar');
      return own && refOf({ _id: own.ID, work_resource_name: own.NAME });
    },
  },
  $entity: shown(ENTITY, ({ chosen }) => entityName(chosen<Offered>('work_resource')?.employment_profiles)),
});

/** The same below one employee. */
export const parentEmployeeFilters: FilterFields = {
  ...enterpriseFilter,
  $employee: shown(RESOURCE, ({ parent }) => lastNameFirst(parent as WorkResource)),
  $entity: shown(ENTITY, ({ parent }) => entityName(employmentOf(parent as WorkResource))),
};

export const toneOf = (record: TimeRecord): EntryTone | undefined =>
  isIn(record, 'APPROVED') ? undefined : isIn(record, 'REJECTED') ? 'fault' : 'pending';

/** Cells that show a figure of 0, which tables otherwise leave empty. */
export const withZeros = (...paths: string[]) =>
  Object.fromEntries(paths.map((path) => [path, (record: object) => (valueAt(record, path) === 0 ? '0' : undefined)]));
