import { glAccountClass } from '../../domain/finance/gl-account-class.ts';
import { collection } from '../engine/records/collection.ts';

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
  pick: {
    fields: ['gl_account_class_name', 'gl_account_class_num', 'gl_account_class_type'],
    sort: 'gl_account_class_num$1',
  },
});
