/*
 * Tests requests for user types against a running test server, from asking to the decision,
 * together with the notices that they cause. The first block checks the approval rule on its own;
 * the others sign in as different people and follow a request through profiles, history and
 * inboxes. They share one server and its records, so several tests take back what they changed,
 * and their order matters.
 */
import { expect, it } from 'vitest';
import { laidOver } from '../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { Notification } from '../../../domain/notifications/notification.ts';
import {
  userTypeRegistration,
  type ShownUserTypeRegistration as Request,
} from '../../../domain/admin/users/user-type-registration.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { mayTake } from '../../../domain/records/workflow.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

/**
 * Started once for all the tests: what one leaves behind, the next one finds.
 */
const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const PATH = 'userrolesandtypeshistory';
const types = await admin.get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
const idOf = (name: string) => types.find((type) => type.user_type_name === name)!._id;
/**
 * Sends EMPLOYEE as the type whichever type was asked for. The approval below still gives
 * ATHLETES, which shows that a decision goes by the stored request and not by the body.
 */
const decide = (who: Visitor, action: string, request: Request) =>
  who.ask('PATCH', `${PATH}/${request._id}?action=${action}`, { ...request, user_type_id: idOf('EMPLOYEE') });

it.each<[string, RightsField, boolean]>([
  ['ATHLETES', 'ATHLETE_APPROVE', true],
  ['ATHLETES', 'COACH_APPROVE', false],
  ['COACHES', 'ATHLETE_APPROVE', false],
  ['COACHES', 'COACH_APPROVE', true],
  ['EMPLOYEE', 'COACH_APPROVE', true],
  ['EMPLOYEE', 'REJECT', false],
])('a request for %s with the right %s can be approved: %s', (user_type_name, right, expected) => {
  // An actor with exactly one right, so that each row shows what this right does by itself.
  const actor = { me: 1, role: 'ADMIN', enterpriseId: 1, now: new Date(), can: (one: RightsField) => one === right };
  const request = { user_type_name, status: 'REQUESTED' };
  expect(mayTake(userTypeRegistration, 'approve', request, actor)).toBe(expected);
  // With the actor's own profile id on the request, approval is refused even in the rows where the
  // right would do.
  expect(mayTake(userTypeRegistration, 'approve', { ...request, user_profile_id: actor.me }, actor)).toBe(false);
});

it('gives the type, the sports and the measures to the person whose request is approved', async () => {
  const member = await server.signIn('ridge.member', 1);
  const [golf] = await admin.get<{ ID: number }[]>('sports?type=drop&search=golf');
  const body = {
    user_type_id: idOf('ATHLETES'),
    referral_code: 'RIDGE-ATH',
    sports: [{ sport_id: golf!.ID }],
    height: 171,
    weight: 62.5,
  };
  // Sent at once to test the lock on the profile. Either may win, so the statuses are sorted
  // before they are compared.
  const twice = await Promise.all([member.ask('POST', PATH, body), member.ask('POST', PATH, body)]);
  expect(twice.map(({ status }) => status).sort()).toEqual([200, 409]);

  const { rows } = await admin.list<Request>(`${PATH}?enterprise.enterprise_id=1&search=fernandes&status=REQUESTED`);
  expect(rows).toMatchObject([{ fname: 'Maya', user_profile_id: { l_name: 'Fernandes' } }]);
  const request = rows[0]!;
  // Counts by the text of the message, and asks the server anew at each call.
  const waits = async () =>
    (await admin.list<Notification>('notifications?type=list')).rows.filter(
      ({ notification_message }) => notification_message === 'Maya Fernandes asks to belong to “Athletes”',
    ).length;
  expect(await waits()).toBe(1);
  // The person who asked may not decide, and gets 403 because the request is visible to them. The
  // administrator of another enterprise gets 404, as if it did not exist.
  expect((await decide(member, 'approve', request)).status).toBe(403);
  expect((await decide(await server.signIn('harbour.admin'), 'approve', request)).status).toBe(404);
  // The status can't be set by a plain write, not even by someone who may approve; it takes the
  // action.
  expect((await admin.ask('PUT', `${PATH}/${request._id}`, { status: 'APPROVED' })).status).toBe(403);
  expect((await decide(admin, 'approve', request)).body).toMatchObject({ status: 'APPROVED', is_active: true });
  // A request is decided once: after the approval, a rejection conflicts.
  expect((await decide(admin, 'reject', request)).status).toBe(409);
  // The decision also takes away the notice that was waiting for it.
  expect(await waits()).toBe(0);
  // Golf is added behind the sports that the person already played, and the measures come from the
  // request.
  expect(await member.get<UserProfile>(`userprofiles/${request.user_profile_id._id}`)).toMatchObject({
    user_types: [{ user_type_id: idOf('ATHLETES'), user_type_name: 'ATHLETES' }],
    sports: [{ sport_name: 'BASKETBALL' }, { sport_name: 'SOCCER' }, { sport_id: golf!.ID, sport_name: 'Golf' }],
    height: 171,
    weight: 62.5,
  });
});

it("approves an open request when an administrator gives the type on the person's own page", async () => {
  const coach = await server.signIn('ridge.coach');
  const { _id } = await coach.post(PATH, { user_type_id: idOf('ATHLETES'), referral_code: 'RIDGE-ATH' });
  const [own] = (await coach.list<UserProfile & { _id: number }>('userprofiles')).rows;
  // Goes by the id of the request, so notices left by other tests don't count.
  const notices = async (who: Visitor) =>
    (await who.list<Notification>('notifications?type=list')).rows.filter(({ object }) => object.object_id === _id);
  expect(await notices(admin)).toHaveLength(1);
  const give = (user_types: object[]) => admin.put(`userprofiles/${own!._id}`, { user_types });
  // The whole list is sent, old types included, since a type left out would count as lost.
  await give([...own!.user_types!, { user_type_id: idOf('ATHLETES') }]);
  // Nobody called the approve action: the write to the profile settled the request.
  expect(await admin.get(`${PATH}/${_id}`)).toMatchObject({ status: 'APPROVED', is_active: true });
  // The administrator's notice is gone, and the coach has exactly one about the outcome.
  expect([await notices(admin), await notices(coach)]).toMatchObject([[], [{ notification_type: {} }]]);
  // Takes the type away again and removes the entry, so that the next test can have the coach ask
  // for the same type.
  await give(own!.user_types!);
  await admin.remove(`${PATH}/${_id}`);
});

it('lets a person who was rejected ask again, and shows members their own history only', async () => {
  const coach = await server.signIn('ridge.coach');
  const ask = (type: string) => coach.ask('POST', PATH, { user_type_id: idOf(type), referral_code: 'RIDGE-ATH' });
  expect((await ask('FAN')).status).toBe(400);
  const request = (await ask('ATHLETES')).body as Request;
  expect((await decide(admin, 'reject', request)).body).toMatchObject({ is_active: false, is_rejected: true });
  const [told] = (await coach.list<Notification>('notifications?type=list')).rows;
  expect(told).toMatchObject({ notification_message: 'Your request to belong to “Athletes” was rejected' });
  // A rejected request is no longer pending, so it doesn't block a second one for the same type.
  const again = (await ask('ATHLETES')).body as Request;
  // Four entries in all, among them the two made here; a name other than Clara would mean that
  // someone else's history shows.
  expect((await coach.list<Request>(PATH)).rows.map(({ fname }) => fname)).toEqual(Array(4).fill('Clara'));
  expect((await coach.list(`${PATH}?status=REJECTED`)).rows).toMatchObject([{ _id: request._id }]);
  expect((await coach.ask('DELETE', `${PATH}/${request._id}`)).status).toBe(403);
  for (const one of [request, again]) expect((await admin.ask('DELETE', `${PATH}/${one._id}`)).status).toBe(200);
  // The notice of the decision goes with its request; an open one is news.
  const notices = (await coach.list<Notification>('notifications?type=list')).rows.filter(
    ({ object }) => object.object_type.page_name === 'USERTYPE_REGISTRATION_APPROVALS',
  );
  // Two requests were deleted but one message remains: the rejected one took its notice along,
  // while the deletion of the open one is told to the coach.
  expect(notices.map((one) => one.notification_message)).toEqual([
    'Your request to belong to “Athletes” was deleted. You can ask again.',
  ]);
});

it('waits for all who may decide, also those who are no administrators', async () => {
  const [coach, maya, fan] = (await Promise.all(
    ['ridge.coach', 'ridge.member', 'ridge.fan'].map((one) => server.signIn(one)),
  )) as [Visitor, Visitor, Visitor];
  const platform = await server.signIn('super.admin');
  // Switches the right to approve athletes on or off for ordinary members of enterprise 1, in the
  // name of `who`.
  const letMembers = async (may: boolean, who = admin) => {
    const there = 'enterprise.enterprise_id=1';
    const { rows } = await who.list<RoleRights & { _id: number }>(`rolerightsbypage?type=list&${there}`);
    // The row without a user type holds the rights of the role as a whole.
    const row = rows.find((one) => one.user_role.lookup_name === 'ENTERPRISE_END_USER' && !one.user_type_id)!;
    const { role_rights } = await who.get<RoleRights>(`rolerightsbypage/${row._id}?${there}`);
    const page = 'USERTYPE_REGISTRATION_APPROVALS';
    // Each level is set, from the page itself down to the single action, so that no parent
    // contradicts the right.
    const keys = ['', '/actions', '/actions/view', '/actions/athlete_approve'].map((key) => [`${page}${key}`, may]);
    const enterprise = { enterprise_id: 1 };
    const body = { enterprise, role_rights: laidOver(role_rights, new Map(keys as [string, boolean][])) };
    expect((await who.ask('PUT', `rolerightsbypage/${row._id}`, body)).status).toBe(200);
  };
  const request = await coach.post<Request>(PATH, { user_type_id: idOf('ATHLETES'), referral_code: 'RIDGE-ATH' });
  // Counts the notices of this request in the order administrator, Maya, coach, fan.
  const told = async () => {
    const inboxes = await Promise.all(
      [admin, maya, coach, fan].map((one) => one.list<Notification>('notifications?type=list')),
    );
    return inboxes.map(({ rows }) => rows.filter(({ object }) => object.object_id === request._id).length);
  };
  expect(await told()).toEqual([1, 0, 0, 0]);
  await letMembers(true);
  // The request is older than the right, yet Maya is told as soon as she may decide.
  expect(await told()).toEqual([1, 1, 0, 0]);
  await letMembers(false, platform);
  // With the right gone, the notice that waited for her goes too.
  expect(await told()).toEqual([1, 0, 0, 0]);
  // Who has deleted the notice has heard of the request.
  const [notice] = (await admin.list<Notification & { _id: number }>('notifications?type=list')).rows.filter(
    ({ object }) => object.object_id === request._id,
  );
  await admin.remove(`notifications/${notice!._id}`);
  await letMembers(true, platform);
  // Maya gets hers back with the right, but the administrator's deleted notice does not return.
  expect(await told()).toEqual([0, 1, 0, 0]);
  await decide(maya, 'approve', request);
  // After the decision nobody waits any more, and the coach hears of the result.
  expect(await told()).toEqual([0, 0, 1, 0]);
  await letMembers(false);
});

it('waits for whoever becomes an administrator, while they are one', async () => {
  const [arjun, maya] = [await server.signIn('ridge.athlete'), await server.signIn('ridge.member')];
  const [own] = (await maya.list<UserProfile & { _id: number }>('userprofiles')).rows;
  const request = await arjun.post<Request>(PATH, { user_type_id: idOf('COACHES'), referral_code: 'RIDGE-COA' });
  // Signs in again for each count, so that the session carries the role just given.
  const told = async () =>
    (await (await server.signIn('ridge.member')).list<Notification>('notifications?type=list')).rows.filter(
      ({ object }) => object.object_id === request._id,
    ).length;
  const counts = [];
  // The second round gives the member role back, which both tests the withdrawal and restores the
  // person.
  for (const lookup_name of ['ADMIN', 'ENTERPRISE_END_USER']) {
    await admin.put(`userprofiles/${own!._id}`, { user_role: { lookup_id: -1, lookup_name } });
    counts.push(await told());
  }
  expect(counts).toEqual([1, 0]);
});
