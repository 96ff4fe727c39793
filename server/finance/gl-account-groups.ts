import { glAccountGroup } from '../../domain/finance/gl-account-group.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(glAccountGroup, {
  sort: 'gl_account_group_num$1',
  pick: {
    fields: ['gl_account_group_name', 'gl_account_group_num', 'gl_account_class', 'gl_account_parent_group_id'],
    sort: 'gl_account_group_num$1',
  },
});
