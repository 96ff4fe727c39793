import { reference, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import { financeFields, type FinanceRecord } from './finance-record.ts';
import { classReference, type GlAccountClassRef } from './gl-account-class.ts';

/** The account that journal entries post to. It stays in its group; its class need not be the group's. */
export interface GlAccountCode extends FinanceRecord {
  gl_account_group: { gl_account_group_id: number; gl_account_group_name: string; gl_account_group_num: string };
  gl_account_code: string;
  gl_account_name: string;
  gl_account_tags: string;
  gl_account_class: GlAccountClassRef;
  description: string;
}

export const glAccountCode = core<GlAccountCode>({
  path: 'financeglaccountcodes',
  display: 'gl_account_code',
  search: ['gl_account_code', 'gl_account_name', 'gl_account_tags'],
  page: 'GL_ACCOUNT_CODES',
  fields: {
    ...financeFields,
    gl_account_group: reference('financeglaccountgroups', {
      fixed: 'kept',
      id: 'gl_account_group_id',
      copy: ['gl_account_group_name', 'gl_account_group_num'],
      required: true,
    }),
    gl_account_code: text({ required: true, max: 20 }),
    gl_account_name: text({ required: true, max: 80 }),
    gl_account_tags: text({ max: 200 }),
    gl_account_class: classReference,
    description: text({ max: 1000 }),
  },
  indexed: ['gl_account_code', 'gl_account_name'],
  unique: [['business_entity_name.lookup_id', 'gl_account_code']],
});
