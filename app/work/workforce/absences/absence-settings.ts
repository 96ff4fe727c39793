/*
 * Declares the pages of absence settings, which are either general or one person's allowance.
 * Whether `work_resource` is set decides which fields appear, how the phone words the days and how
 * a record is titled. `absenceSettings` lists the enterprise level, while `allowancesOfEmployee`
 * mounts the same kind below a person, drops that filter and runs a derive step before listing.
 * Both create through one page, where `newSetting` tells the cases apart by the person named in
 * the query.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  type AbsenceSettingLine,
  applicableYears,
  weekDayOf,
  type WorkAbsenceSetting,
  workAbsenceSetting,
} from '../../../../domain/work/workforce/absences/absence-setting.ts';
import {
  employmentOf,
  refOf,
  workResource,
  type WorkResource,
} from '../../../../domain/work/workforce/work-resource.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { enterpriseLink } from '../../../framework/columns/enterprise-link.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { mount } from '../../../framework/kinds/mount.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import { namedInQuery } from '../../../framework/kinds/named-in-query.ts';
import { underEmployee, withZeros } from '../time-record-fields.ts';

const BASE = '/admin/workabsencesettings';
const OF_EMPLOYEE = '/workresources/:parentId/workabsencesettings';

/**
 * Used by the create form and by the mount below a person, so both fill the same fields. If no
 * employment is found, the business entity name is undefined.
 */
const allowanceOf = (employee: WorkResource) => ({
  work_resource: refOf(employee),
  business_entity_name: employmentOf(employee)?.business_entity_name,
});
/**
 * The person's name and the days used make sense only for a personal setting, so both fields
 * depend on this test.
 */
const isPersonal = ({ values }: FormContext<WorkAbsenceSetting>) => !!values.work_resource;

/**
 * A personal setting reads like "Name, Type 2025" and a general one like "Type 2025": filtering
 * out the missing name also removes the comma.
 */
const nameOf = ({ work_resource, absence_type, applicable_year }: WorkAbsenceSetting) =>
  [
    work_resource?.work_resource_name,
    `${inject(LookupNames).lookupLanguageTranslations(absence_type.lookup_id)} ${applicable_year}`,
  ]
    .filter(Boolean)
    .join(', ');

/** For the phone's rows, where a bare figure would say nothing. */
const daysOf = ({ work_resource, used, maximum_permitted: most }: WorkAbsenceSetting): string =>
  inject(TranslateService).instant(`WORK_ABSENCE_SETTINGS.${work_resource ? 'USED_OF' : 'DAYS'}`, { used, most });

/** Opened from a person's allowances, the form makes one of theirs. */
async function newSetting(): Promise<Partial<WorkAbsenceSetting>> {
  const person = await namedInQuery(workResource, 'work_resource_id');
  // Both figures start at 0, for general settings too. The person's fields are added only if the
  // query leads to a person.
  return { maximum_permitted: 0, used: 0, ...(person && allowanceOf(person)) };
}

/**
 * `$day` is worked out from `date` and not entered. Its text is a translation key completed by the
 * upper-cased weekday, so 'monday' gives WORK_ABSENCE_SETTINGS.MONDAY, and a line without a date
 * gives an empty text.
 */
const listing = lineTable<AbsenceSettingLine, WorkAbsenceSetting>({
  label: 'COMMON_BLOCK_TITLES.LISTING',
  name: 'COMMON_FIELDS.DATE',
  fields: {
    date: { label: 'COMMON_FIELDS.DATE' },
    $day: shown('WORK_ABSENCE_SETTINGS.WORK_DAY', ({ values }) =>
      values.date ? `WORK_ABSENCE_SETTINGS.${weekDayOf(values.date).toUpperCase()}` : '',
    ),
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    $updated_by: {
      ...shown('WORK_ABSENCE_SETTINGS.UPDATED_BY', ({ parent }) =>
        parent?.updated_by ? `${parent.updated_by.f_name} ${parent.updated_by.l_name}` : '',
      ),
      in: ['view'],
    },
    last_updatedAt: { label: 'WORK_ABSENCE_SETTINGS.UPDATED_AT', in: ['view'] },
  },
  columns: ['date', '$day', 'description', 'is_enabled'],
  ids: { ADD: { dialog: 'lineAddPopUp' }, EDIT: { dialog: 'lineUpdatePopUp' }, VIEW: {} },
});

/**
 * The form shows the person by name but offers no input for them, so `create.body` takes
 * `work_resource` from the values and hands it over.
 */
export const absenceSettings = kind(workAbsenceSetting, {
  title: 'COMMON_PAGE_TITLES.WORK_ABSENCE_SETTINGS',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    'work_resource.work_resource_name': { ...shown('WORK_PROJECTS.WORK_RESOURCE'), when: isPersonal },
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    applicable_year: {
      label: 'COMMON_FIELDS.WORK_APPLICABLE_YEAR',
      control: 'select',
      pick: 1,
      // Next year's allowances are settled before it begins.
      options: () => {
        // Relies on `today()` giving text that begins with the year: parseInt stops at the first
        // character that is not a digit, so '2025-03-14' becomes 2025.
        const year = parseInt(inject(DatesService).today());
        // In 2025 the list opens with 2026, followed by the years from applicableYears. `pick: 1`
        // therefore passes over next year and starts a new setting at the first of those.
        return [year + 1, ...applicableYears(year)].map((ID) => ({ ID, NAME: String(ID) }));
      },
      view: { text: ({ values }) => String(values.applicable_year) },
    },
    absence_type: { label: 'WORK_ABSENCE_SETTINGS.WORK_ABSENCE_TYPE', pick: 0 },
    maximum_permitted: { label: 'WORK_ABSENCE_SETTINGS.WORK_MAX_PERMITTED' },
    used: { label: 'WORK_ABSENCE_SETTINGS.WORK_USED', when: isPersonal },
    calculation_basis: { label: 'WORK_ABSENCE_SETTINGS.WORK_CALCULATION_BASIS' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    listing,
  },
  actions: { EDIT: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getWorkAbsenceSettingsColumnHeaders',
    cells: {
      'enterprise.short_name': enterpriseLink,
      'maximum_permitted.days': daysOf,
      ...withZeros('maximum_permitted', 'used'),
    },
    lines: [
      ['absence_type', 'applicable_year'],
      ['business_entity_name', 'maximum_permitted.days'],
    ],
    links: ['applicable_year'],
    // Restricts the general list to the enterprise level. The mount below a person has to set
    // `query` to undefined to be free of it.
    query: () => [['level', 'enterprise']],
  },
  create: { start: newSetting, body: ({ values: { work_resource } }) => ({ work_resource }) },
  edit: { title: nameOf },
  view: { title: nameOf },
});

/**
 * Extends `underEmployee` with `values`, so a new allowance starts with the person and their
 * business entity. Create leads to the general page, and its `work_resource_id` has to match the
 * name `newSetting` looks up. The phone rows leave out the business entity that the general list
 * shows.
 */
export const allowancesOfEmployee = mount(absenceSettings, {
  page: 'WORK_RESOURCE_ABSENCE_SETTINGS',
  rightsPage: 'WORK_ABSENCE_SETTINGS',
  base: OF_EMPLOYEE,
  parent: { ...underEmployee, values: (employee) => allowanceOf(employee as WorkResource) },
  paths: {
    list: `${OF_EMPLOYEE}/list`,
    create: `${BASE}/create?work_resource_id=:parentId`,
    edit: '/workresources/:id/workabsencesettings/edit',
    view: '/workresources/:id/workabsencesettings/view',
  },
  list: {
    columns: 'getResourceWorkAbsenceSettingsColumnHeaders',
    query: undefined,
    lines: [['absence_type', 'applicable_year'], 'maximum_permitted.days'],
    async fetch({ parent, query }) {
      // Injected before the first await, while the context still holds, and kept for both calls.
      const client = inject(Collections).of(workAbsenceSetting);
      // Awaited so that the list is read only after the derive step has finished. If that step
      // fails, the error leaves `fetch` and no list is requested. A parent is taken for granted,
      // as this list stands below a person.
      await client.run('derive', { work_resource_id: parent!._id });
      return client.list(query, true);
    },
  },
});
