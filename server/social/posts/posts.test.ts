import type { Notification } from '../../../domain/notifications/notification.ts';
import { io } from 'socket.io-client';
import { expect, it, onTestFinished } from 'vitest';
import { eventually } from '../../engine/testing/eventually.ts';
import { groupRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import { postRoomOf, type PostNews } from '../../../domain/social/posts/post-news.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { Post, PostSupporter } from '../../../domain/social/posts/post.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const coach = await server.signIn('ridge.coach');
const member = await server.signIn('ridge.member');
const athlete = await server.signIn('ridge.athlete');

const PNG = Buffer.from('\x89PNG\r\n\x1a\npicture', 'latin1');

type Option = { ID: number; group_name: string };
const groupOf = async (who: Visitor, name: string, query = '') =>
  (await who.get<Option[]>(`posts?type=audience${query}`)).find(({ group_name }) => group_name === name)!.ID;
const basketball = await groupOf(coach, 'Basketball');
const science = await groupOf(member, 'Science Club');
const all = await groupOf(coach, 'All');
const year = await groupOf(member, 'Class of 2027');

const to = (...ids: number[]) => ({ is_published: true, groups: ids.map((group_id) => ({ group_id })) });
const feedOf = async (who: Visitor, query = '') => (await who.get<{ rows: Post[] }>(`posts?type=feed${query}`)).rows;
const act = (who: Visitor, id: number, action: string, body = {}) =>
  who.ask('PATCH', `posts/${id}?action=${action}`, body);

async function withPicture(who: Visitor, record: object): Promise<Post> {
  const form = new FormData();
  form.append('postImage', new Blob([PNG]), 'team.png');
  form.append('postsData', JSON.stringify(record));
  return (await who.ask('POST', 'posts', form)).body as Post;
}
const fileStatus = async ({ post_file_path, post_file_name }: Pick<Post, 'post_file_path' | 'post_file_name'>) =>
  (await fetch(new URL(`/${post_file_path}/${post_file_name}`, admin.address))).status;

async function listen({ address, token }: Visitor) {
  const socket = io(address, { query: { token }, transports: ['websocket'], forceNew: true });
  onTestFinished(() => void socket.close());
  const heard: (PostNews & { event: string })[] = [];
  socket.onAny((event: string, news: PostNews) => event.endsWith('Post_Id') && heard.push({ ...news, event }));
  await new Promise<void>((connected) => socket.on('connect', connected));
  return heard;
}

it('opens posts of private groups to moderators only once they are reported, and to nobody who moderates elsewhere', async () => {
  await server.admit('harbour.admin', 1);
  const [abroad, asFan] = [await server.signIn('harbour.admin'), await server.signIn('harbour.admin', 1)];
  const { _id } = await withPicture(member, { ...to(year), post_text: 'For the class alone' });
  const opens = async (who: Visitor) => [
    (await who.ask('GET', `posts/${_id}`)).status,
    (await who.ask('GET', `posts/${_id}?type=likedby`)).status,
    (await act(who, _id, 'like', { like: true })).status,
    (await who.ask('GET', `postcomments?type=thread&post_id=${_id}`)).status,
  ];
  const [closed, open] = [Array(4).fill(404), Array(4).fill(200)];
  expect([await opens(abroad), await opens(asFan), await opens(admin)]).toEqual([closed, closed, closed]);
  await athlete.post('flaggedposts?action=report', {
    post_id: _id,
    post_flag_reason: { lookup_id: 0, lookup_name: 'SPAM' },
  });
  expect([await opens(abroad), await opens(asFan), await opens(admin)]).toEqual([closed, closed, open]);
});

it('shows and announces a post to its groups only', async () => {
  const [inside, outside] = [await listen(member), await listen(coach)];
  const made = await withPicture(member, {
    ...to(science, year),
    post_text: 'Secret tactics',
    imgSrc: 'x',
    count_likes: 9,
  });
  expect(made).toMatchObject({
    post_type: { lookup_name: 'IMAGE' },
    count_likes: 0,
    groups: [{ group_id: science }, { group_id: year }],
  });
  expect(made).not.toHaveProperty('imgSrc');
  const [seen] = await feedOf(athlete);
  expect(seen).toMatchObject({ _id: made._id, groups: [{ group_id: { _id: science } }, {}] });
  expect(await fileStatus(seen!)).toBe(200);

  for (const path of ['', '?type=likedby', '?type=sharedby'])
    expect((await coach.ask('GET', `posts/${made._id}${path}`)).status).toBe(404);
  for (const query of ['list', 'feed', 'drop', 'list&is_published=false', `feed&groups.group_id=${science}`])
    expect(JSON.stringify(await coach.get(`posts?type=${query}&search=secret`))).not.toContain('tactics');
  expect((await act(coach, made._id, 'like', { like: true })).status).toBe(404);
  expect((await coach.ask('POST', 'posts', { ...to(all), parent_post_id: made._id })).status).toBe(404);
  expect((await coach.ask('POST', 'posts', { ...to(science), post_text: 'Hello' })).status).toBe(403);

  const open = await member.post<Post>('posts', { ...to(all), post_text: 'For everybody' });
  await eventually(() => expect([outside.length, inside.length]).toEqual([1, 3]));
  expect(outside).toMatchObject([{ _id: open._id, event: `${all},Post_Id` }]);
  expect(inside.map(({ event }) => event).sort()).toEqual([science, year, all].map(postRoomOf).sort());
});

it('counts a hi-five and a view once per person, and no hi-five of the author', async () => {
  const { _id } = await member.post<Post>('posts', { ...to(all, basketball, year), post_text: 'We won' });
  await Promise.all([athlete, athlete, coach].map((who) => act(who, _id, 'like', { like: true })));
  await Promise.all([athlete, athlete].map((who) => act(who, _id, 'view')));
  await act(athlete, _id, 'hide', { hide: true });
  expect((await act(member, _id, 'like', { like: true })).status).toBe(409);
  expect(await athlete.get(`posts/${_id}`)).toMatchObject({
    count_likes: 2,
    count_views: 1,
    isliked: true,
    isHidden: true,
  });
  for (const who of [coach, coach, admin]) await act(who, _id, 'like', { like: false });
  expect(await coach.get(`posts/${_id}`)).toMatchObject({ count_likes: 1, isliked: false, isHidden: false });
  const { rows } = await member.list<PostSupporter>(`posts/${_id}?type=likedby`);
  expect(rows).toMatchObject([{ created_by: { f_name: 'Arjun' }, liked_at: expect.any(String) }]);
});

it('keeps a draft to its author, who alone edits, publishes and deletes', async () => {
  const { _id } = await member.post<Post>('posts', { ...to(all), is_published: false, post_text: 'Not yet' });
  for (const who of [admin, athlete]) expect((await who.ask('GET', `posts/${_id}`)).status).toBe(404);
  expect(await feedOf(member, '&search=not yet')).toEqual([]);
  expect(await feedOf(member, '&search=not yet&is_published=false')).toHaveLength(1);
  expect(await member.put(`posts/${_id}`, { post_text: 'Now', is_published: true })).toMatchObject({
    is_published: false,
  });
  await act(member, _id, 'publish');
  expect((await feedOf(athlete))[0]).toMatchObject({ _id, post_text: 'Now', publish_datetime: expect.any(String) });
  for (const method of ['PUT', 'DELETE'])
    expect((await admin.ask(method, `posts/${_id}`, { post_text: 'Mine' })).status).toBe(403);
  const { post_type, groups, tagged_users } = await member.get<Post>(`posts/${_id}`);
  const same = { post_text: 'Now ', post_type, groups, tagged_users, post_file_label: '', post_file_ratio: 0 };
  expect(await member.put(`posts/${_id}`, same)).not.toHaveProperty('edited');
  expect(await member.put(`posts/${_id}`, { post_text: 'Now!' })).toMatchObject({ edited: true });
  expect((await member.ask('PUT', `posts/${_id}`, { post_text: ' ' })).status).toBe(400);
});

it('shows a shared post with its picture to the share’s audience, until it is deleted', async () => {
  const first = await withPicture(member, { ...to(year), post_text: 'The cup' });
  const share = await athlete.post<Post>('posts', { ...to(all), parent_post_id: first._id });
  const again = await coach.post<Post>('posts', { ...to(all), parent_post_id: share._id });
  expect(again.parent_post).toMatchObject({ post_id: first._id, post_text: 'The cup', sent_by: { f_name: 'Maya' } });
  expect(await fileStatus(again.parent_post!)).toBe(200);
  expect((await coach.ask('GET', `posts/${first._id}`)).status).toBe(404);
  const told = async () =>
    (await member.list<Notification>('notifications?type=list')).rows.filter(
      ({ object, once }) => object.object_id === first._id && once?.startsWith('share:'),
    ).length;
  expect(await told()).toBe(2);
  await athlete.remove(`posts/${share._id}`);
  expect(await told()).toBe(1);
  expect(await member.get(`posts/${first._id}`)).toMatchObject({ count_shares: 1 });
  await member.remove(`posts/${first._id}`);
  expect((await coach.get<Post>(`posts/${again._id}`)).parent_post).not.toHaveProperty('sent_by');
  expect(await fileStatus(again.parent_post!)).toBe(404);
});

it('tags members of the audience only, and stores a repeated offline post once', async () => {
  const idOf = async (who: Visitor) => (await who.post<Post>('posts', { ...to(all), post_text: 'Hi' })).created_by!._id;
  const tagged_users = [
    { user_profile_id: await idOf(coach) },
    { user_profile_id: await idOf(athlete), name: 'Forged' },
  ];
  const send = () =>
    member.post<Post>('posts', { ...to(year), post_text: 'Tagged', tagged_users, offline_post_id: 'a1' });
  const [one, other] = await Promise.all([send(), send()]);
  expect(other._id).toBe(one._id);
  expect(one.tagged_users).toMatchObject([{ name: 'Arjun Nair' }]);

  // Whoever has left is still a member of the group.
  const offered = async () => {
    const room = encodeURIComponent(groupRoom(year));
    const [tags, organizers, mentions] = await Promise.all([
      member.get<{ ID: number }[]>(`posts?type=taggable&groupIds=${year}&limit=50`),
      member.get<{ ID: number }[]>(`surveys?type=organizers&group_ids=${year}`),
      member.get<{ _id: number }[]>(`conversations?type=members&message_room=${room}`),
    ]);
    return [tags.map((one) => one.ID), organizers.map((one) => one.ID), mentions.map((one) => one._id)];
  };
  const left = (await offered())[0]!.at(-1)!;
  expect((await offered()).map((ids) => ids.includes(left))).toEqual([true, true, true]);
  const codes = await admin.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
  const status = codes['USER_STATUSES']!.find(({ lookup_name }) => lookup_name === 'INACTIVE');
  await admin.ask('PATCH', `userprofiles/${left}`, { status });
  expect((await offered()).map((ids) => ids.includes(left))).toEqual([false, false, false]);
});

it('goes on from the last post without gaps or repeats', async () => {
  const whole = await feedOf(member, '&limit=8');
  const last = whole[3]!;
  await coach.post('posts', { ...to(all), post_text: 'In between' });
  const rest = await feedOf(member, `&limit=4&until=${last.updatedTime}&except=${last._id}`);
  expect(rest.map(({ _id }) => _id)).toEqual(whole.slice(4).map(({ _id }) => _id));
});

it('says which authors are of an enterprise that the reader isn’t in', async () => {
  const platform = await server.signIn('super.admin');
  const enterprise = { enterprise_id: 1 };
  for (const who of [platform, coach]) await who.post('posts', { ...to(all), enterprise, post_text: 'Signed' });
  const authors = (await feedOf(member, '&search=signed')).map(({ created_by }) => created_by!);
  expect(authors.map(({ f_name, is_closed }) => [f_name, is_closed])).toEqual([
    ['Clara', false],
    ['Sofia', true],
  ]);
});

it('carries an administrator’s post to the groups of a child enterprise', async () => {
  const lakeside = await server.signIn('demo.user', 2);
  const theirs = await groupOf(admin, 'All', '&childEnterpriseIds=[2]');
  expect((await coach.ask('POST', 'posts', { ...to(theirs), post_text: 'Hello' })).status).toBe(403);
  const { _id } = await withPicture(admin, { ...to(all, theirs), post_text: 'Both schools close early' });
  await admin.put(`posts/${_id}`, { post_text: 'Both schools close at noon' });
  const copies = await feedOf(lakeside, '&search=both schools');
  expect(copies).toMatchObject([{ post_text: 'Both schools close at noon', created_by: { f_name: 'Rita' } }]);
  expect(await fileStatus(copies[0]!)).toBe(200);
  await admin.remove(`posts/${_id}`);
  expect(await feedOf(lakeside, '&search=both schools')).toEqual([]);
});

it('says which groups guests read, as long as the enterprise takes any', async () => {
  const readByGuests = async () =>
    (await coach.get<(Option & { is_for_guests?: boolean })[]>('posts?type=audience'))
      .filter(({ is_for_guests }) => is_for_guests)
      .map(({ group_name }) => group_name);
  const [settings] = (await admin.list('defaultuisettings')).rows;
  const take = (is_guest_user_enabled: boolean) =>
    admin.put(`defaultuisettings/${settings!._id}`, { guest_user_settings: { is_guest_user_enabled } });
  expect(await readByGuests()).toEqual(['All']);
  await take(false);
  expect(await readByGuests()).toEqual([]);
  await take(true);
});
