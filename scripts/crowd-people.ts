/*
 * A worker thread that plays a share of the members in a load test of the server. It signs its
 * people in, warms the server up, reports `signed in` and waits for a message before anybody
 * arrives. Then each person loads the first page and does one thing after another until the shared
 * flag is raised. `ask` collects times and failures for the whole thread, and these go back to the
 * parent in one `Outcome` at the end.
 */
import { once } from 'node:events';
import { performance } from 'node:perf_hooks';
import { setTimeout as pause } from 'node:timers/promises';
import { parentPort, workerData } from 'node:worker_threads';
import { io, type Socket } from 'socket.io-client';
import type { LoginReplyBody } from '../domain/admin/users/login.ts';
import type { Poll } from '../domain/engagement/polls/poll.ts';
import type { Event } from '../domain/events/event.ts';
import { CHAT_EVENT } from '../domain/messaging/chat/chat-changes.ts';
import { groupRoom, groupSummaryRoom } from '../domain/messaging/chat/chat-rooms.ts';
import type { Post } from '../domain/social/posts/post.ts';
import { Visitor, type Answer } from '../server/engine/testing/visitor.ts';

/** A write that the stop of the server has cut off may be stored or not. */
export interface Written {
  /**
   * Raised before the request, while `answered` waits for a reply with status 200. With 10 sent
   * and 9 answered, the tenth is the one whose fate is open.
   */
  sent: number;
  answered: number;
}

export interface Scene {
  readonly address: string;
  readonly posts: readonly Post[];
  /** Each person votes in one after the other, and registers for one after the other. */
  readonly polls: readonly Poll[];
  readonly events: readonly Event[];
}

export interface Newcomer {
  readonly account: string;
  readonly arrivesAfter: number;
  /** The group of everybody first. */
  readonly rooms: readonly number[];
}

export interface Crowd {
  readonly scene: Scene;
  readonly people: readonly Newcomer[];
  /** Shared by all threads: 1 as soon as the server stops. */
  readonly over: Int32Array;
}

export interface Outcome {
  /** From each start of the app to the last reply of the first page. */
  readonly arrivals: readonly number[];
  /**
   * Milliseconds for each kind of request, as `ask` names them, failed ones included.
   */
  readonly timesByKind: ReadonlyMap<string, number[]>;
  readonly failed: number;
  /** To be found again after the stop: comments, and messages to everybody. */
  readonly comments: Written;
  readonly messages: Written;
  /** The part of the time in which this thread was busy: above a half, it measures itself. */
  readonly busy: number;
}

const LONGEST_WAIT_MS = 30_000;

const ASSETS = '/assets/enterprises/1';

/** Most of what the app asks for at each start. */
const FIRST_PAGE = (me: number) => [
  `${ASSETS}/menu_manager/en.json`,
  `${ASSETS}/default_ui_settings/defaultUI.json`,
  `${ASSETS}/user_types/list/en.json`,
  `${ASSETS}/enterprise_settings/enterprise_settings.json`,
  `${ASSETS}/languages.json`,
  `${ASSETS}/module_manager/list/en.json`,
  `userprofiles/${me}?brief=true`,
  'users?type=enterprises',
  'enterprises?type=drop&is_predefined=false&search=',
  'groups?type=mine',
  'posts?type=audience&enterprise.enterprise_id=1',
  'posts?type=feed&enterprise.enterprise_id=1&limit=10',
  'configoptions?type=list&enterprise.enterprise_id=1&configoption_name=confighighlights',
  'callrecords?type=missedcount',
  'conversations?type=unread',
];

const { scene, people, over } = workerData as Crowd;
/**
 * An atomic read, because another thread sets the flag.
 */
const isOver = () => Atomics.load(over, 0) > 0;
const timesByKind = new Map<string, number[]>();
const comments: Written = { sent: 0, answered: 0 };
const messages: Written = { sent: 0, answered: 0 };
let failed = 0;

async function ask(who: Visitor, method: string, path: string, body?: object): Promise<Answer | undefined> {
  const start = performance.now();
  // A broken connection and a wait that is too long both give `undefined`. The timer is
  // unreferenced, so those left over from quick replies don't keep the thread alive.
  const answer = await Promise.race([
    who.ask(method, path, body).catch(() => undefined),
    pause(LONGEST_WAIT_MS, undefined, { ref: false }),
  ]);
  // Once the server stops, failures are expected and would spoil the figures. The reply is still
  // returned, so that `write` can count a write that got through.
  if (isOver()) return answer;
  if (!answer || answer.status >= 400) failed++;
  // Numbers become 1 and only the first parameter stays, so that like requests are timed together:
  // `polls/17` counts as `GET polls/1`, and the feed as `GET posts?type=feed`.
  const kind = `${method} ${path.replace(/\d+/g, '1').split('&')[0]}`;
  const times = timesByKind.get(kind) ?? [];
  times.push(performance.now() - start);
  timesByKind.set(kind, times);
  return answer;
}

const some = <T>(list: readonly T[]) => list[Math.floor(Math.random() * list.length)]!;

/** One signed-in member with a phone: a socket that acknowledges messages like the app, and one thing after the other. */
class Person {
  readonly #who: Visitor;
  readonly #rooms: readonly number[];
  readonly #socket: Socket;
  /**
   * The newest message of each room that is still to be acknowledged.
   */
  readonly #delivered = new Map<string, number>();
  #voted = 0;
  #registered = 0;

  constructor(who: Visitor, rooms: readonly number[]) {
    this.#who = who;
    this.#rooms = rooms;
    // Without `forceNew`, people in the same thread could share one connection to the address, and
    // with it one token.
    this.#socket = io(who.address, { query: { token: who.token }, transports: ['websocket'], forceNew: true });
    const summaries = new Set(rooms.map(groupSummaryRoom));
    this.#socket.onAny((event: string, payload?: { msg?: { _id: number; message_room: string } }) => {
      if (!summaries.has(event) || !payload?.msg) return;
      // The first message opens a window of 300 ms, and later ones only overwrite the id of their
      // room. Five messages in one room and two in another thus cost two acknowledgements. The
      // size must be checked before the message is added.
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
    while (!isOver()) {
      // Between 10 and 30 seconds, 20 on average. A pause isn't cut short when the flag is raised,
      // so a thread may finish up to 30 seconds after the stop.
      await pause(10_000 + Math.random() * 20_000);
      if (!isOver()) await this.#doSomething(Math.random());
    }
    this.#socket.close();
  }

  /**
   * Of all actions, 40% read the feed, 15% comment, 5% write to everybody, 15% write to the
   * person's own group, 12.5% vote and 12.5% register for an event. Each write follows a read of
   * the same thing.
   */
  async #doSomething(chance: number): Promise<void> {
    const request = (method: string, path: string, body?: object) => ask(this.#who, method, path, body);
    const write = async (written: Written | undefined, path: string, body: object) => {
      if (written) written.sent++;
      const reply = await request('POST', path, body);
      if (written && reply?.status === 200) written.answered++;
    };
    if (chance < 0.4) await request('GET', 'posts?type=feed&enterprise.enterprise_id=1&limit=10');
    else if (chance < 0.55) {
      const post_id = some(scene.posts)._id;
      await request('GET', `postcomments?type=thread&replies=false&limit=10&post_id=${post_id}`);
      await write(comments, 'postcomments', { post_id, post_comment: 'Well done, all of you!' });
    } else if (chance < 0.75) {
      const toAll = chance < 0.6;
      // Everybody's group is at 0 and the person's own at 1, so each person needs at least two
      // rooms. Only messages to everybody are counted.
      const message_room = groupRoom(this.#rooms[toAll ? 0 : 1]!);
      await request('GET', `conversationmessages?type=room&message_room=${message_room}`);
      const message = { message_room, message_text: 'See you at six.' };
      await write(toAll ? messages : undefined, 'conversationmessages', message);
    } else if (chance < 0.875) {
      // Goes round: with three polls, the fourth vote is for the first poll again.
      const poll = scene.polls[this.#voted++ % scene.polls.length]!;
      await request('GET', `polls/${poll._id}`);
      await request('PATCH', `polls/${poll._id}?action=vote`, { poll_option: some(poll.poll_options) });
    } else {
      const event = scene.events[this.#registered++ % scene.events.length]!;
      await request('GET', `events/${event._id}`);
      await request('POST', 'eventregistrations?action=request', { event: { event_id: event._id } });
    }
  }
}

const arrivals: number[] = [];

async function signIn({ account, ...newcomer }: Newcomer) {
  const answer = await new Visitor(scene.address).ask('POST', 'users?action=Login', {
    user_account: account,
    password: 'secret',
  });
  // The login reply carries the token in a header; a second visitor takes it along from here on.
  const who = new Visitor(scene.address, answer.headers.get('token')!);
  return { ...newcomer, who, me: (answer.body as LoginReplyBody).user.user_profile_id };
}

async function arrive({ who, me, arrivesAfter, rooms }: Awaited<ReturnType<typeof signIn>>): Promise<void> {
  await pause(arrivesAfter);
  const begin = performance.now();
  // Made before the first page is asked for, so the socket connects while those requests run, as
  // part of the same load.
  const person = new Person(who, rooms);
  await Promise.all(FIRST_PAGE(me).map((path) => ask(who, 'GET', path)));
  arrivals.push(performance.now() - begin);
  await person.live();
}

const signedIn = await Promise.all(people.map(signIn));
// A server that has just started still compiles its code.
const [{ who, me }] = signedIn as [Awaited<ReturnType<typeof signIn>>];
// Calls the visitor directly instead of `ask`, so these rounds don't enter the times or failures.
// It takes the first person, so a thread needs at least one.
for (let i = 0; i < 20; i++) await Promise.all(FIRST_PAGE(me).map((path) => who.get(path)));
parentPort!.postMessage('signed in');
// Holds the crowd back until the parent gives the start; `arrivesAfter` counts from here.
await once(parentPort!, 'message');
const before = performance.eventLoopUtilization();
await Promise.all(signedIn.map(arrive));
/**
 * Passing the earlier reading limits the result to the time since then, without sign-in and
 * warm-up.
 */
const busy = performance.eventLoopUtilization(before).utilization;
parentPort!.postMessage({ arrivals, timesByKind, failed, comments, messages, busy } satisfies Outcome);
