import { glAccountCode } from '../../domain/finance/gl-account-code.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(glAccountCode, {
  sort: 'gl_account_code$1',
  pick: {
    fields: ['gl_account_code', 'gl_account_name', 'gl_account_class', 'gl_account_group', 'business_entity_name'],
  },
});
