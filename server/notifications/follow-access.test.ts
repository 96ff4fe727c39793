import { expect, it } from 'vitest';
import type { Notification } from '../../domain/notifications/notification.ts';
import type { Post } from '../../domain/social/posts/post.ts';
import type { PersonOption } from '../../domain/events/event-people.ts';
import { startTestServer } from '../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, maya, arjun] = await Promise.all(
  ['ridge.admin', 'ridge.member', 'ridge.athlete'].map((one) => server.signIn(one)),
);
const people = await maya!.get<PersonOption[]>('events?type=coordinators');
const person = (name: string) => ({ user_profile_id: people.find(({ f_name }) => f_name === name)!._id });
const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
const privacy_type = { lookup_id: 1, lookup_name: 'PRIVATE' };

it('takes what quotes a group’s posts, polls and chat out of the inboxes of those who can’t open them any more', async () => {
  const { _id: group_id } = await maya!.post('groups', {
    group_name: 'Surprise',
    description: 'For Clara',
    organizer: person('Maya'),
    privacy_type,
  });
  const groups = [{ group_id }];
  const path = `groups/${group_id}`;
  const member = (currentStatus: string) => ({ user_profile: person('Arjun'), currentStatus });
  const join = async () => {
    await maya!.ask('PATCH', `${path}?action=invite`, { user_profile_ids: [person('Arjun').user_profile_id] });
    expect((await arjun!.ask('PATCH', `${path}?action=membership`, { currentStatus: 'is_active' })).status).toBe(200);
  };
  await join();

  const isTold = { tagged_users: [person('Arjun')], is_published: true };
  const post = await maya!.post<Post>('posts', { post_text: 'The cake is hidden', groups, ...isTold });
  const own = await arjun!.post<Post>('posts', { post_text: 'I bring juice', groups, is_published: true });
  await maya!.post('postcomments', { post_id: own._id, post_comment: 'Good' });
  await maya!.post('polls', {
    group: [group_id],
    poll_name: 'Gift',
    question: 'Which?',
    poll_options: [{ poll_option: 'Book' }, { poll_option: 'Pen' }],
    start_datetime: inDays(-1),
    end_datetime: inDays(1),
  });
  const message = { message_room: `${group_id},Group`, message_text: 'Hush', taggedusers: [person('Arjun')] };
  await maya!.post('conversationmessages', message);

  const told = async () =>
    (await arjun!.list<Notification>('notifications?type=list')).rows
      .filter(({ _id }) => _id > group_id)
      .map(({ object }) => object.object_name);
  const all = ['Surprise', 'Gift', 'I bring juice', 'The cake is hidden'];
  expect(await told()).toEqual(all);
  await maya!.ask('PATCH', `${path}?action=membership`, member('is_self_rejected'));
  expect(await told()).toEqual(['I bring juice']);
  await join();
  expect(await told()).toEqual(all);
  await admin!.ask('PATCH', `${path}?action=inactivate`, {});
  expect(await told()).toEqual(['I bring juice']);
  await admin!.ask('PATCH', `${path}?action=activate`, {});
  expect(await told()).toEqual(all);

  const everybody = (await maya!.get<{ ID: number }[]>('groups?type=drop&search=All'))[0]!.ID;
  const send = (groupId: number) => maya!.put(`posts/${post._id}`, { groups: [{ group_id: groupId }] });
  await arjun!.ask('PATCH', `${path}?action=membership`, { currentStatus: 'is_self_rejected' });
  expect(await told()).toEqual(['I bring juice']);
  await send(everybody);
  expect(await told()).toContain('The cake is hidden');

  // Anybody can be a fan, also somebody who has left.
  await join();
  const user_role = { lookup_id: -1, lookup_name: 'ENTERPRISE_EXTERNAL_USER' };
  await admin!.put(`userprofiles/${person('Arjun').user_profile_id}`, { user_role, user_types: [] });
  const fan = await server.signIn('ridge.athlete');
  expect([await fan.ask('GET', path), await fan.ask('GET', `posts/${post._id}`)]).toMatchObject([
    { status: 404 },
    { status: 200 },
  ]);
});
