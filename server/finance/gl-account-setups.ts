import { glAccountSetup } from '../../domain/finance/gl-account-setup.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(glAccountSetup, {
  beforeWrite({ draft, before }) {
    if (!before) return;
    delete draft.gl_account_setup_name;
    delete draft.gl_account_class_type;
  },
});
