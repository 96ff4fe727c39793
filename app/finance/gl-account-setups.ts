import { glAccountSetup } from '../../domain/finance/gl-account-setup.ts';
import { kind } from '../framework/kinds/kind.ts';
import { businessEntity, financePaths, noAccountCodes } from './finance-settings.ts';

export const glAccountSetups = kind(glAccountSetup, {
  title: 'COMMON_PAGE_TITLES.FINANCE_GL_ACCOUNT_SETTINGS',
  ...financePaths('glaccountsetupsettings'),
  fields: {
    business_entity_name: businessEntity,
    gl_account_setup_name: {
      label: 'FINANCE_SETTINGS.FINANCE_GL_SETUP_ACCOUNT',
      pick: 0,
      store: 'whole',
    },
    gl_account_code_object: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CODE', missing: noAccountCodes },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getGLAccountSetupSettingsColumnHeaders',
    lines: [
      'gl_account_setup_name',
      ['gl_account_code_object.gl_account_code', 'gl_account_code_object.gl_account_name'],
      'business_entity_name',
    ],
    empty: 'FINANCE_SETTINGS.NO_SETUPS',
  },
  create: {
    order: ['gl_account_setup_name', 'gl_account_code_object'],
    body: ({ values }) => ({ gl_account_class_type: values.gl_account_setup_name }),
  },
  edit: {},
  view: { title: () => '' },
});
