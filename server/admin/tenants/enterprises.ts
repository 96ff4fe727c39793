import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { enterprise, isInactive, mainAddress, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { inUse, notValid } from '../../engine/http/refusal.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import { oversees } from '../../engine/records/where-caller.ts';
import { inCircle, isPlatform, mayActIn } from '../../engine/session/caller.ts';
import { enterpriseRefOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { lookupRef } from '../config/lookup-ref.ts';
import { hideEntries, SCHOOL_PAGES } from '../users/rights/hidden-entries.ts';
import { markMade } from './enterprise-registrations.ts';
import { addFirstSettings } from './first-settings.ts';
import { changeReferralCodes, checkReferral } from './referral-codes.ts';
import { standingsIn, subscribe, type Standing } from './subscriptions.ts';

const PRIVATE = [
  'contact_details',
  'attributes',
  'preferences',
  'reason_activate',
  'reason_inactivate',
  'email',
] as const;

/** Only the platform makes enterprises that are below no other one. */
async function checkParent(draft: Draft<Enterprise>, { caller, records, server }: Work): Promise<void> {
  const id = draft.parent_enterprise_id?._id;
  if (id === undefined && isPlatform(caller)) return;
  const parent = await records.get(enterprise, Number(id ?? 0));
  const mayAdd = isPlatform(caller) || (await server.rights.can(caller, 'ENTERPRISES', 'CHILD_CREATE', Number(id)));
  if (!parent?.allow_child_enterprises || !mayAdd) throw notValid('parent_enterprise_id');
  draft.parent_enterprise_id = { _id: parent._id, short_name: parent.short_name };
}

/** All that the form for a new enterprise asks. */
const BELOW = [
  'enterprise_name',
  'short_name',
  'display_name',
  'parent_enterprise_id',
  'description',
  'website_URL',
  'email',
  'status',
  'enterprise_category',
  'enterprise_type',
  'enterprise_sub_type',
  'apk_types',
  'expiry_date',
  'is_predefined',
  'allow_child_enterprises',
  'enterprise_icon_file_path',
  'contact_details',
  'address',
  'preferences',
  'newEnterpriseAttributes',
] as const;

type Row = Enterprise & Partial<Standing>;

const SCHOOLS = 'SCHOOLS';

/** Lists show where an enterprise is, and what the caller is there. */
async function asRows(enterprises: Row[], work: Work): Promise<void> {
  const countryIds = enterprises.flatMap((one) => mainAddress(one)?.country?.lookup_id ?? []);
  const [standings, countries] = await Promise.all([
    standingsIn(
      work,
      enterprises.map(({ _id }) => _id),
    ),
    work.records.find(lookupCode, { path: '_id', is: countryIds }),
  ]);
  const names = new Map(countries.map(({ _id, lookup_display_name }) => [_id, lookup_display_name]));
  for (const one of enterprises) {
    const { country, state, city } = mainAddress(one) ?? {};
    Object.assign(one, standings.get(one._id), {
      shortName: one.short_name,
      parent_enterprise_short_name: one.parent_enterprise_id?.short_name ?? '',
      address: {
        country: names.get(country?.lookup_id ?? 0),
        country_id: country?.lookup_id,
        state: state?.state_name,
        city,
      },
    });
  }
}

/**
 * Forms store the time zone in effect as a person's own. Whoever has the enterprise's goes along to summer time. Who has
 * none is touched, so that a form that is still open can't store the earlier one.
 */
async function followTimeZone({ _id, preferences: now }: Enterprise, before: Enterprise, work: Work): Promise<void> {
  const [zone, earlier] = [now?.default_timezone, before.preferences?.default_timezone];
  if (!zone || !earlier || zone.lookup_id === earlier.lookup_id) return;
  await work.records.changeAll(userProfile, { path: 'enterprise.enterprise_id', is: _id }, ({ preferences }) => {
    const own = preferences?.default_timezone;
    if (!own) return {};
    return own.lookup_id === earlier.lookup_id
      ? { preferences: { ...preferences, default_timezone: zone } }
      : undefined;
  });
}

export default collection(enterprise, {
  aliases: ['schools', 'countries', 'enterprise'],
  scope: 'platform',
  access: {
    read: 'guests',
    pick: 'visitors',
    create: ({ work: { caller, server } }) =>
      server.rights.can(
        caller,
        'ENTERPRISES',
        isPlatform(caller) ? 'CREATE' : 'CHILD_CREATE',
        caller.enterprise.enterprise_id,
      ),
    fields: BELOW,
  },
  sort: 'short_name$1',
  attributes: [{ changed: 'enterpriseAttributes', added: 'newEnterpriseAttributes' }],
  async hidden({ work, record }) {
    const { caller, server } = work;
    if (!record) return isPlatform(caller) ? ['referral_codes'] : ['referral_codes', ...PRIVATE];
    if (!mayActIn(caller, record._id) || !inCircle(caller, 'members', record._id))
      return ['referral_codes', ...PRIVATE];
    if (await server.rights.can(caller, 'ENTERPRISES', 'EDIT', record._id)) return [];
    return (await oversees(work, record._id, 'ENTERPRISES', 'VIEW'))
      ? []
      : ['referral_codes', 'created_by', 'updated_by'];
  },
  visible({ work: { caller }, picking, query }) {
    if (picking || isPlatform(caller)) return undefined;
    const own = { path: '_id', is: [...caller.enterprises] };
    const openSchool = {
      all: [
        { path: 'enterprise_type.lookup_name', is: SCHOOLS },
        { path: 'status.lookup_name', is: 'ACTIVE' },
      ],
    };
    // Anybody may look for a school to subscribe to; other lists are about the caller's own enterprises.
    return !query || query['enterprise_type.lookup_name'] === SCHOOLS ? { any: [own, openSchool] } : own;
  },
  pick: {
    fields: [
      'enterprise_name',
      'short_name',
      'allow_child_enterprises',
      'is_predefined',
      'parent_enterprise_id',
      'enterprise_icon',
      'enterprise_icon_file_path',
      'enterprise_type',
      'date_format',
    ],
  },
  filters: {
    /** Those below an inactive one can't be found through that. */
    async isNoChildEnterprise({ work }) {
      const inactive = await work.records.find(enterprise, { path: 'status.lookup_name', is: 'INACTIVE' });
      const top = { not: { path: 'parent_enterprise_id._id', from: '0' } };
      return { any: [top, { path: 'parent_enterprise_id._id', is: inactive.map(({ _id }) => _id) }] };
    },
    parententerpriseid: ({ value }) => ({ path: 'parent_enterprise_id._id', is: value }),
    parent_enterprise_id: ({ value }) => ({ path: 'parent_enterprise_id._id', is: value }),
    freeenterprise: () => ({ path: 'is_predefined', is: false }),
    isadmin: () => undefined,
    actable: ({ work: { caller } }) => (isPlatform(caller) ? undefined : { path: '_id', is: [...caller.enterprises] }),
  },
  sortAs: { 'address.country': 'address.country.lookup_name', 'address.state': 'address.state.state_name' },
  async beforeWrite({ draft, work, before }) {
    const { registration_id } = draft;
    delete draft.registration_id;
    if (before) return;
    await checkParent(draft, work);
    // Only active ones are offered to people who look for a school.
    draft.status ||= await lookupRef(work, 'ENTERPRISE_STATUSES', 'ACTIVE');
    // Without a currency or a time zone of its own, its people would have none to start with.
    draft.preferences = { ...(await work.records.get(enterprise, 0))?.preferences, ...draft.preferences };
    // It belongs to itself, not to whoever adds it.
    draft._id = await work.records.nextId();
    draft.enterprise = enterpriseRefOf(draft as Enterprise);
    if (registration_id) await markMade(work, registration_id, draft.enterprise);
  },
  beforeRemove() {
    throw inUse('An enterprise is switched off, not removed: everything that its people have made belongs to it');
  },
  async afterWrite({ record, work, before }) {
    if (!before) {
      const enterprise = enterpriseRefOf(record);
      await addFirstSettings(work, enterprise, record.is_predefined);
      if (record.enterprise_type && record.enterprise_type.lookup_name !== SCHOOLS)
        await hideEntries(work, enterprise, SCHOOL_PAGES);
      for (const one of work.server.areas.all('collection')) await one.enterpriseAdded?.({ enterprise, work });
    }
    if (before) await followTimeZone(record, before, work);
    // Its own country is proposed first.
    const countryOf = (one: Enterprise) => mainAddress(one)?.country?.lookup_id;
    if (before && countryOf(record) !== countryOf(before))
      work.afterCommit(() => work.server.publisher.renew('lookup_codes', [record._id]));
    if (isInactive(record)) work.afterCommit(() => work.server.sockets.disconnectEnterprise(record._id));
  },
  async present({ records, work, request }) {
    for (const record of records as (Enterprise & { enterprise_id?: number })[]) {
      record.enterprise_id = record._id;
      // Who registers types dates as people there do.
      record.date_format = record.preferences?.default_date_format?.lookup_name;
      if (request) delete record.referral_codes;
    }
    if (request?.query['type'] === 'list') await asRows(records, work);
  },
  actions: { CheckReferral: checkReferral, changeReferralCodes, Subscribe: subscribe },
});
