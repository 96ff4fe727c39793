import { enterprise, type Enterprise, type StoredAttribute } from '../../domain/tenants/enterprise.ts';
import { badRequest } from '../engine/http/refusal.ts';
import { collection, type Draft } from '../engine/records/collection.ts';
import { isPlatform } from '../engine/session/caller.ts';
import { enterpriseRefOf } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { addFirstSettings } from './first-settings.ts';
import { checkReferral } from './referral-codes.ts';

/** What the app's form sends apart: values that the record has already, and new ones. */
interface SentAttributes {
  enterpriseAttributes?: StoredAttribute[];
  newEnterpriseAttributes?: StoredAttribute[];
}

function takeAttributes(draft: Draft<Enterprise> & SentAttributes): void {
  const { enterpriseAttributes, newEnterpriseAttributes } = draft;
  delete draft.enterpriseAttributes;
  delete draft.newEnterpriseAttributes;
  const sent = [...(enterpriseAttributes ?? []), ...(newEnterpriseAttributes ?? [])];
  if (enterpriseAttributes || newEnterpriseAttributes) draft.attributes = sent;
  let last = Math.max(0, ...(draft.attributes ?? []).map(({ _id = 0 }) => _id));
  for (const attribute of draft.attributes ?? []) attribute._id ??= ++last;
}

async function checkParent(draft: Draft<Enterprise>, work: Work): Promise<void> {
  const id = draft.parent_enterprise_id?._id;
  if (id === undefined) return;
  const parent = await work.records.get(enterprise, Number(id));
  if (!parent?.allow_child_enterprises) throw badRequest('The parent takes no child enterprises');
  draft.parent_enterprise_id = { _id: parent._id, short_name: parent.short_name };
}

/** Lists show where an enterprise is, and not all of its addresses. */
const listed = ({ address, short_name, parent_enterprise_id }: Enterprise) => {
  const { country, state, city } = address?.find(({ primary }) => primary) ?? address?.[0] ?? {};
  return {
    shortName: short_name,
    parent_enterprise_short_name: parent_enterprise_id?.short_name ?? '',
    address: { country: country?.description || country?.lookup_name, state: state?.state_name, city },
  };
};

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
  sortAs: { 'address.country': 'address.country.lookup_name', 'address.state': 'address.state.state_name' },
  async beforeWrite(draft, work, before) {
    takeAttributes(draft);
    if (before) delete draft.parent_enterprise_id;
    else await checkParent(draft, work);
  },
  async afterWrite(record, work, before) {
    if (!before) await addFirstSettings(work, enterpriseRefOf(record));
  },
  present: (records, _work, request) => {
    for (const record of records as (Enterprise & { enterprise_id?: number })[]) {
      record.enterprise_id = record._id;
      delete record.referral_codes;
      if (request?.query['type'] === 'list') Object.assign(record, listed(record));
    }
  },
  actions: { CheckReferral: checkReferral },
});
