import { digits, lookup, reference, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef } from '../records/references.ts';
import { financeFields, type FinanceRecord } from './finance-record.ts';

/** The top level of a chart of accounts. */
export interface GlAccountClass extends FinanceRecord {
  gl_account_class_num: string;
  gl_account_class_name: string;
  gl_account_class_type: LookupRef;
  description: string;
}

export const glAccountClass = core<GlAccountClass>({
  path: 'financeglaccountclasses',
  display: 'gl_account_class_name',
  search: ['gl_account_class_name', 'gl_account_class_num', 'description'],
  page: 'GL_ACCOUNT_CLASSES',
  fields: {
    ...financeFields,
    gl_account_class_type: lookup('GL_ACCOUNT_CLASS_TYPES', { required: true }),
    gl_account_class_name: text({ required: true, max: 80 }),
    gl_account_class_num: digits({ required: true, max: 20 }),
    description: text({ max: 1000 }),
  },
  indexed: ['gl_account_class_num', 'gl_account_class_name'],
  unique: [['business_entity_name.lookup_id', 'gl_account_class_num']],
});

/** Whether accounts of a class of this type make up the profit. The others are in the balance sheet. */
export const isProfit = ({ lookup_name }: LookupRef): boolean => ['INCOME', 'EXPENSES'].includes(lookup_name);

/** A class as groups and codes name it. */
export interface GlAccountClassRef extends Pick<
  GlAccountClass,
  'gl_account_class_name' | 'gl_account_class_num' | 'gl_account_class_type'
> {
  gl_account_class_id: number;
}

export const classReference = reference(glAccountClass.path, {
  id: 'gl_account_class_id',
  copy: ['gl_account_class_name', 'gl_account_class_num', 'gl_account_class_type'],
  required: true,
});
