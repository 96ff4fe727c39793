/*
 * Keeps the pay profiles of people and works out the pay elements that belong to them. Before a
 * write, the person's record is locked, the profile is completed from it and from the chosen pay
 * setting, and the pay details are calculated. After the write, the person's enabled profiles are
 * chained so that their periods follow one another. The paydetails action runs the same
 * calculation for an amount that is not stored.
 */
import { dayIn } from '../../../../domain/dates/utc-offset.ts';
import { amount, number, text } from '../../../../domain/records/fields.ts';
import { dayOf, ended } from '../../../../domain/work/workforce/dated-lines.ts';
import { payProfile, type PayProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import { inOrderOfStart } from '../../../../domain/work/workforce/pay/pay-figures.ts';
import { paySetting } from '../../../../domain/work/workforce/pay/pay-setting.ts';
import { workResource } from '../../../../domain/work/workforce/work-resource.ts';
import { notFound, notValid } from '../../../engine/http/refusal.ts';
import { collection, action } from '../../../engine/records/collection.ts';
import { meets } from '../../../engine/records/criteria.ts';
import type { AfterWrite } from '../../../engine/records/hooks.ts';
import type { Work } from '../../../engine/work.ts';
import { computePayDetails, IN_FORCE } from './pay-settings.ts';

const DAY = 86_400_000;

/**
 * A disabled setting is out even when its dates would still allow it.
 */
const inForce = (work: Work) => meets({ ...IN_FORCE, is_enabled: true }, paySetting, work);

/** Each of a person's enabled profiles ends on the day before the next one starts; the last has no end. */
async function chainProfiles({ record: { resource }, work: { records } }: AfterWrite<PayProfile>): Promise<void> {
  // Read anew after the write, so that a profile just added, moved or disabled also changes the
  // ends of its neighbours.
  const profiles = inOrderOfStart(
    await records.find(payProfile, {
      all: [
        { path: 'resource.work_resource_id', is: resource.work_resource_id },
        { path: 'is_enabled', is: true },
      ],
    }),
  );
  const startOf = ({ effective_start_date }: PayProfile) => Date.parse(dayOf(effective_start_date));
  for (const [place, profile] of profiles.entries()) {
    const next = profiles[place + 1];
    // Starts on 1 April and 1 July give the first profile an end on 30 June. If both start on 1
    // April, the maximum keeps the first one's end on 1 April instead of the day before its own
    // start. The last profile has no next one, so its end becomes undefined.
    const end = next && new Date(Math.max(startOf(profile), startOf(next) - DAY)).toISOString();
    if (end !== profile.effective_end_date) await records.update(payProfile, profile._id, { effective_end_date: end });
  }
}

export default collection(payProfile, {
  access: { remove: 'nobody' },
  unsearchable: ['bank_account_number', 'pf_details'],
  sort: 'effective_start_date$-1',
  pick: { fields: ['pay_type'], by: ['resource.work_resource_id'] },
  async beforeWrite({ draft, work, before }) {
    // A change may send just some fields, while the rules below need the whole profile.
    const profile = { ...before, ...draft } as PayProfile;
    // The lock also keeps two new profiles of one person from both staying open.
    const paid = await work.records.hold(workResource, profile.resource.work_resource_id);
    // Taken from the locked record, so a user id sent by the caller is overwritten.
    draft.user_profile_id = paid!.user_profile.user_profile_id;
    // On disabling, an end in the draft wins, then the stored end, then one worked out for today
    // in the caller's time zone. The chain skips disabled profiles, so it won't replace this end
    // afterwards.
    if (before?.is_enabled && !profile.is_enabled)
      draft.effective_end_date ??=
        before.effective_end_date ?? ended(profile, dayIn(work.now, work.caller.utcOffset)).effective_end_date;
    // Without automated payment both bank fields are blanked, even if this same draft sends them.
    if (!profile.automated_payment) Object.assign(draft, { bank_name: undefined, bank_account_number: undefined });
    const { pfb_participation = true, pf_account_number = '' } = profile.pf_details ?? {};
    // The default above covers undefined but not null, hence the second fallback. An account ab12
    // is stored as AB12, or as an empty text when the person doesn't take part in the fund.
    draft.pf_details = {
      pfb_participation,
      pf_account_number: pfb_participation ? (pf_account_number ?? '').toUpperCase() : '',
    };

    const settingId = profile.pay_type.pay_setting_id;
    // A setting that has ended stays valid for the profiles that were made under it.
    const usable = settingId === before?.pay_type.pay_setting_id ? [] : [inForce(work)];
    const setting = await work.records.first(paySetting, { all: [{ path: '_id', is: settingId }, ...usable] });
    if (!setting) throw notValid('pay_type');
    const currency = profile.currency_code.lookup_name;
    // Calculated on every write, so amounts sent by the caller never survive.
    draft.pay_details = computePayDetails(setting.pay_elements, profile.total_cost_to_company, currency);
  },
  afterWrite: chainProfiles,
  // Reads without a request keep the bank and fund details, which server code may need; whatever
  // answers a request loses them.
  present({ records: profiles, request }) {
    if (!request) return;
    for (const profile of profiles as Partial<PayProfile>[]) {
      delete profile.bank_account_number;
      delete profile.pf_details;
    }
  },
  actions: {
    /**
     * The elements' amounts for a cost to company: by the setting's id, or else by the newest one in force. It stores
     * nothing, but is asked with a body: addresses end up in the logs of browsers and proxies.
     */
    paydetails: action({
      right: 'VIEW',
      concerns: ({ body }) => body['enterprise_id'],
      takes: {
        enterprise_id: number(),
        ctc: amount({ required: true }),
        currency: text(),
        pay_setting_id: number(),
        business_entity_id: number(),
        pay_type: text(),
      },
      async run({ work, values, enterpriseId }) {
        // An id is taken as it is, whether or not the setting is in force, and then entity and pay
        // type play no part.
        const which = values.pay_setting_id
          ? [{ path: '_id', is: String(values.pay_setting_id) }]
          : [
              { path: 'business_entity_name.lookup_id', is: String(values.business_entity_id) },
              { path: 'pay_type.lookup_name', is: String(values.pay_type) },
              inForce(work),
            ];
        // Applies to the search by id as well, so a setting of another enterprise counts as not
        // found.
        const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
        const setting = await work.records.first(paySetting, { all: [own, ...which] }, '_id$-1');
        if (!setting) throw notFound('No pay setting is in force', 'REFUSALS.NO_PAY_SETTING');
        return computePayDetails(setting.pay_elements, values.ctc!, values.currency ?? '');
      },
    }),
  },
});
