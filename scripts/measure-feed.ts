import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { io, type Socket } from 'socket.io-client';
import { userProfile } from '../domain/admin/users/user-profile.ts';
import { groupMember } from '../domain/social/groups/group-member.ts';
import { group } from '../domain/social/groups/group.ts';
import { postRoomOf } from '../domain/social/posts/post-news.ts';
import { post } from '../domain/social/posts/post.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { Records } from '../server/engine/records/records.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';

const POSTS = 100_000;
const AT_ONCE = 5_000;
const GROUPS = 200;
const JOINED = 20;
const SOCKETS = 200;
const FIRST_GROUP = 2_000_000;

/** Ridge School gets many groups and their posts, modelled on its own; the demo member is in a tenth of them. */
async function fill(folder: string): Promise<void> {
  const database = await openEmbeddedDatabase(join(folder, 'database'));
  await database.transaction(async (tx) => {
    const records = new Records(tx, new Date(), undefined, () => undefined);
    const inRidge = (path: string, is: string | number | boolean) => ({
      all: [
        { path: 'enterprise.enterprise_id', is: 1 },
        { path, is },
      ],
    });
    const member = (await records.first(userProfile, inRidge('user_account', 'ridge.member')))!;
    const model = (await records.first(group, inRidge('group_name', 'Basketball')))!;
    const membership = await records.first(groupMember, {
      all: [inRidge('user_profile.user_profile_id', member._id), { path: 'membership_status', is: 'is_active' }],
    });
    const models = await records.find(post, inRidge('is_published', true));
    const entry = (i: number) => ({
      group_id: FIRST_GROUP + (i % GROUPS),
      group_name: `Club ${i % GROUPS}`,
      enterprise: model.enterprise,
    });
    const some = <T>(length: number, make: (i: number) => T) => Array.from({ length }, (_, i) => make(i));
    await records.insertAll(
      group,
      some(GROUPS, (i) => ({ ...model, _id: FIRST_GROUP + i, group_name: entry(i).group_name })),
    );
    await records.insertAll(
      groupMember,
      some(JOINED, (i) => ({ ...membership, _id: 2_100_000 + i, group: entry(i * 10) })),
    );
    for (let next = 0; next < POSTS; next += AT_ONCE)
      await records.insertAll(
        post,
        some(AT_ONCE, (n) => {
          const i = next + n;
          const updatedTime = new Date(Date.now() - (POSTS - i) * 300_000).toISOString();
          const times = { updatedTime, publish_datetime: updatedTime };
          return {
            ...models[i % models.length],
            ...times,
            _id: 3_000_000 + i,
            parent_post_id: '' as const,
            groups: [entry(i * 7)],
          };
        }),
      );
  });
  await database.execute('vacuum analyze records');
  await database.close();
}

/** In milliseconds: a member's first page of a large feed, and the way of a new post to many open windows. */
export async function measureFeed(median: (run: () => Promise<unknown>) => Promise<number>) {
  const folder = await mkdtemp(join(tmpdir(), 'bench-feed-'));
  const start = () => startServerProcess(folder, { DATABASE_URL: '' }, []);
  await (await start()).stop();
  await fill(folder);
  const server = await start();
  const sockets: Socket[] = [];
  try {
    const member = await new Visitor(server.address).signIn('ridge.member', 'secret');
    const page = await median(() => member.get('posts?type=feed&limit=10&enterprise.enterprise_id=1'));
    const options = { query: { token: member.token }, transports: ['websocket'], forceNew: true };
    sockets.push(...Array.from({ length: SOCKETS }, () => io(server.address, options)));
    const allHear = (event: string) =>
      Promise.all(sockets.map((socket) => new Promise((heard) => socket.once(event, heard))));
    await allHear('connect');
    const record = { post_text: 'Training at six', is_published: true, groups: [{ group_id: FIRST_GROUP }] };
    const delivery = await median(() => Promise.all([allHear(postRoomOf(FIRST_GROUP)), member.post('posts', record)]));
    return { page, delivery };
  } finally {
    for (const socket of sockets) socket.close();
    await server.stop();
    await rm(folder, { recursive: true, force: true });
  }
}
