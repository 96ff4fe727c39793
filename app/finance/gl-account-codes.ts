import { glAccountCode } from '../../domain/finance/gl-account-code.ts';
import type { GlAccountGroup } from '../../domain/finance/gl-account-group.ts';
import { kind } from '../framework/kinds/kind.ts';
import { businessEntity, financePaths } from './finance-settings.ts';

/** Group and class are independent choices: what is booked on an account counts by the class. */
export const glAccountCodes = kind(glAccountCode, {
  title: 'COMMON_PAGE_TITLES.FINANCE_GL_ACCOUNT_CODE_SETTINGS',
  ...financePaths('glaccountcodesettings'),
  fields: {
    business_entity_name: businessEntity,
    gl_account_group: {
      label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_GROUP',
      control: 'select',
      pick: 0,
      changed: ({ chosen }) => ({
        $groupClass: chosen<GlAccountGroup>('gl_account_group')?.gl_account_class?.gl_account_class_name,
      }),
      in: ['create', 'view'],
    },
    $groupClass: { label: 'FINANCE_SETTINGS.GROUP_CLASS', control: 'shown', in: ['create'] },
    gl_account_name: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_NAME' },
    gl_account_code: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CODE' },
    gl_account_tags: { label: 'FINANCE_SETTINGS.ACCOUNT_TAGS' },
    gl_account_class: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS', control: 'select', pick: 0 },
    'gl_account_class.gl_account_class_type': {
      label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS_TYPE',
      control: 'shown',
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getGLAccountCodesSettingsColumnHeaders',
    lines: [['gl_account_code', 'gl_account_name'], 'gl_account_group.gl_account_group_name'],
    empty: 'FINANCE_SETTINGS.NO_CODES',
  },
  create: { order: ['gl_account_group', 'gl_account_name', 'gl_account_code', 'gl_account_tags', 'description'] },
  edit: { order: ['gl_account_code', 'gl_account_name', 'gl_account_tags', 'description'] },
  view: {},
});
