import { writableNames } from '../../../domain/records/declared-names.ts';
import { passedOn } from '../../../domain/records/fields.ts';
import { donation } from '../../../domain/commerce/donations/donation.ts';
import { given } from '../../engine/http/refusal.ts';
import { checkRules } from '../../engine/records/action-rules.ts';
import { collection, action } from '../../engine/records/collection.ts';
import { generateCheckSum, donationOrder } from './donation-orders.ts';

export default collection(donation, {
  access: { create: 'nobody', change: 'nobody' },
  hidden: () => ['proof'],
  sort: 'payment_gateway_details.TXNDATE$-1',
  actions: {
    generateCheckSum: action({
      right: 'DONATE',
      takes: passedOn([...writableNames(donationOrder), 'donate_project', 'payment_gateway_details']),
      run: ({ work, values }) => generateCheckSum(work, values),
    }),
  },
  reads: {
    receipt: {
      right: 'DOWNLOAD',
      async run({ work, record }) {
        const one = given(record);
        await checkRules(donation, ['DOWNLOAD'], one, work);
        // Wrapped, since a record that is the reply loses its hidden fields.
        return { receipt: await work.records.get(donation, one._id) };
      },
    },
  },
});
