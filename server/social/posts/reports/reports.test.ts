import { expect, it } from 'vitest';
import { groupRoom } from '../../../../domain/messaging/chat/chat-rooms.ts';
import { groupIdOf, type Post } from '../../../../domain/social/posts/post.ts';
import type { FlaggedPost } from '../../../../domain/social/posts/reports/flagged-post.ts';
import type { FlaggedUser } from '../../../../domain/social/posts/reports/flagged-user.ts';
import type { EnterpriseRef } from '../../../../domain/records/references.ts';
import type { Notification } from '../../../../domain/notifications/notification.ts';
import { startTestServer } from '../../../engine/testing/test-server.ts';
import type { Visitor } from '../../../engine/testing/visitor.ts';

const server = await startTestServer();
const [coach, member, athlete, fan, admin] = (await Promise.all(
  ['coach', 'member', 'athlete', 'fan', 'admin'].map((name) => server.signIn(`ridge.${name}`)),
)) as [Visitor, Visitor, Visitor, Visitor, Visitor];
const SPAM = { lookup_name: 'SPAM' };
/** Found by its name. */
const CHOSEN = { lookup_id: 0, ...SPAM };
const find = async (who: Visitor, words: string) => (await who.list<Post>(`posts?type=list&search=${words}`)).rows[0];

it('gathers the reports of a post, and the status takes it out of the feeds and back', async () => {
  const post_id = (await find(coach, 'small gym'))!._id;
  const report = async (who: Visitor, post_flag_reason: unknown = CHOSEN) =>
    (await who.ask('POST', 'flaggedposts?action=report', { post_id, post_flag_reason })).status;
  const flagged = async () => (await admin.list<FlaggedPost>(`flaggedposts?type=list&post.post_id=${post_id}`)).rows;
  expect([await report(fan), await report(coach), await report(member, {})]).toEqual([404, 403, 400]);
  await Promise.all([report(member), report(member)]);
  const rows = await flagged();
  expect(rows).toMatchObject([{ post: { post_id: { _id: post_id } }, postReports: [{ post_flag_reason: SPAM }] }]);

  expect(rows[0]).not.toHaveProperty('edited_since');
  await coach.put(`posts/${post_id}`, { post_text: 'Nothing to see in the small gym' });
  expect(await flagged()).toMatchObject([{ edited_since: expect.any(String) as string }]);

  const set = async (who: Visitor, status: string) =>
    (await who.ask('PATCH', `flaggedposts/${rows[0]!._id}`, { status, post_id: rows[0]!.post.post_id })).status;
  expect([await set(member, 'BLOCKED'), await set(admin, 'NONSENSE')]).toEqual([403, 400]);
  await set(admin, 'BLOCKED');
  expect(await find(member, 'small gym')).toBeUndefined();
  expect(await find(coach, 'small gym')).not.toHaveProperty('updated_by');
  await set(admin, 'DISMISSED');
  expect(await find(member, 'small gym')).toBeDefined();

  await report(member);
  expect(await flagged()).toMatchObject([{ post_flag_status: { lookup_name: 'DISMISSED' } }]);
  await report(athlete);
  expect(await flagged()).toMatchObject([{ post_flag_status: { lookup_name: 'REPORTED' }, postReports: [{}, {}] }]);
  await coach.remove(`posts/${post_id}`);
  expect(await flagged()).toEqual([]);
});

it('leaves a reported post to moderators who have not written it, and tells them', async () => {
  const office = await server.signIn('ridge.office');
  const post_id = (await find(member, 'blue water bottle'))!._id;
  await member.post('flaggedposts?action=report', { post_id, post_flag_reason: CHOSEN });
  const path = `flaggedposts?type=list&post.post_id=${post_id}`;
  const [report] = (await admin.list<FlaggedPost>(path)).rows;
  expect((await office.list(path)).rows).toEqual([]);
  const told = async () => {
    const inboxes = [admin, office, member, coach].map((who) => who.list<Notification>('notifications?type=list'));
    return (await Promise.all(inboxes)).map(
      ({ rows }) => rows.filter(({ object }) => object.object_id === report!._id).length,
    );
  };
  expect(await told()).toEqual([1, 0, 0, 0]);
  const dismiss = async (who: Visitor) =>
    (await who.ask('PATCH', `flaggedposts/${report!._id}`, { status: 'DISMISSED' })).status;
  expect([await dismiss(office), await dismiss(admin)]).toEqual([404, 200]);
  expect(await told()).toEqual([0, 0, 0, 0]);
});

it('takes the words of a blocked post from those who were told of it, but for its author', async () => {
  const groups = [{ group_id: groupIdOf((await find(athlete, 'Three seconds'))!.groups[0]!) }];
  const [me] = (await athlete.list('userprofiles')).rows;
  const tagged_users = [{ user_profile_id: me!._id, name: 'Arjun Nair' }];
  const { _id } = await coach.post<Post>('posts', {
    groups,
    post_text: 'Rude words',
    tagged_users,
    is_published: true,
  });
  const { _id: parent_comment_id } = await member.post('postcomments', { post_id: _id, post_comment: 'Please' });
  await athlete.post('postcomments', { post_id: _id, post_comment: 'Yes', parent_comment_id });
  const told = async (who: Visitor) =>
    (await who.list<Notification>('notifications?type=list')).rows.filter(({ object }) => object?.object_id === _id);
  expect([(await told(athlete)).length, (await told(coach)).length]).toEqual([1, 1]);
  await coach.put(`posts/${_id}`, { post_text: 'Kinder words' });
  expect((await told(athlete))[0]!.object!.object_name).toBe('Kinder words');
  await coach.put(`posts/${_id}`, { tagged_users: [] });
  expect([(await told(athlete)).length, (await told(coach)).length]).toEqual([0, 1]);
  await coach.put(`posts/${_id}`, { tagged_users });
  await member.post('flaggedposts?action=report', { post_id: _id, post_flag_reason: CHOSEN });
  const [flagged] = (await admin.list<FlaggedPost>(`flaggedposts?type=list&post.post_id=${_id}`)).rows;
  const [answered] = await told(member);
  await admin.ask('PATCH', `flaggedposts/${flagged!._id}`, { status: 'BLOCKED', post_id: flagged!.post.post_id });
  const counts = async () => Promise.all([athlete, member, coach].map(async (who) => (await told(who)).length));
  expect(await counts()).toEqual([0, 0, 1]);
  await coach.put(`posts/${_id}`, { post_text: 'Kindest words' });
  await admin.ask('PATCH', `flaggedposts/${flagged!._id}`, { status: 'DISMISSED', post_id: flagged!.post.post_id });
  expect(await counts()).toEqual([1, 1, 1]);
  // As read or unread as before, but with the words of today.
  const { _id: id, read_status } = answered!;
  expect(await told(member)).toMatchObject([{ _id: id, read_status, object: { object_name: 'Kindest words' } }]);
  expect(await told(athlete)).toMatchObject([{ notification_message: 'Clara Bennett tagged you in a post' }]);
});

const reportUser = async (who: Visitor, user_profile_id: number) =>
  (
    await who.ask('POST', 'flaggedusers?action=report', {
      reported_user_profile: { user_profile_id },
      user_flag_reason: CHOSEN,
    })
  ).status;

it('takes a report of a chat message from a participant only, and shows it among those of its sender', async () => {
  const message_room = groupRoom(groupIdOf((await find(athlete, 'Three seconds'))!.groups[0]!));
  const heard = await athlete.post('conversationmessages', { message_room, message_text: 'Buy my shoes' });
  const report = async (who: Visitor, conversation_message_id: number) => {
    const body = { conversationmessage: { conversation_message_id }, message_report_reason: CHOSEN };
    return (await who.ask('POST', 'flaggedmessages?action=report', body)).status;
  };
  expect([await report(fan, heard._id), await report(athlete, heard._id)]).toEqual([404, 403]);
  expect([await report(member, heard._id), await report(member, heard._id)]).toEqual([200, 200]);
  expect((await admin.list('flaggedmessages?type=list')).rows).toMatchObject([{ message_text: 'Buy my shoes' }]);
  expect((await admin.get<FlaggedUser>(`flaggedusers/${heard.created_by!._id}`)).userReports).toMatchObject([
    { user_flag_reason: SPAM, message_text: 'Buy my shoes' },
  ]);
});

it('signs out a reported person who is inactivated, until a moderator lets them back in', async () => {
  const { _id } = (await find(member, 'What a final'))!.created_by!;
  const reported = await server.signIn('ridge.coach');
  const stranger = await server.signIn('harbour.admin');
  expect([await reportUser(stranger, _id), await reportUser(reported, _id)]).toEqual([404, 403]);
  for (const who of [member, member, fan]) await reportUser(who, _id);
  expect(await admin.get<FlaggedUser>(`flaggedusers/${_id}`)).toMatchObject({ UserReportsCount: 2 });

  await admin.put('flaggedusers', { _id, status: 'INACTIVE' });
  expect((await reported.ask('GET', 'posts?type=list')).status).toBe(401);
  await expect(server.signIn('ridge.coach')).rejects.toThrow('not active');
  await admin.put('flaggedusers', { _id, status: 'ACTIVE' });
  await server.signIn('ridge.coach');
});

it('shows an inactivated person as such wherever their status is copied', async () => {
  const [own] = (await athlete.list('userprofiles?enterprise.enterprise_id=1')).rows;
  const { _id } = own!;
  await reportUser(member, _id);
  await admin.put('flaggedusers', { _id, status: 'INACTIVE' });
  expect((await member.list('userattributes?attribute_name=RANK_NUMBER&condition=INACTIVE')).rows).toMatchObject([
    { user_profile: { user_profile_id: _id } },
  ]);
});

it('tells the platform of reported administrators, and hides from them who has reported them', async () => {
  const { _id } = (await find(member, 'new school year'))!.created_by!;
  await reportUser(member, _id);
  expect((await admin.ask('GET', `flaggedusers/${_id}`)).status).toBe(404);
  const platform = await server.signIn('super.admin');
  expect(await platform.get(`flaggedusers/${_id}`)).toMatchObject({ can_moderate: true });
  const [told] = (await platform.list<Notification>('notifications?type=list')).rows;
  expect(told).toMatchObject({ notification_message: 'Rita Vance was reported', object: { object_id: _id } });

  await server.admit('super.admin', 1, 'ENTERPRISE_ADMIN');
  const theirs = (await platform.list<{ _id: number; enterprise: EnterpriseRef }>('userprofiles?type=list')).rows;
  const there = theirs.find(({ enterprise }) => enterprise.enterprise_id === 1)!._id;
  await reportUser(member, there);
  const inbox = async (who: Visitor) =>
    (await who.list<Notification>('notifications?type=list')).rows.some(({ object }) => object.object_id === there);
  expect([await inbox(platform), await inbox(await server.signIn('sub.admin'))]).toEqual([false, true]);
});
