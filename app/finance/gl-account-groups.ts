import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { glAccountGroup, type GlAccountGroup } from '../../domain/finance/gl-account-group.ts';
import { Collections } from '../core/rest/collections.ts';
import type { FormContext } from '../framework/forms/form-context.ts';
import { kind } from '../framework/kinds/kind.ts';
import { businessEntity, financePaths } from './finance-settings.ts';

/** The enterprise's groups, after an entry that stands for none. */
async function parentOptions({ enterprise }: FormContext<GlAccountGroup>) {
  const none = inject(TranslateService).instant('COMMON_FIELDS.SELECT') as string;
  const query = [
    ['enterprise.enterprise_id', enterprise.enterprise_id],
    ['only_own', 'true'],
  ] as const;
  return [{ ID: none, NAME: none }, ...(await inject(Collections).of(glAccountGroup).pick(query, true))];
}

export const glAccountGroups = kind(glAccountGroup, {
  title: 'COMMON_PAGE_TITLES.FINANCE_GL_ACCOUNT_GROUP_SETTINGS',
  ...financePaths('glaccountgroupssettings'),
  fields: {
    business_entity_name: businessEntity,
    gl_account_group_name: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_GROUP' },
    gl_account_group_num: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_GROUP_NUM' },
    $parent: {
      label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_PARENT_GROUP',
      control: 'select',
      options: parentOptions,
      pick: 0,
      send: ({ values: { $parent } }) => (typeof $parent === 'number' ? { gl_account_parent_group_id: $parent } : {}),
      in: ['create'],
    },
    gl_account_parent_group_id: { label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_PARENT_GROUP', in: ['view'] },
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
    columns: 'getGLAccountGroupsSettingsColumnHeaders',
    lines: [
      ['gl_account_group_num', 'gl_account_group_name'],
      'gl_account_parent_group_id.gl_account_group_name',
      'gl_account_class.gl_account_class_name',
    ],
    empty: 'FINANCE_SETTINGS.NO_GROUPS',
  },
  create: { order: ['gl_account_group_name', 'gl_account_group_num', 'description'] },
  edit: { order: ['gl_account_group_num', 'gl_account_group_name', 'gl_account_class', 'description'] },
  view: {},
});
