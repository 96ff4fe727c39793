import { expect, it } from 'vitest';
import type { PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import type { Notification } from '../../../../domain/notifications/notification.ts';
import type { Group } from '../../../../domain/social/groups/group.ts';
import type { Post } from '../../../../domain/social/posts/post.ts';
import { startTestServer } from '../../../engine/testing/test-server.ts';
import { Visitor } from '../../../engine/testing/visitor.ts';

const server = await startTestServer();
const [coach, member, athlete, fan, admin] = (await Promise.all(
  ['coach', 'member', 'athlete', 'fan', 'admin'].map((name) => server.signIn(`ridge.${name}`)),
)) as [Visitor, Visitor, Visitor, Visitor, Visitor];
const PNG = Uint8Array.from(
  Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
);

const model = (await coach.list<Post>('posts?type=list&search=small gym')).rows[0]!;
/** A post by the coach to the basketball group, which the fan is not in. */
const newPost = async (is_published = true) =>
  (await coach.post('posts', { post_text: 'Kit', post_type: model.post_type, groups: model.groups, is_published }))._id;
const say = (who: Visitor, post_id: number, more: object = {}) =>
  who.post<PostComment>('postcomments', { post_id, post_comment: 'Noted', ...more });
const thread = (who: Visitor, id: number) =>
  who.get<{ rows: PostComment[]; commentsCount: number }>(`postcomments?type=thread&replies=false&post_id=${id}`);
const status = async (who: Visitor, method: string, path: string, body?: object) =>
  (await who.ask(method, `postcomments${path}`, body)).status;

it('counts comments and replies, stores a repeat once, and takes replies along with their comment', async () => {
  const id = await newPost();
  const [first, again] = await Promise.all([1, 2].map(() => say(member, id, { offline_comment_id: 'abc' })));
  expect(again!._id).toBe(first!._id);
  const reply = await say(athlete, id, { parent_comment_id: first!._id, count_replies: 9 });
  const deeper = await say(coach, id, { parent_comment_id: reply._id });
  expect(await thread(coach, id)).toMatchObject({
    commentsCount: 3,
    rows: [{ count_replies: 2, replyComment: [{ _id: reply._id, count_replies: 0 }, { _id: deeper._id }] }],
  });
  await member.remove(`postcomments/${first!._id}`);
  expect(await thread(coach, id)).toMatchObject({ commentsCount: 0, rows: [] });
  expect(await status(coach, 'GET', `/${reply._id}`)).toBe(404);
});

it('keeps comments and their pictures within the audience', async () => {
  const post_id = await newPost();
  const form = member.form(['commentData', { post_id }], ['commentImage', 'kit.png', PNG]);
  const { _id, comment_file_path, comment_file_name } = await member.post<PostComment>('postcomments', form);
  const picture = async () => (await member.ask('GET', `/${comment_file_path}/${comment_file_name}`)).status;
  expect(await picture()).toBe(200);

  for (const outsider of [fan, await server.signIn('harbour.admin')]) {
    expect(await status(outsider, 'GET', `?type=thread&post_id=${post_id}`)).toBe(404);
    expect(await status(outsider, 'GET', `/${_id}`)).toBe(404);
    expect(await status(outsider, 'PATCH', `/${_id}?action=like`, { like: true })).toBe(404);
    expect(await status(outsider, 'POST', '', { post_id, post_comment: 'Hello' })).toBe(404);
    expect((await outsider.list('postcomments?type=list')).rows).toEqual([]);
  }
  // A moderator reads a reported post, but is not in its group.
  const [club] = (await member.list('posts?type=list&search=bottle rocket')).rows;
  const inClub = await server.signIn('demo.admin');
  await inClub.post('flaggedposts?action=report', {
    post_id: club!._id,
    post_flag_reason: { lookup_id: 0, lookup_name: 'SPAM' },
  });
  expect(await status(admin, 'POST', '', { post_id: club!._id, post_comment: 'Hello' })).toBe(403);

  await coach.remove(`posts/${post_id}`);
  expect(await picture()).toBe(404);
});

it('keeps what is said in a group from an author who has been put out of it, but not the post', async () => {
  const [one] = (await member.list<Group>('groups?type=list&search=science')).rows;
  const user_profile = (await coach.get<Post>(`posts/${model._id}`)).created_by!;
  const club = await member.post<Group>('groups', {
    group_name: 'Yearbook',
    privacy_type: one!.privacy_type,
    organizer: one!.organizer,
    coordinators: [{ user_profile_id: user_profile._id }],
  });
  const { _id } = await coach.post<Post>('posts', {
    post_text: 'Which cover?',
    post_type: model.post_type,
    groups: [{ group_id: club._id }],
    is_published: true,
  });
  const told = async () =>
    (await coach.list<Notification>('notifications?type=list')).rows.filter(
      ({ notification_type, object }) =>
        notification_type?.lookup_name === 'COMMENT' && Number(object.object_id) === _id,
    );
  const seen = async () => {
    const [post, { rows }] = [await coach.get<Post>(`posts/${_id}`), await thread(coach, _id)];
    return [post.is_left, rows.length, await status(coach, 'POST', '', { post_id: _id, post_comment: 'Well?' })];
  };
  const { _id: commentId } = await say(member, _id);
  expect(await seen()).toEqual([undefined, 1, 200]);
  const [notice] = await told();
  await coach.remove(`notifications/${notice!._id}`);
  const body = { currentStatus: 'is_blocked', user_profile: { user_profile_id: user_profile._id } };
  for (const [action, more] of [
    ['coordinator', { is_coordinator: false }],
    ['membership', {}],
  ] as const)
    await member.ask('PATCH', `groups/${club._id}?action=${action}`, { ...body, ...more });
  await say(member, _id);
  expect([await seen(), await told()]).toEqual([[true, 0, 403], []]);
  expect(await status(coach, 'GET', `/${commentId}`)).toBe(404);
  expect(await status(coach, 'DELETE', `/${commentId}`)).toBe(404);
});

it('refuses an empty comment, one on a draft, and a reply below another post', async () => {
  const [post_id, draft] = [await newPost(), await newPost(false)];
  const elsewhere = await say(member, await newPost());
  expect(await status(member, 'POST', '', { post_id, post_comment: ' \n' })).toBe(400);
  expect(await status(coach, 'POST', '', { post_id: draft, post_comment: 'Hi' })).toBe(403);
  expect(await status(member, 'POST', '', { post_id, post_comment: 'Hi', parent_comment_id: elsewhere._id })).toBe(404);
});

it('lets only the author edit, and also the authors of the post and of the comment above delete', async () => {
  const id = await newPost();
  const comment = await say(member, id);
  const reply = await say(athlete, id, { parent_comment_id: comment._id });
  const edit = { post_comment: 'Better', post_id: model._id };
  expect(await status(coach, 'PATCH', `/${comment._id}?action=edit`, edit)).toBe(403);
  expect((await member.ask('PATCH', `postcomments/${comment._id}?action=edit`, edit)).body).toMatchObject({
    postCommentsObj: { post_comment: 'Better', post_id: id, edited: false },
  });
  expect(await status(athlete, 'DELETE', `/${comment._id}`)).toBe(403);
  expect(await status(member, 'DELETE', `/${reply._id}`)).toBe(200);
  expect(await status(coach, 'DELETE', `/${comment._id}`)).toBe(200);
});

it('marks a comment as edited once its text has changed', async () => {
  const [rocket] = (await member.list('posts?type=list&search=bottle rocket')).rows;
  const written = (await thread(member, rocket!._id)).rows.flatMap(({ replyComment = [] }) => replyComment);
  const { _id, post_comment: text } = written.find((one) => one.post_comment === 'And a longer ladder.')!;
  const edit = async (post_comment: string) =>
    (await member.ask('PATCH', `postcomments/${_id}?action=edit`, { post_comment })).body;
  expect(await edit(` ${text}`)).toMatchObject({ postCommentsObj: { edited: false } });
  expect(await edit('And a shorter ladder.')).toMatchObject({ postCommentsObj: { edited: true } });
});

it('counts a like once for each person, and not the author’s', async () => {
  const id = await newPost();
  const { _id } = await say(member, id);
  const like = (who: Visitor, like = true) => status(who, 'PATCH', `/${_id}?action=like`, { like });
  expect(await Promise.all([like(coach), like(coach), like(athlete), like(member)])).toEqual([200, 200, 200, 403]);
  await like(athlete, false);
  expect((await thread(coach, id)).rows).toMatchObject([{ isCommentLiked: true, commentLikes: [{}] }]);
  expect((await thread(athlete, id)).rows).toMatchObject([{ isCommentLiked: false }]);
});

it('serves media items under their own field names', async () => {
  const digital_asset_id = (await member.list('digitalassets?type=list&search=reading')).rows[0]!._id;
  const body = { digital_asset_id, digital_asset_comment: 'Lovely', editComment: true };
  const { _id } = await member.post('digitalassetcomments', body);
  const form = member.form(['commentData', { digital_asset_comment: '' }], ['commentImage', 'a.png', PNG]);
  expect((await member.ask('PATCH', `digitalassetcomments/${_id}?action=edit`, form)).body).toMatchObject({
    digitalAssetCommentsObj: { digital_asset_comment: '', comment_file_name: expect.stringMatching(/png$/) },
  });
  expect(await fan.get(`digitalassets/${digital_asset_id}`)).toMatchObject({ count_comments: 1 });
});

it('tells guests how many took part in a post, and the first names alone of those who comment', async () => {
  const entry = await server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } });
  const guest = new Visitor(server.visitor.address, entry.headers.get('token')!);
  const { rows } = await guest.list<Post>('posts?type=feed&limit=50');
  const { _id, count_likes, count_shares } = rows.find((one) => one.tagged_users.length && one.count_shares)!;
  const [tag] = (await member.get<Post>(`posts/${_id}`)).tagged_users;
  const comment = await say(member, _id, { post_comment: 'See you there' });
  await athlete.ask('PATCH', `postcomments/${comment._id}?action=like`, { like: true });
  const answer = await say(athlete, _id, { parent_comment_id: comment._id });

  expect([count_likes, count_shares]).toEqual([expect.any(Number), expect.any(Number)]);
  expect((await guest.get<Post>(`posts/${_id}`)).tagged_users).toContainEqual({ user_profile_id: 0, name: '' });
  const [{ created_by: author, commentLikes, replyComment }] = (await thread(guest, _id)).rows as [PostComment];
  expect([author, replyComment![0]!.created_by]).toEqual(
    [comment, answer].map(({ created_by }) => ({ f_name: created_by!.f_name })),
  );
  expect(commentLikes).toEqual([{ user_profile_id: 0 }]);

  const asked = [
    `posts/${_id}?type=likedby`,
    `posts/${_id}?type=sharedby`,
    `posts?tagged_users.name=${tag!.name}`,
    `postcomments?post_id=${_id}&created_by.l_name=${comment.created_by!.l_name}`,
    `postcomments?post_id=${_id}&sort=created_by.l_name$1`,
  ];
  const answers = (who: Visitor) => Promise.all(asked.map(async (path) => (await who.ask('GET', path)).status));
  expect([await answers(guest), await answers(fan)]).toEqual([
    [403, 403, 400, 400, 400],
    [200, 200, 200, 200, 200],
  ]);
});
