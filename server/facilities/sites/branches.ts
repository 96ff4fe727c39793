import { branch } from '../../../domain/facilities/sites/branch.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(branch, {
  access: { pick: 'members', remove: 'nobody' },
  deep: ['address', 'contact_details'],
  attributes: [{ changed: 'attributes', added: 'attributes' }],
  sort: 'branch_short_name$1',
  sortAs: { 'address.state': 'address.state.state_name' },
  // The oldest branch comes first, and is what forms start with.
  pick: { fields: ['branch_name', 'branch_short_name'], sort: '_id$1' },
  beforeWrite({ draft, before }) {
    if (!before) return;
    delete draft.branch_name;
    delete draft.branch_short_name;
  },
});
