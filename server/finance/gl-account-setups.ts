import { glAccountSetup } from '../../domain/finance/gl-account-setup.ts';
import { badRequest } from '../engine/http/refusal.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(glAccountSetup, {
  beforeWrite({ draft, before }) {
    if (!before) return;
    // The code has been checked against the entity that was sent, so that one can't just be dropped.
    const entity = draft.business_entity_name ?? before.business_entity_name;
    if (entity.lookup_id !== before.business_entity_name.lookup_id) throw badRequest('The business entity is fixed');
    delete draft.gl_account_setup_name;
    delete draft.gl_account_class_type;
  },
});
