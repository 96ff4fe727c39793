import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { userAccount } from '../domain/admin/users/user-account.ts';
import { userProfile } from '../domain/admin/users/user-profile.ts';
import type { Poll } from '../domain/engagement/polls/poll.ts';
import type { Event } from '../domain/events/event.ts';
import { groupRoom } from '../domain/messaging/chat/chat-rooms.ts';
import { groupMember } from '../domain/social/groups/group-member.ts';
import { group } from '../domain/social/groups/group.ts';
import type { Post } from '../domain/social/posts/post.ts';
import type { Database } from '../server/engine/database/database.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { openPostgres } from '../server/engine/database/postgres.ts';
import { Records } from '../server/engine/records/records.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';
import type { Crowd, Outcome, Written } from './crowd-people.ts';

const ROOM = 100;
const ARRIVAL_MS = 30_000;
const TALK_MS = 40_000;
/** One thread for all would be busier than the server, and its own waits would count as the server's. */
const PEOPLE_PER_THREAD = 100;
const OCCASIONS = 20;
const FIRST_ID = 6_000_000;

const accountOf = (i: number) => `crowd.${i}`;

/** Gives Ridge School so many more members: all in its own group, and a hundred in each class. */
async function fill(database: Database, people: number): Promise<number[]> {
  const rooms = await database.transaction(async (tx) => {
    const records = new Records(tx, new Date(), undefined, () => undefined);
    const inRidge = (path: string, is: string | boolean) => ({
      all: [
        { path: 'enterprise.enterprise_id', is: 1 },
        { path, is },
      ],
    });
    const model = (await records.first(userProfile, inRidge('user_account', 'ridge.member')))!;
    const account = (await records.first(userAccount, { path: 'user_account', is: 'ridge.member' }))!;
    const everyone = (await records.first(group, inRidge('is_everyone', true)))!;
    const basketball = (await records.first(group, inRidge('group_name', 'Basketball')))!;
    const membership = (await records.first(groupMember, {
      all: [inRidge('membership_status', 'is_active'), { path: 'group.group_id', is: everyone._id }],
    }))!;
    const some = <T>(length: number, make: (i: number) => T) => Array.from({ length }, (_, i) => make(i));
    const named = (i: number) => ({ f_name: `Pupil${i}`, l_name: `Of${i % 40}`, user_account: accountOf(i) });
    await records.insertAll(
      userAccount,
      some(people, (i) => ({ ...account, ...named(i), _id: FIRST_ID + i, email: `${accountOf(i)}@example.org` })),
    );
    await records.insertAll(
      userProfile,
      some(people, (i) => ({
        ...model,
        ...named(i),
        _id: FIRST_ID + 10_000 + i,
        user_id: FIRST_ID + i,
        enterprise: { ...model.enterprise, default_enterprise: true },
      })),
    );
    const classes = some(Math.ceil(people / ROOM), (i) => ({
      ...basketball,
      _id: FIRST_ID + 20_000 + i,
      group_name: `Year ${i + 1}`,
    }));
    await records.insertAll(
      group,
      classes.map((one) => ({
        ...one,
        count_active_members: 0,
        organizer: { user_profile_id: FIRST_ID + 10_000, f_name: 'Pupil0', l_name: 'Of0' },
        coordinators: [],
      })),
    );
    const member = (i: number, of: { _id: number; group_name: string }) => ({
      ...membership,
      group: { group_id: of._id, group_name: of.group_name },
      user_profile: { user_profile_id: FIRST_ID + 10_000 + i, f_name: named(i).f_name, l_name: named(i).l_name },
    });
    await records.insertAll(
      groupMember,
      some(people, (i) => ({ ...member(i, everyone), _id: FIRST_ID + 30_000 + i })),
    );
    await records.insertAll(
      groupMember,
      some(people, (i) => ({ ...member(i, classes[Math.floor(i / ROOM)]!), _id: FIRST_ID + 40_000 + i })),
    );
    await tx.query(`select setval('record_ids', $1)::int`, [FIRST_ID + 100_000]);
    return [everyone._id, ...classes.map(({ _id }) => _id)];
  });
  await database.execute('vacuum analyze records');
  await database.close();
  return rooms;
}

const quantile = (times: readonly number[], part: number) =>
  times.toSorted((a, b) => a - b)[Math.min(times.length - 1, Math.floor(times.length * part))] ?? 0;

const misplaced = (found: number, { sent, answered }: Written) => Math.max(0, answered - found, found - sent);

const sumOf = (outcomes: readonly Outcome[], kind: 'comments' | 'messages'): Written => ({
  sent: outcomes.reduce((sum, one) => sum + one[kind].sent, 0),
  answered: outcomes.reduce((sum, one) => sum + one[kind].answered, 0),
});

function showDetails(outcomes: readonly Outcome[]): void {
  const byKind = Map.groupBy(
    outcomes.flatMap(({ timesByKind }) => [...timesByKind]),
    ([kind]) => kind,
  );
  const rows = [...byKind].map(([kind, parts]) => {
    const times = parts.flatMap(([, some]) => some);
    return { kind, count: times.length, median: quantile(times, 0.5), slow: quantile(times, 0.99) };
  });
  console.table(rows.sort((a, b) => b.slow - a.slow));
  console.log(
    `The threads of people were busy for ${outcomes.map(({ busy }) => `${Math.round(busy * 100)} %`).join(', ')}.`,
  );
}

const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();

async function prepareOccasions(admin: Visitor, everyone: number) {
  const [me] = await admin.get<{ _id: number }[]>('events?type=coordinators&search=Rita');
  const polls: Poll[] = [];
  const events: Event[] = [];
  for (let i = 0; i < OCCASIONS; i++) {
    const common = { group: [everyone], start_datetime: inDays(-1), end_datetime: inDays(1) };
    const poll_options = ['Red', 'Green', 'Blue'].map((poll_option) => ({ poll_option }));
    polls.push(
      await admin.post<Poll>('polls', { ...common, poll_name: `Kit ${i}`, question: 'Colour?', poll_options }),
    );
    const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });
    events.push(
      await admin.post<Event>('events', {
        event_name: `Summer games ${i}`,
        organizer: { user_profile_id: me!._id },
        group: [{ group_id: everyone }],
        privacy_type: code('PUBLIC'),
        event_location_type: code('EXTERNAL'),
        address: { venue: 'Stadium', address_line1: '1 Ring Road', city: 'Pune', country: code('INDIA') },
        start_datetime: inDays(1),
        registration_close_datetime: inDays(1),
        duration: 90,
        seat_limit: 2000,
      }),
    );
  }
  return { polls, events };
}

const commentsOf = async (admin: Visitor, posts: readonly Post[]) => {
  let sum = 0;
  for (const { _id } of posts) sum += (await admin.get<Post>(`posts/${_id}`)).count_comments;
  return sum;
};

const messagesIn = async (admin: Visitor, groupId: number) => {
  const path = `conversationmessages?type=counts&message_room=${groupRoom(groupId)}`;
  return (await admin.get<{ TOTAL_MESSAGES: number }>(path)).TOTAL_MESSAGES;
};

export interface CrowdFigures {
  readonly median: number;
  readonly slow: number;
  /** Of the server's process, in milliseconds for each request. */
  readonly cpu: number;
  readonly failed: number;
  /** From the start of the app to the last reply of its first page. */
  readonly slowArrival: number;
  readonly stop: number;
  /** Comments and messages that were answered as stored and are not there, or are there twice. */
  readonly lost: number;
}

/** So many people open the app within half a minute and then read, write, chat, vote and register, until the server stops. */
export async function measureCrowd(people: number, databaseUrl = ''): Promise<CrowdFigures> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-crowd-'));
  const start = () => startServerProcess(folder, { DATABASE_URL: databaseUrl }, []);
  await (await start()).stop();
  const rooms = await fill(
    await (databaseUrl ? openPostgres(databaseUrl) : openEmbeddedDatabase(join(folder, 'database'))),
    people,
  );
  let server = await start();
  try {
    const admin = await new Visitor(server.address).signIn('ridge.admin', 'secret');
    const posts = (await admin.get<{ rows: Post[] }>(`posts?type=feed&limit=10&groups.group_id=${rooms[0]}`)).rows;
    const [commentsBefore, messagesBefore] = [await commentsOf(admin, posts), await messagesIn(admin, rooms[0]!)];
    const scene = { address: server.address, posts, ...(await prepareOccasions(admin, rooms[0]!)) };
    const over = new Int32Array(new SharedArrayBuffer(4));
    const newcomers = Array.from({ length: people }, (_, i) => ({
      account: accountOf(i),
      arrivesAfter: (i / people) * ARRIVAL_MS,
      rooms: [rooms[0]!, rooms[1 + Math.floor(i / ROOM)]!],
    }));
    const count = Math.ceil(people / PEOPLE_PER_THREAD);
    const threads = Array.from({ length: count }, (_, thread) => {
      const crowd: Crowd = { scene, over, people: newcomers.filter((_one, i) => i % count === thread) };
      return new Worker(new URL('./crowd-people.ts', import.meta.url), { workerData: crowd });
    });
    const fromAll = <T>() => Promise.all(threads.map(async (thread) => (await once(thread, 'message'))[0] as T));
    await fromAll<'signed in'>();
    console.log(`${people} people arrive…`);
    const cpuBefore = await server.cpu();
    for (const thread of threads) thread.postMessage('begin');
    await pause(ARRIVAL_MS + TALK_MS);
    const cpu = (await server.cpu()) - cpuBefore;
    const ended = fromAll<Outcome>();
    const stopping = performance.now();
    const stopped = server.stop();
    Atomics.store(over, 0, 1);
    await stopped;
    const stop = performance.now() - stopping;
    const outcomes = await ended;
    const times = outcomes.flatMap(({ timesByKind }) => [...timesByKind.values()].flat());
    if (process.env['DETAILS']) showDetails(outcomes);

    server = await start();
    const back = await new Visitor(server.address).signIn('ridge.admin', 'secret');
    const lost =
      misplaced((await commentsOf(back, posts)) - commentsBefore, sumOf(outcomes, 'comments')) +
      misplaced((await messagesIn(back, rooms[0]!)) - messagesBefore, sumOf(outcomes, 'messages'));
    return {
      median: quantile(times, 0.5),
      slow: quantile(times, 0.99),
      cpu: cpu / times.length,
      failed: outcomes.reduce((sum, { failed }) => sum + failed, 0),
      slowArrival: quantile(
        outcomes.flatMap(({ arrivals }) => arrivals),
        0.99,
      ),
      stop,
      lost,
    };
  } finally {
    await server.stop();
    await rm(folder, { recursive: true, force: true });
  }
}
