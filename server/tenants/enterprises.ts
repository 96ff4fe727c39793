import { lookupCode } from '../../domain/config/lookup-code.ts';
import { enterprise, type Enterprise, type StoredAttribute } from '../../domain/tenants/enterprise.ts';
import { badRequest, inUse } from '../engine/http/refusal.ts';
import { collection, type Draft } from '../engine/records/collection.ts';
import { isPlatform, mayActIn } from '../engine/session/caller.ts';
import { enterpriseRefOf } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { addFirstSettings } from './first-settings.ts';
import { changeReferralCodes, checkReferral } from './referral-codes.ts';
import { standingsIn, subscribe, type Standing } from './subscriptions.ts';

/** What the app's form sends apart: values that the record has already, and new ones. */
interface SentAttributes {
  enterpriseAttributes?: StoredAttribute[];
  newEnterpriseAttributes?: StoredAttribute[];
}

const PRIVATE = ['contact_details', 'attributes', 'preferences', 'reason_activate', 'reason_inactivate', 'email'] as const;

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

type Row = Enterprise & Partial<Standing>;

const SCHOOLS = 'SCHOOLS';
const mainAddress = ({ address }: Enterprise) => address?.find(({ primary }) => primary) ?? address?.[0];

/** Lists show where an enterprise is, and what the caller is there. */
async function asRows(enterprises: Row[], work: Work): Promise<void> {
  const countryIds = enterprises.flatMap((one) => mainAddress(one)?.country?.lookup_id ?? []);
  const [standings, countries] = await Promise.all([
    standingsIn(work, enterprises.map(({ _id }) => _id)),
    work.records.find(lookupCode, { path: '_id', is: countryIds }),
  ]);
  const names = new Map(countries.map(({ _id, lookup_display_name }) => [_id, lookup_display_name]));
  for (const one of enterprises) {
    const { country, state, city } = mainAddress(one) ?? {};
    Object.assign(one, standings.get(one._id), {
      shortName: one.short_name,
      parent_enterprise_short_name: one.parent_enterprise_id?.short_name ?? '',
      address: { country: names.get(country?.lookup_id ?? 0), country_id: country?.lookup_id, state: state?.state_name, city },
    });
  }
}

export default collection(enterprise, {
  aliases: ['schools', 'countries', 'enterprise'],
  scope: 'platform',
  access: { openPicks: true },
  sort: 'short_name$1',
  owned: ['referral_codes'],
  hidden: ({ caller }) => (isPlatform(caller) ? ['referral_codes'] : ['referral_codes', ...PRIVATE]),
  visible({ caller }, picking, query) {
    if (picking || isPlatform(caller)) return undefined;
    const own = { path: '_id', is: [...caller.enterprises] };
    const openSchool = { all: [{ path: 'enterprise_type.lookup_name', is: SCHOOLS }, { path: 'status.lookup_name', is: 'ACTIVE' }] };
    // Anybody may look for a school to subscribe to; other lists are about the caller's own enterprises.
    return !query || query['enterprise_type.lookup_name'] === SCHOOLS ? { any: [own, openSchool] } : own;
  },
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
    if (before) {
      delete draft.parent_enterprise_id;
      return;
    }
    await checkParent(draft, work);
    // It belongs to itself, not to whoever adds it.
    draft._id = await work.records.nextId();
    draft.enterprise = enterpriseRefOf(draft as Enterprise);
  },
  beforeRemove() {
    throw inUse('An enterprise is switched off, not removed: everything that its people have made belongs to it');
  },
  async afterWrite(record, work, before) {
    if (!before) await addFirstSettings(work, enterpriseRefOf(record));
  },
  async present(records, work, request) {
    const seesCodes = !request && (await work.server.rights.can(work.caller, 'ENTERPRISES', 'EDIT'));
    for (const record of records as (Enterprise & { enterprise_id?: number })[]) {
      record.enterprise_id = record._id;
      if (!seesCodes) delete record.referral_codes;
      if (!mayActIn(work.caller, record._id)) for (const field of PRIVATE) delete record[field];
    }
    if (request?.query['type'] === 'list') await asRows(records, work);
  },
  actions: { CheckReferral: checkReferral, changeReferralCodes, Subscribe: subscribe },
});
