import { glAccountClass, isProfit } from '../../domain/finance/gl-account-class.ts';
import { glAccountCode } from '../../domain/finance/gl-account-code.ts';
import { collection } from '../engine/records/collection.ts';
import { keepClosedProfit } from './closed-profit.ts';

export default collection(glAccountClass, {
  access: {
    // As the list offers it: by the right of the finance settings, not by that of the list's own page.
    create: ({ work: { server, caller }, enterpriseId }) =>
      server.rights.can(caller, 'FINANCE_SETTINGS', 'CREATE', enterpriseId),
    fields: [
      'business_entity_name',
      'gl_account_class_type',
      'gl_account_class_name',
      'gl_account_class_num',
      'description',
      'is_enabled',
    ],
  },
  sort: 'gl_account_class_num$1',
  async beforeWrite({ draft: { gl_account_class_type: chosen }, work, before }) {
    if (!before || !chosen || isProfit(before.gl_account_class_type) === isProfit(chosen)) return;
    const ofClass = { path: 'gl_account_class.gl_account_class_id', is: before._id };
    await keepClosedProfit(await work.records.find(glAccountCode, ofClass), 'gl_account_class_type', work);
  },
  pick: {
    fields: ['gl_account_class_name', 'gl_account_class_num', 'gl_account_class_type'],
    sort: 'gl_account_class_num$1',
  },
});
