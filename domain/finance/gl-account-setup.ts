import { lookup, reference } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef } from '../records/references.ts';
import { financeFields, type FinanceRecord } from './finance-record.ts';

/** Which account a business entity uses for a named purpose, such as its bank or its receivables. */
export interface GlAccountSetup extends FinanceRecord {
  gl_account_setup_name: LookupRef;
  gl_account_code_object: { gl_account_code_id: number; gl_account_code: string; gl_account_name: string };
  /** Not a class type: the setup account once more, for readers that expect it under this name. */
  gl_account_class_type: LookupRef;
}

export const glAccountSetup = core<GlAccountSetup>({
  path: 'financeglaccountsetups',
  display: 'gl_account_setup_name.lookup_name',
  search: [
    'gl_account_setup_name.lookup_name',
    'gl_account_code_object.gl_account_code',
    'gl_account_code_object.gl_account_name',
  ],
  page: 'GL_ACCOUNT_SETUP',
  fields: {
    ...financeFields,
    business_entity_name: { ...financeFields.business_entity_name, fixed: true },
    gl_account_setup_name: lookup('GL_ACCOUNT_SETUP_NAMES', { required: true, fixed: 'kept' }),
    gl_account_code_object: reference('financeglaccountcodes', {
      id: 'gl_account_code_id',
      copy: ['gl_account_code', 'gl_account_name'],
      shown: ['gl_account_code', 'gl_account_name'],
      separator: ' - ',
      within: { 'business_entity_name.lookup_id': 'business_entity_name.lookup_id' },
      required: true,
    }),
    gl_account_class_type: lookup('GL_ACCOUNT_SETUP_NAMES', { fixed: 'kept' }),
  },
  unique: [['business_entity_name.lookup_id', 'gl_account_setup_name.lookup_id']],
});
