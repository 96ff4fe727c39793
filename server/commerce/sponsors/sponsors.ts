import { sponsor, sponsorBill, sponsorContract } from '../../../domain/commerce/sponsor.ts';
import { billing } from '../../admin/tenants/billing/collections.ts';
import { collection } from '../../engine/records/collection.ts';
import { chosenOn } from './choices.ts';

export default [
  collection(sponsor, {
    access: { pick: 'admins', remove: 'nobody' },
    visible: chosenOn(
      'SPONSORS',
      'SPONSOR_CONTRACTS',
      'SPONSOR_BILLS_AND_PAYMENTS',
      'SPONSOR_BANNERS',
      'SPONSOR_CAMPAIGNS',
    ),
    deep: ['address'],
    attributes: [{ changed: 'attributes', added: 'attributes' }],
    sort: 'sponsor_name$1',
    sortAs: { 'address.state': 'address.state.state_name' },
    pick: { fields: ['sponsor_name', 'sponsor_short_name'] },
  }),
  ...billing({
    contracts: sponsorContract,
    bills: sponsorBill,
    party: ({ sponsor_id, sponsor_name }) => ({ sponsor_id, sponsor_name }),
  }),
];
