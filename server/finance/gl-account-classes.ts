import { glAccountClass } from '../../domain/finance/gl-account-class.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(glAccountClass, {
  access: { read: 'right' },
  pick: { fields: ['gl_account_class_num', 'gl_account_class_type'] },
  beforeWrite(draft, _work, before) {
    if (before) delete draft.business_entity_name;
  },
});
