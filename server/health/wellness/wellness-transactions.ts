import { wellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { collection } from '../../engine/records/collection.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';

export default collection(wellnessTransaction, {
  access: {
    read: 'own',
    create: 'external',
    change: 'own',
    remove: 'nobody',
    fields: ['object', 'wellness_element', 'value', 'secondary_value'],
  },
  owned: ['user_profile_id', 'captured_time'],
  async beforeWrite(draft, work, before) {
    const enterprise = await enterpriseOf(work, (before ?? draft).enterprise?.enterprise_id);
    draft.object = { ...before?.object, ...draft.object, enterprise };
    if (!before)
      Object.assign(draft, { user_profile_id: work.caller.profileId, captured_time: work.now.toISOString() });
  },
});
