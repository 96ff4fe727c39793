import { enterprise, type Enterprise } from '../../domain/tenants/enterprise.ts';
import { collection } from '../engine/records/collection.ts';
import { isPlatform } from '../engine/session/caller.ts';
import { enterpriseRefOf } from '../engine/session/sessions.ts';
import { addFirstSettings } from './first-settings.ts';
import { checkReferral } from './referral-codes.ts';

export default collection(enterprise, {
  aliases: ['schools', 'countries', 'enterprise'],
  scope: 'platform',
  access: { openPicks: true },
  sort: 'short_name$1',
  visible: ({ caller }, picking) =>
    picking || isPlatform(caller) ? undefined : { path: '_id', is: [...caller.enterprises] },
  pick: {
    fields: [
      'enterprise_name', 'short_name', 'allow_child_enterprises', 'is_predefined', 'parent_enterprise_id',
      'enterprise_icon', 'enterprise_icon_file_path', 'enterprise_type',
    ],
  },
  filters: {
    isNoChildEnterprise: () => ({ not: { path: 'parent_enterprise_id._id', from: '0' } }),
    parententerpriseid: (value) => ({ path: 'parent_enterprise_id._id', is: value }),
    parent_enterprise_id: (value) => ({ path: 'parent_enterprise_id._id', is: value }),
    freeenterprise: () => ({ path: 'is_predefined', is: false }),
    isadmin: () => undefined,
  },
  async afterWrite(record, work, before) {
    if (!before) await addFirstSettings(work, enterpriseRefOf(record));
  },
  present: (records) => {
    for (const record of records as (Enterprise & { enterprise_id?: number })[]) {
      record.enterprise_id = record._id;
      delete record.referral_codes;
    }
  },
  actions: { CheckReferral: checkReferral },
});
