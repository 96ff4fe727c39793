import { glAccountClass } from '../../domain/finance/gl-account-class.ts';
import { kind } from '../framework/kinds/kind.ts';
import { financePaths, mayCreateFinanceSettings } from './finance-settings.ts';

export const glAccountClasses = kind(glAccountClass, {
  title: 'COMMON_PAGE_TITLES.FINANCE_GL_ACCOUNT_CLASS_SETTINGS',
  ...financePaths('glaccountclassessettings'),
  fields: {
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0, store: 'whole', in: ['create', 'view'] },
    gl_account_class_type: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS_TYPE', pick: 0, store: 'whole' },
    gl_account_class_name: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLAS' },
    gl_account_class_num: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS_NUM' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  list: { columns: 'getGLAccountClassSettingsColumnHeaders', actions: ['EDIT', 'VIEW'], create: mayCreateFinanceSettings },
  create: { order: ['gl_account_class_type', 'gl_account_class_name', 'gl_account_class_num', 'description'] },
  edit: { order: ['gl_account_class_type', 'gl_account_class_name', 'gl_account_class_num', 'description'] },
  view: {},
});
