import { isProfit } from '../../domain/finance/gl-account-class.ts';
import { glAccountCode } from '../../domain/finance/gl-account-code.ts';
import { collection } from '../engine/records/collection.ts';
import { keepClosedProfit } from './closed-profit.ts';

export default collection(glAccountCode, {
  sort: 'gl_account_code$1',
  async beforeWrite({ draft, work, before }) {
    const [old, chosen] = [before, draft].map((one) => one?.gl_account_class?.gl_account_class_type);
    if (before && old && chosen && isProfit(old) !== isProfit(chosen))
      await keepClosedProfit([before], 'gl_account_class', work);
  },
  pick: {
    fields: ['gl_account_code', 'gl_account_name', 'gl_account_class', 'gl_account_group', 'business_entity_name'],
  },
});
