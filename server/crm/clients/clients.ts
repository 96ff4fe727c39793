import { clientBill, clientContract } from '../../../domain/crm/clients/client-billing.ts';
import { workClient } from '../../../domain/crm/clients/work-client.ts';
import { billing } from '../../admin/tenants/billing/collections.ts';
import { collection } from '../../engine/records/collection.ts';

export default [
  collection(workClient, {
    deep: ['address'],
    attributes: [{ changed: 'attributes', added: 'attributes' }],
    sort: 'client_name$1',
    sortAs: { 'address.state': 'address.state.state_name' },
    pick: { where: { 'status.lookup_name': 'ACTIVE' }, fields: ['client_name', 'client_short_name'] },
  }),
  ...billing({ contracts: clientContract, bills: clientBill, party: ({ client }) => client }),
];
