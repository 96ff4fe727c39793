import { digits, reference, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import { financeFields, type FinanceRecord } from './finance-record.ts';
import { classReference, type GlAccountClassRef } from './gl-account-class.ts';

/** A heading of the chart of accounts. Its parent is set once, so groups form a tree without circles. */
export interface GlAccountGroup extends FinanceRecord {
  gl_account_group_num: string;
  gl_account_group_name: string;
  gl_account_parent_group_id?: { _id: number; gl_account_group_name: string; gl_account_group_num: string };
  gl_account_class: GlAccountClassRef;
  description: string;
}

export const glAccountGroup = core<GlAccountGroup>({
  path: 'financeglaccountgroups',
  display: 'gl_account_group_name',
  search: ['gl_account_group_name', 'gl_account_group_num', 'description'],
  page: 'GL_ACCOUNT_GROUPS',
  fields: {
    ...financeFields,
    gl_account_group_num: digits({ required: true, max: 20 }),
    gl_account_group_name: text({ required: true, max: 80 }),
    gl_account_parent_group_id: reference('financeglaccountgroups', {
      fixed: 'kept',
      copy: ['gl_account_group_name', 'gl_account_group_num'],
    }),
    gl_account_class: classReference,
    description: text({ max: 1000 }),
  },
  indexed: ['gl_account_group_num', 'gl_account_group_name'],
  unique: [['business_entity_name.lookup_id', 'gl_account_group_num']],
});
