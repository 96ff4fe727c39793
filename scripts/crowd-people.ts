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
  /** Shared by all threads: 0 while people arrive, 1 while they are measured, and 2 as soon as the server stops. */
  readonly phase: Int32Array;
}

const [MEASURED, OVER] = [1, 2];

/** From each sign-in to the last reply of the first page. */
export type Arrivals = readonly number[];

export interface Outcome {
  readonly timesByKind: ReadonlyMap<string, number[]>;
  readonly failed: number;
  /** To be found again after the stop: comments, and messages to everybody. */
  readonly comments: Written;
  readonly messages: Written;
  /** The part of the time in which this thread was busy: above a half, it measures itself. */
  readonly busy: number;
}

const LONGEST_WAIT_MS = 30_000;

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

const { scene, people, phase } = workerData as Crowd;
const phaseNow = () => Atomics.load(phase, 0);
const timesByKind = new Map<string, number[]>();
const comments: Written = { sent: 0, answered: 0 };
const messages: Written = { sent: 0, answered: 0 };
let failed = 0;

async function ask(who: Visitor, method: string, path: string, body?: object): Promise<Answer | undefined> {
  const start = performance.now();
  const answer = await Promise.race([
    who.ask(method, path, body).catch(() => undefined),
    pause(LONGEST_WAIT_MS, undefined, { ref: false }),
  ]);
  if (phaseNow() === OVER) return answer;
  if (!answer || answer.status >= 500) failed++;
  if (phaseNow() !== MEASURED) return answer;
  const kind = `${method} ${path.replace(/\d+/g, '1').split('&')[0]}`;
  const times = timesByKind.get(kind) ?? [];
  times.push(performance.now() - start);
  timesByKind.set(kind, times);
  return answer;
}

const some = <T>(list: readonly T[]) => list[Math.floor(Math.random() * list.length)]!;

/** One member with a phone: a socket that acknowledges messages like the app, and one thing after the other. */
class Person {
  readonly #who: Visitor;
  readonly #rooms: readonly number[];
  readonly #socket: Socket;
  readonly #delivered = new Map<string, number>();
  #voted = 0;
  #registered = 0;

  constructor(who: Visitor, rooms: readonly number[]) {
    this.#who = who;
    this.#rooms = rooms;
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
    while (phaseNow() !== OVER) {
      await pause(2000 + Math.random() * 8000);
      if (phaseNow() !== OVER) await this.#doSomething(Math.random());
    }
    this.#socket.close();
  }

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
      const message_room = groupRoom(this.#rooms[toAll ? 0 : 1]!);
      await request('GET', `conversationmessages?type=room&message_room=${message_room}`);
      const message = { message_room, message_text: 'See you at six.' };
      await write(toAll ? messages : undefined, 'conversationmessages', message);
    } else if (chance < 0.875) {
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

const lives: Promise<void>[] = [];

async function arrive({ account, arrivesAfter, rooms }: Newcomer): Promise<number> {
  await pause(arrivesAfter);
  const begin = performance.now();
  const login = { user_account: account, password: 'secret' };
  const answer = await ask(new Visitor(scene.address), 'POST', 'users?action=Login', login);
  // It counts as failed, and who can't sign in stays away.
  if (!answer || answer.status >= 500) return performance.now() - begin;
  const who = new Visitor(scene.address, answer.headers.get('token')!);
  const me = (answer.body as LoginReplyBody).user.user_profile_id;
  await Promise.all(FIRST_PAGE(me).map((path) => ask(who, 'GET', path)));
  const time = performance.now() - begin;
  lives.push(new Person(who, rooms).live());
  return time;
}

parentPort!.postMessage((await Promise.all(people.map(arrive))) satisfies Arrivals);
const before = performance.eventLoopUtilization();
await Promise.all(lives);
const busy = performance.eventLoopUtilization(before).utilization;
parentPort!.postMessage({ timesByKind, failed, comments, messages, busy } satisfies Outcome);
