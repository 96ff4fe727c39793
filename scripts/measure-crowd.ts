import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { io, type Socket } from 'socket.io-client';
import type { LoginReplyBody } from '../domain/admin/users/login.ts';
import { userAccount } from '../domain/admin/users/user-account.ts';
import { userProfile } from '../domain/admin/users/user-profile.ts';
import type { Poll } from '../domain/engagement/polls/poll.ts';
import type { Event } from '../domain/events/event.ts';
import { CHAT_EVENT } from '../domain/messaging/chat/chat-changes.ts';
import { groupRoom, groupSummaryRoom } from '../domain/messaging/chat/chat-rooms.ts';
import { groupMember } from '../domain/social/groups/group-member.ts';
import { group } from '../domain/social/groups/group.ts';
import type { Post } from '../domain/social/posts/post.ts';
import type { Database } from '../server/engine/database/database.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { openPostgres } from '../server/engine/database/postgres.ts';
import { Records } from '../server/engine/records/records.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor, type Answer } from '../server/engine/testing/visitor.ts';

const ROOM = 100;
const ARRIVAL_MS = 30_000;
const TALK_MS = 120_000;
const LONGEST_WAIT_MS = 30_000;
/** Each person votes in one after the other, and registers for one after the other. */
const OCCASIONS = 20;
const FIRST_ID = 6_000_000;

/** What the app asks for after a sign-in. */
const FIRST_PAGE = (me: number) => [
  '/assets/enterprises/1/menu_manager/en.json',
  '/assets/enterprises/1/module_manager/list/en.json',
  '/assets/enterprises/1/notifications/UnreadCounts.json',
  `userprofiles/${me}`,
  'users?type=enterprises',
  'enterprises?type=drop&is_predefined=false&search=',
  'groups?type=mine',
  'posts?type=audience&enterprise.enterprise_id=1',
  'posts?type=feed&enterprise.enterprise_id=1&limit=10',
  'configoptions?type=list&enterprise.enterprise_id=1&configoption_name=confighighlights',
  'callrecords?type=missedcount',
  `workresources?type=drop&user_profile_id=${me}&enterprise.enterprise_id=1`,
  'conversations?type=unread',
];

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

/** The requests of all people, and how long each took. */
class Stopwatch {
  readonly times: number[] = [];
  readonly byKind = new Map<string, number[]>();
  failed = 0;
  running = true;

  async ask(who: Visitor, method: string, path: string, body?: object): Promise<Answer | undefined> {
    const start = performance.now();
    const answer = await Promise.race([
      who.ask(method, path, body).catch(() => undefined),
      pause(LONGEST_WAIT_MS, undefined, { ref: false }),
    ]);
    // What the stop of the server cuts off is no failure.
    if (!this.running) return answer;
    const time = performance.now() - start;
    this.times.push(time);
    const kind = `${method} ${path.replace(/\d+/g, '1').split('&')[0]}`;
    this.byKind.set(kind, [...(this.byKind.get(kind) ?? []), time]);
    if (!answer || answer.status >= 500) this.failed++;
    return answer;
  }
}

/** A write that the stop has cut off may be stored or not. */
interface Written {
  sent: number;
  answered: number;
}

const misplaced = (found: number, { sent, answered }: Written) => Math.max(0, answered - found, found - sent);

interface Scene {
  readonly watch: Stopwatch;
  readonly posts: readonly Post[];
  readonly polls: readonly Poll[];
  readonly events: readonly Event[];
  /** To be found again after the stop: comments, and messages to everybody. */
  readonly comments: Written;
  readonly messages: Written;
}

/** One member with a phone: a socket that acknowledges messages like the app, and one thing after the other. */
class Person {
  readonly #who: Visitor;
  readonly #rooms: readonly number[];
  readonly #socket: Socket;
  readonly #scene: Scene;
  readonly #delivered = new Map<string, number>();
  #voted = 0;
  #registered = 0;

  constructor(who: Visitor, rooms: readonly number[], scene: Scene) {
    this.#who = who;
    this.#rooms = rooms;
    this.#scene = scene;
    this.#socket = io(who.address, { query: { token: who.token }, transports: ['websocket'], forceNew: true });
    const summaries = new Set(rooms.map(groupSummaryRoom));
    this.#socket.onAny((event: string, payload?: { msg?: { _id: number; message_room: string } }) => {
      if (!summaries.has(event) || !payload?.msg) return;
      if (!this.#delivered.size) setTimeout(() => this.#acknowledge(), 300).unref();
      this.#delivered.set(payload.msg.message_room, payload.msg._id);
    });
  }

  #acknowledge(): void {
    for (const [message_room, last_message_id] of this.#delivered)
      this.#socket.emit(CHAT_EVENT, { msg: { status: 'DELIVERED', message_room, last_message_id } });
    this.#delivered.clear();
  }

  async live(): Promise<void> {
    const { watch } = this.#scene;
    while (watch.running) {
      await pause(2000 + Math.random() * 8000, undefined, { ref: false });
      if (watch.running) await this.#doSomething(Math.random());
    }
    this.#socket.close();
  }

  async #doSomething(chance: number): Promise<void> {
    const { watch, posts, polls, events, comments, messages } = this.#scene;
    const ask = (method: string, path: string, body?: object) => watch.ask(this.#who, method, path, body);
    const write = async (written: Written | undefined, path: string, body: object) => {
      if (written) written.sent++;
      const reply = await ask('POST', path, body);
      if (written && reply?.status === 200) written.answered++;
    };
    const some = <T>(list: readonly T[]) => list[Math.floor(Math.random() * list.length)]!;
    if (chance < 0.4) await ask('GET', 'posts?type=feed&enterprise.enterprise_id=1&limit=10');
    else if (chance < 0.55) {
      const post_id = some(posts)._id;
      await ask('GET', `postcomments?type=thread&replies=false&limit=10&post_id=${post_id}`);
      await write(comments, 'postcomments', { post_id, post_comment: 'Well done, all of you!' });
    } else if (chance < 0.75) {
      const toAll = chance < 0.6;
      const message_room = groupRoom(this.#rooms[toAll ? 0 : 1]!);
      await ask('GET', `conversationmessages?type=room&message_room=${message_room}`);
      const message = { message_room, message_text: 'See you at six.' };
      await write(toAll ? messages : undefined, 'conversationmessages', message);
    } else if (chance < 0.875) {
      const poll = polls[this.#voted++ % OCCASIONS]!;
      await ask('GET', `polls/${poll._id}`);
      await ask('PATCH', `polls/${poll._id}?action=vote`, { poll_option: some(poll.poll_options) });
    } else {
      const event = events[this.#registered++ % OCCASIONS]!;
      await ask('GET', `events/${event._id}`);
      await ask('POST', 'eventregistrations?action=request', { event: { event_id: event._id } });
    }
  }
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
  readonly failed: number;
  /** From the sign-in to the last reply of the first page. */
  readonly arrival: number;
  readonly slowArrival: number;
  readonly stop: number;
  /** Comments and messages that were answered as stored and are not there, or are there twice. */
  readonly lost: number;
}

/** So many people sign in within half a minute and then read, write, chat, vote and register, until the server stops. */
export async function measureCrowd(people: number, databaseUrl = ''): Promise<CrowdFigures> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-crowd-'));
  // One address signs in all of them.
  const start = () => startServerProcess(folder, { DATABASE_URL: databaseUrl }, []);
  await (await start()).stop();
  const rooms = await fill(
    await (databaseUrl ? openPostgres(databaseUrl) : openEmbeddedDatabase(join(folder, 'database'))),
    people,
  );
  let server = await start();
  try {
    const admin = await new Visitor(server.address).signIn('ridge.admin', 'secret');
    const posts = (await admin.get<{ rows: Post[] }>('posts?type=feed&limit=10')).rows;
    const [commentsBefore, messagesBefore] = [await commentsOf(admin, posts), await messagesIn(admin, rooms[0]!)];
    const watch = new Stopwatch();
    const scene: Scene = {
      watch,
      posts,
      comments: { sent: 0, answered: 0 },
      messages: { sent: 0, answered: 0 },
      ...(await prepareOccasions(admin, rooms[0]!)),
    };
    const arrivals: number[] = [];
    const lives: Promise<void>[] = [];
    const arrive = async (i: number) => {
      await pause((i / people) * ARRIVAL_MS);
      const begin = performance.now();
      const visitor = new Visitor(server.address);
      const { headers, body } = await visitor.ask('POST', 'users?action=Login', {
        user_account: accountOf(i),
        password: 'secret',
      });
      const who = new Visitor(server.address, headers.get('token')!);
      const me = (body as LoginReplyBody).user.user_profile_id;
      await Promise.all(FIRST_PAGE(me).map((path) => who.get(path)));
      arrivals.push(performance.now() - begin);
      lives.push(new Person(who, [rooms[0]!, rooms[1 + Math.floor(i / ROOM)]!], scene).live());
    };
    await Promise.all(Array.from({ length: people }, (_, i) => arrive(i)));
    watch.times.length = 0;
    watch.byKind.clear();
    await pause(TALK_MS);
    const stopping = performance.now();
    const stopped = server.stop();
    watch.running = false;
    await stopped;
    const stop = performance.now() - stopping;
    await Promise.all(lives);
    if (process.env['DETAILS'])
      console.table(
        [...watch.byKind]
          .map(([kind, times]) => ({
            kind,
            count: times.length,
            median: quantile(times, 0.5),
            slow: quantile(times, 0.99),
          }))
          .sort((a, b) => b.slow - a.slow),
      );

    server = await start();
    const back = await new Visitor(server.address).signIn('ridge.admin', 'secret');
    const lost =
      misplaced((await commentsOf(back, posts)) - commentsBefore, scene.comments) +
      misplaced((await messagesIn(back, rooms[0]!)) - messagesBefore, scene.messages);
    return {
      median: quantile(watch.times, 0.5),
      slow: quantile(watch.times, 0.99),
      failed: watch.failed,
      arrival: quantile(arrivals, 0.5),
      slowArrival: quantile(arrivals, 0.99),
      stop,
      lost,
    };
  } finally {
    await server.stop();
    await rm(folder, { recursive: true, force: true });
  }
}
