import { glAccountClass } from '../../domain/finance/gl-account-class.ts';
import { kind } from '../framework/kinds/kind.ts';
import { businessEntity, financePaths, mayCreateFinanceSettings } from './finance-settings.ts';

export const glAccountClasses = kind(glAccountClass, {
  title: 'COMMON_PAGE_TITLES.FINANCE_GL_ACCOUNT_CLASS_SETTINGS',
  ...financePaths('glaccountclassessettings'),
  fields: {
    business_entity_name: businessEntity,
    gl_account_class_type: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS_TYPE', pick: 0, store: 'whole' },
    gl_account_class_name: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLAS' },
    gl_account_class_num: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS_NUM' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getGLAccountClassSettingsColumnHeaders',
    lines: [
      ['gl_account_class_num', 'gl_account_class_name'],
      ['gl_account_class_type', 'business_entity_name'],
    ],
    create: mayCreateFinanceSettings,
  },
  create: { order: ['gl_account_class_type', 'gl_account_class_name', 'gl_account_class_num', 'description'] },
  edit: { order: ['gl_account_class_type', 'gl_account_class_name', 'gl_account_class_num', 'description'] },
  view: {},
});
