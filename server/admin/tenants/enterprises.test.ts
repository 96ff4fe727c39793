/*
 * Checks through the API how people join and leave enterprises, how referral codes are kept, what
 * guests see, how an inactive time is billed and which enterprises visitors are offered. The tests
 * share one server and leave their changes in place, so their order counts. The last one makes
 * enterprise 1 inactive, which the earlier ones need in its usual state.
 */
import { expect, it } from 'vitest';
import type { Bill } from '../../../domain/admin/tenants/billing/bill.ts';
import type { EnterpriseContract } from '../../../domain/admin/tenants/billing/contract.ts';
import type { Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { UserType } from '../../../domain/admin/users/user-type.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';
import type { Standing } from './subscriptions.ts';

const server = await startTestServer();
const MAPLE = 4;
const schools = 'enterprises?type=list&enterprise_type.lookup_name=SCHOOLS';

// One member's way through Maple: first refused, then subscribed, gone, back with a code, and
// finally banned. Each step builds on the state that the one before left behind.
it('lets members subscribe to free schools and leave them again, but not return to where they were shut out', async () => {
  const [member, platform] = [await server.signIn('ridge.member'), await server.signIn('super.admin')];
  const types = await platform.get<UserType[]>('usertypes?type=drop');
  // Takes the first user type with that role, which matters once a second type shares the role
  // further down.
  const typeOf = (role: string) => types.find(({ user_role }) => user_role.lookup_name === role)!._id;
  const asFan = { user_type_id: typeOf('ENTERPRISE_EXTERNAL_USER') };
  // Reads the list anew on each call, since the member's own standing in it changes during the
  // test.
  const maple = async () => (await member.list<Enterprise & Standing>(schools)).rows.find(({ _id }) => _id === MAPLE)!;
  const subscribe = async (id: number, body: object) =>
    (await member.ask('PATCH', `enterprises/${id}?action=Subscribe`, body)).status;
  // Expects the id of the member's profile in that enterprise, not the id of the enterprise.
  const leave = async (id: number) =>
    (
      await member.ask('PATCH', `userprofiles/${id}`, {
        is_enabled: false,
        status: { lookup_id: 1, lookup_name: 'INACTIVE' },
        dependent_groups: [],
        unSubscribe: true,
      })
    ).status;

  expect(await maple()).toMatchObject({ shortName: 'Maple', address: { country: 'Canada', city: 'Toronto' } });
  // Before the first subscription there is no profile to name, and contact details are kept from
  // the list.
  expect(await maple()).not.toHaveProperty('userProfileId');
  expect(await maple()).not.toHaveProperty('contact_details');
  // The fan type is accepted further down for the same enterprise, so it is the role that is
  // refused here.
  expect(await subscribe(MAPLE, { user_type_id: typeOf('ENTERPRISE_END_USER') })).toBe(400);
  expect(await subscribe(2, asFan)).toBe(403);
  // A second type with the same role as the fans. What differs afterwards is the referral code set
  // for it, not the role.
  const sponsors = { user_role: types.find(({ _id }) => _id === asFan.user_type_id)!.user_role, description: '-' };
  const { _id: user_type_id } = await platform.post('usertypes', { ...sponsors, user_type_display_name: 'Patrons' });
  const setCode = (id: number, referral_code: string) =>
    platform.ask('PATCH', `enterprises/${id}?action=changeReferralCodes`, {
      referral_codes: [{ user_type_id, referral_code }],
    });
  await setCode(MAPLE, 'MAPLE-PAT');
  await setCode(3, 'HARBOUR-PAT');
  // Once a type has a code, joining needs it. Harbour's code belongs to the same type but to
  // another enterprise, so it helps as little as none.
  for (const referral_code of [undefined, 'HARBOUR-PAT'])
    expect(await subscribe(MAPLE, { user_type_id, referral_code })).toBe(409);
  // Two requests at once must not make two subscriptions. Which one wins is open, hence the
  // sorting.
  expect((await Promise.all([subscribe(MAPLE, asFan), subscribe(MAPLE, asFan)])).sort()).toEqual([200, 409]);
  const { userProfileId, ...standing } = await maple();
  expect(standing).toMatchObject({
    isSubscribed: true,
    userProfileRole: 'ENTERPRISE_EXTERNAL_USER',
    userProfileStatus: { lookup_name: 'ACTIVE' },
  });

  // Someone else from Ridge tries to end the subscription. The test leaves open how this is
  // refused, as long as it doesn't succeed.
  expect(
    (
      await (
        await server.signIn('ridge.coach')
      ).ask('PATCH', `userprofiles/${userProfileId}`, { status: { lookup_name: 'INACTIVE' }, unSubscribe: true })
    ).status,
  ).not.toBe(200);
  expect(await leave(userProfileId)).toBe(200);
  // The profile stays with its id and merely becomes inactive, so there is something to return to.
  expect(await maple()).toMatchObject({
    isSubscribed: false,
    userProfileId,
    userProfileStatus: { lookup_name: 'INACTIVE' },
  });
  // The code was set as 'MAPLE-PAT', so case makes no difference. The same profile id comes back:
  // returning revives the old profile and makes no new one.
  expect(await subscribe(MAPLE, { user_type_id, referral_code: 'maple-pat' })).toBe(200);
  expect(await maple()).toMatchObject({ isSubscribed: true, userProfileId });

  // Leaving must not turn a moderator's ban into something that its subject can undo.
  await platform.post('flaggedusers?action=report', {
    reported_user_profile: { user_profile_id: userProfileId },
    user_flag_reason: { lookup_id: 0, lookup_name: 'SPAM' },
  });
  await platform.put('flaggedusers', { _id: userProfileId, status: 'INACTIVE' });
  // After the ban the member leaves once more. The same request as before must now not open the
  // way back, so subscribing gives 403 where it gave 200 after the first leaving.
  await leave(userProfileId);
  expect(await subscribe(MAPLE, asFan)).toBe(403);
});

it('keeps a referral code for each user type, which no other enterprise may have', async () => {
  const accounts = ['super.admin', 'ridge.admin', 'ridge.member'];
  const [platform, admin, member] = (await Promise.all(accounts.map((name) => server.signIn(name)))) as [
    Visitor,
    Visitor,
    Visitor,
  ];
  const { referral_codes = [] } = await platform.get<Enterprise>('enterprises/1');
  const [athletes] = referral_codes as [{ user_type_id: number; referral_code: string }];
  const set = async (id: number, ...codes: object[]) =>
    (
      await platform.ask('PATCH', `enterprises/${id}?action=changeReferralCodes`, {
        referral_codes: codes,
        isInviteEnterpriseAction: true,
      })
    ).status;
  expect(await set(1, { ...athletes, referral_code: 'Summer Camp' }, { user_type_id: 9, referral_code: '' })).toBe(200);
  // Sends one type only. The check below still finds 'Summer Camp' and 'RIDGE-COA', so types that
  // aren't sent keep their codes.
  expect(await set(1, { user_type_id: 9, referral_code: '' })).toBe(200);
  // Differs from enterprise 1's 'Summer Camp' in case and spaces alone, and counts as the same
  // code.
  expect(await set(2, { ...athletes, referral_code: 'summercamp' })).toBe(409);
  expect(await set(1, { ...athletes, referral_code: 'ab' })).toBe(400);
  expect(await platform.get<Enterprise>('enterprises/1')).toMatchObject({
    referral_codes: [{ referral_code: '' }, { referral_code: 'Summer Camp' }, { referral_code: 'RIDGE-COA' }],
  });
  // The code is stored as it was typed, but found whatever the case and the spaces in or around
  // it.
  for (const referral_code of ['summer camp', 'SummerCAMP', ' Summer  Camp '])
    expect(await server.visitor.post('enterprises?action=CheckReferral', { ...athletes, referral_code })).toMatchObject(
      { _id: 1 },
    );

  // An administrator gives out the codes of their own enterprise.
  expect((await admin.get<Enterprise>('enterprises/1')).referral_codes).toHaveLength(3);
  // An empty list changes no code, so this tests the right to set codes and nothing else.
  const setAs = async (who: Visitor, id: number) =>
    (await who.ask('PATCH', `enterprises/${id}?action=changeReferralCodes`, { referral_codes: [] })).status;
  // The administrator may set codes at home, doesn't even find enterprise 3, and the member is
  // refused at home.
  expect([await setAs(admin, 1), await setAs(admin, 3), await setAs(member, 1)]).toEqual([200, 404, 403]);
  // So does the office, unless it lost the page.
  const office = await server.signIn('ridge.office');
  // Undefined means that the codes were left out of the answer, not that there are none.
  const seen = async () => (await office.get<Enterprise>('enterprises/1')).referral_codes?.length;
  expect([await setAs(office, 1), await seen()]).toEqual([200, 3]);
  await setRights(admin, 'ADMIN', { ENTERPRISES: false });
  expect([await setAs(office, 1), await seen()]).toEqual([403, undefined]);
  // A plain update without the action doesn't touch the codes: all three are still there.
  await platform.ask('PATCH', 'enterprises/1', { referral_codes: [] });
  expect((await platform.get<Enterprise>('enterprises/1')).referral_codes).toHaveLength(3);
});

it('tells guests of no subscriptions: they share an account that is everywhere', async () => {
  const { headers } = await server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } });
  // The guest's token comes in a response header, and a new visitor is made with it to ask as that
  // guest.
  const { rows } = await new Visitor(server.visitor.address, headers.get('token')!).list<Enterprise & Standing>(
    schools,
  );
  // Without this, an empty list would let the next check pass and prove nothing.
  expect(rows.length).toBeGreaterThan(0);
  expect(rows.filter(({ isSubscribed }) => isSubscribed)).toEqual([]);
});

it('goes on to settle with an enterprise that is inactive, and bills nothing for that time', async () => {
  const platform = await server.signIn('super.admin');
  const [stored] = (await platform.list<EnterpriseContract>('contracts?type=list')).rows;
  // Status and billing cycle are sent as full lookup references, which are picked by name from the
  // platform's published English file.
  const codes = await platform.get<Record<string, LookupRef[]>>('/assets/enterprises/0/lookup_codes/list/en.json');
  const codeOf = (type: string, name: string) => codes[type]!.find(({ lookup_name }) => lookup_name === name);
  const become = (name: string) =>
    platform.put(`enterprises/${stored!.enterprise.enterprise_id}`, { status: codeOf('ENTERPRISE_STATUSES', name) });
  await become('INACTIVE');
  // Copies the stored contract, so the new one belongs to the enterprise that has just become
  // inactive. It runs yearly from 2020, which leaves several past years that could be billed.
  const { _id, contract_number } = await platform.post<EnterpriseContract>('contracts', {
    ...stored,
    is_enabled: true,
    payment_terms: codeOf('BILLING_CYCLES', 'YEARLY'),
    start_date: '2020-01-01T00:00:00.000Z',
    end_date: '2098-12-31T00:00:00.000Z',
  });
  // Reduces the contract's bills to the years in which their periods start.
  const bills = async () =>
    (await platform.list<Bill>(`billsandpayments?type=list&search=${contract_number}`)).rows.map(
      ({ invoice_period_start_date: start }) => new Date(start).getUTCFullYear(),
    );
  expect(await bills()).toEqual([]);
  await become('ACTIVE');
  // The new end date is another write to the contract after the enterprise is active again. The
  // bill is expected after it.
  await platform.put(`contracts/${_id}`, { end_date: '2099-12-31T00:00:00.000Z' });
  // A run in 2030 would expect [2030]: the current year is billed, and the years from 2020 on that
  // passed before are not made up for.
  expect(await bills()).toEqual([new Date().getUTCFullYear()]);
});

it('shows visitors the enterprises below an inactive one beside the others', async () => {
  const platform = await server.signIn('super.admin');
  // Borrows the status of enterprise 5, which stands for an inactive one here, so no lookup has to
  // be searched.
  const { status } = await platform.get<Enterprise>('enterprises/5');
  const top = async () => {
    const found = await server.visitor.get<{ ID: number }[]>('enterprises?type=drop&isNoChildEnterprise=true');
    // Tells for Ridge and its child Lakeside, in this order, whether visitors are offered them.
    return [1, 2].map((id) => found.some(({ ID }) => ID === id));
  };
  expect(await top()).toEqual([true, false]);
  await platform.put('enterprises/1', { status });
  // With its parent inactive, Lakeside takes a place at the top, where it would otherwise be
  // missing from the list along with Ridge.
  expect(await top()).toEqual([false, true]);
});
