import { glAccountClass } from '../../domain/finance/gl-account-class.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(glAccountClass, {
  sort: 'gl_account_class_num$1',
  pick: {
    fields: ['gl_account_class_name', 'gl_account_class_num', 'gl_account_class_type'],
    sort: 'gl_account_class_num$1',
  },
  beforeWrite(draft, _work, before) {
    if (before) delete draft.business_entity_name;
  },
});
