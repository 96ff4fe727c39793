import { branch } from '../../../domain/facilities/sites/branch.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { given } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { countAhead } from '../reservations/room-holds.ts';

export default collection(branch, {
  access: { pick: 'members', remove: 'nobody' },
  deep: ['address', 'contact_details'],
  attributes: [{ changed: 'attributes', added: 'attributes' }],
  sort: 'branch_short_name$1',
  sortAs: { 'address.state': 'address.state.state_name' },
  // The oldest branch comes first, and is what forms start with.
  pick: { fields: ['branch_name', 'branch_short_name'], sort: '_id$1' },
  reads: {
    ahead: {
      right: 'INACTIVATE',
      async run({ work, record }) {
        const inBranch = { path: 'branch.branch_id', is: given(record)._id };
        const places = await work.records.find(facility, inBranch);
        return {
          count: await countAhead(
            work,
            places.map(({ _id }) => _id),
          ),
        };
      },
    },
  },
});
