import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { configOptionNamesEnum } from '../../../../domain/constants/config-options.ts';
import {
  APPROVAL_ROLE_KEYS,
  approvalFlagsCore,
  type ApprovalSettingsRow,
  type ApproverEntry,
  approversCore,
  type RoleFlags,
} from '../../../../domain/work/workforce/approval-settings.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import type { Values } from '../../../framework/forms/form-field.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import { settings } from '../../../framework/settings/settings.ts';

export const APPROVAL_PAGE = {
  page: 'APPROVAL_SETTINGS',
  title: 'COMMON_BLOCK_TITLES.WORK_APPROVAL_SETTINGS',
  base: '/configoptions/approvalsettings',
  module: 'configoptions',
} as const;

const PAGE_TITLES: Readonly<Record<string, string>> = {
  'W-Attendance': 'COMMON_PAGE_TITLES.WORK_ATTENDANCE',
  'W-Payroll': 'COMMON_PAGE_TITLES.WORK_PAYROLL',
  'W-Absence': 'COMMON_PAGE_TITLES.WORK_ABSENCES',
  'W-Effort Logs': 'COMMON_PAGE_TITLES.WORK_EFFORT_LOGS',
  'W-Appraisal': 'COMMON_PAGE_TITLES.WORK_APPRAISALS',
};
const pageTitle = (name: string) => PAGE_TITLES[name] ?? name;

/** One flag of every role, for each work page. The other flag travels with the rows as it was loaded. */
function matrix(name: keyof RoleFlags, section: string) {
  const paths = APPROVAL_ROLE_KEYS.map((role) => [`${role}.${name}`, `WORK_APPROVAL_SETTINGS.${role}`] as const);
  const rows = lineTable<Values>({
    label: '',
    name: 'COMMON_FIELDS.PAGE',
    fields: {
      page_name: {
        label: 'COMMON_FIELDS.PAGE',
        control: 'shown',
        wide: true,
        view: { text: ({ values }) => pageTitle(String(values['page_name'])) },
      },
      ...Object.fromEntries(paths.map(([path, label]) => [path, { label }])),
    },
    phone: (cell) => {
      const texts = inject(TranslateService);
      const granted = paths.filter(([path]) => cell(path) === texts.instant('COMMON_BUTTONS.BUTTON_YES'));
      return [cell('page_name'), granted.map(([, label]) => texts.instant(label)).join(', ')];
    },
    may: (action) => action === 'EDIT',
  });
  return settings<{ approversjson: ApprovalSettingsRow[] }>({
    ...APPROVAL_PAGE,
    option: configOptionNamesEnum.APPROVAL_SETTINGS,
    core: approvalFlagsCore,
    fields: { approversjson: { ...rows, section } },
    sections: { [section]: { note: 'WORK_APPROVAL_SETTINGS.ROLES_NOTE' } },
  });
}

function withDisplayTexts(entry: ApproverEntry): ApproverEntry {
  const names = inject(LookupNames);
  const { business_entity_name, role, id, f_name, l_name, user_profile_id, is_enabled } = entry;
  return {
    business_entity_name,
    role,
    id,
    f_name,
    l_name,
    user_profile_id,
    is_enabled: !!is_enabled,
    businessEntityName: names.lookupLanguageTranslations(business_entity_name?.lookup_id),
    resourcesName: `${f_name} ${l_name}`,
    roleName: names.lookupLanguageTranslations(role?.lookup_id),
    enabled: is_enabled ? 'Yes' : 'No',
  };
}

type Approvers = { approvers: ApproverEntry[] };

const approvers = settings<Approvers>({
  ...APPROVAL_PAGE,
  option: configOptionNamesEnum.APPROVERS_SETTING,
  core: approversCore,
  fields: {
    approvers: {
      ...lineTable<ApproverEntry, Approvers>({
        label: '',
        name: 'COMMON_FIELDS.WORK_APPROVER',
        fields: {
          business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0, fixed: ['edit'] },
          id: { label: 'WORK_PROJECTS.WORK_RESOURCE', fixed: ['edit'] },
          role: { label: 'COMMON_FIELDS.ROLE', control: 'search', fixed: ['edit'] },
          is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
        },
        order: ['id', 'role'],
        start: ({ values }) => ({ business_entity_name: values.approvers?.at(-1)?.business_entity_name }),
        may: (action) => action !== 'DELETE',
      }),
      section: 'COMMON_FIELDS.WORK_APPROVERS',
      send: ({ values }) => ({ approvers: (values.approvers ?? []).map(withDisplayTexts) }),
    },
  },
  sections: { 'COMMON_FIELDS.WORK_APPROVERS': { note: 'WORK_APPROVAL_SETTINGS.APPROVERS_NOTE' } },
});

export const APPROVAL_PANELS = [
  matrix('create_edit_approve', 'WORK_APPROVAL_SETTINGS.APPROVE_TITLE'),
  matrix('view', 'WORK_APPROVAL_SETTINGS.VIEW_TITLE'),
  approvers,
];
