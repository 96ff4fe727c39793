import { inject } from '@angular/core';
import { daysInEnterprise, experienceOf, withOneCurrent } from '../../../domain/work/workforce/employment-rules.ts';
import { workResource, type WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Option } from '../../framework/controls/option.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { deviceLines } from './device-lines.ts';
import { employmentLines } from './employment-lines.ts';
import { addressLines, identityLines, relationshipLines } from './personal-lines.ts';
import { today } from './today.ts';

const experience = (name: 'total_experience' | 'relevant_experience') => (context: FormContext<WorkResource>) =>
  String(experienceOf(context.values as Partial<WorkResource>, inject(DatesService).today())[name]);

/** The users who are not employed yet. */
const candidates = (search: string, { enterprise_id }: EnterpriseRef) =>
  inject(Collections)
    .of(workResource)
    .special<Option[]>(
      'candidates',
      [
        ['enterprise.enterprise_id', enterprise_id],
        ['search', search],
      ],
      true,
    );

export const workResources = kind(workResource, {
  title: 'COMMON_PAGE_TITLES.WORK_RESOURCES',
  recordTitle: 'WORK_EMPLOYEE.EMPLOYEE',
  base: '/workresources/workresources',
  fields: {
    user_profile: {
      label: 'WORK_EMPLOYEE.USER',
      fixed: ['edit'],
      control: 'search',
      options: ({ mode, enterprise }) => (mode === 'create' ? candidates('', enterprise) : []),
      find: (text, { enterprise }) => candidates(text, enterprise),
      changed({ chosen }) {
        const user = chosen<WorkResource>('user_profile');
        return user && { f_name: user.f_name, l_name: user.l_name };
      },
    },
    f_name: { label: 'COMMON_FIELDS.FIRST_NAME' },
    l_name: { label: 'COMMON_FIELDS.LAST_NAME' },
    short_name: { label: 'ENTERPRISES.SHORT_NAME' },
    marital_status: { label: 'WORK_EMPLOYEE.MARITAL_STATUS', pick: 1 },
    marriage_date: {
      label: 'COMMON_FIELDS.WORK_MARRIAGE_DATE',
      when: ({ values }) => values.marital_status?.lookup_name !== 'SINGLE',
    },
    ...phoneFields<WorkResource>('', {
      code: 'mobile_country_code',
      number: 'mobile_number',
      fields: {
        mobile_country_code: {
          pick: 0,
          // The first code is preselected, which asks for no number yet.
          changed: ({ values }) => ({ $codeChoices: Number(values['$codeChoices'] ?? 0) + 1 }),
        },
        mobile_number: {
          label: 'WORK_EMPLOYEE.MOBILE_NUMBER',
          required: ({ values, mode }) =>
            !!values.mobile_country_code && Number(values['$codeChoices']) > (mode === 'create' ? 1 : 0),
        },
      },
    }),
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['view'] },
    ...inSection<WorkResource>('WORK_EMPLOYEE.EXPERIENCE', {
      joining_date: { label: 'WORK_PAYROLL.WORK_PAY_JOINING_DATE' },
      prior_total_experience: { label: 'WORK_EMPLOYEE.PRIOR_TOTAL' },
      prior_relevant_experience: { label: 'WORK_EMPLOYEE.PRIOR_RELEVANT' },
      $daysHere: shown('WORK_EMPLOYEE.DAYS_HERE', ({ values }) =>
        String(daysInEnterprise(values.joining_date ?? undefined, inject(DatesService).today())),
      ),
      total_experience: shown('WORK_EMPLOYEE.TOTAL', experience('total_experience')),
      relevant_experience: shown('WORK_EMPLOYEE.RELEVANT', experience('relevant_experience')),
    }),
    employment_profile: {
      ...employmentLines,
      changed: ({ values }) => ({ employment_profile: withOneCurrent(values as WorkResource, today()) }),
    },
    addresses: addressLines,
    relationship_profile: relationshipLines,
    public_profile: identityLines,
    devices: { ...deviceLines, in: ['edit', 'view'] },
  },
  actions: {
    EDIT: {},
    CHECKBOX: {
      right: 'ACTIVATE',
      sheet: false,
      // Whoever has no current employment profile, such as after leaving, has no pay to lose.
      confirm: ({ is_enabled, employment_profiles: current }) =>
        is_enabled && current.business_entity_name ? 'WORK_EMPLOYEE.INACTIVATE' : undefined,
      declined: 'reload',
    },
    VIEW: { sheet: false },
  },
  list: {
    track: 'WORKRESOURCES_LIST',
    columns: 'getWorkresourcesColumnHeaders',
    lines: [
      'work_resource_name',
      ['employment_profiles.designation', 'employment_profiles.department'],
      ['employment_profiles.business_entity_name', 'employment_profiles.resource_number'],
    ],
    picture: () => undefined,
    header: { IMPORT: importing('workResources') },
  },
  create: { start: () => ({ joining_date: today() }), codes: { 409: 'WORK_EMPLOYEE.ALREADY_HIRED' } },
  edit: { title: ({ work_resource_name }) => work_resource_name },
  view: {},
});
