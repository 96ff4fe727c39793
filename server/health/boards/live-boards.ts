/*
 * Keeps the counts of boards in use in memory and carries them between sockets and storage. A join
 * or a report gets its board from `#boardAt`, which checks access and shares one `LiveBoard` per
 * enterprise and event. An accepted report changes the counts and starts a timer; `#run` then
 * sends to the rooms, stores the counts and schedules itself again until nothing is left to send
 * or store. A board without rooms or timer is then dropped, and its next use reads it from
 * storage. Joined rooms and answers about events live in the memory of each connection.
 */
import { fanMetricPointsEnum } from '../../../domain/constants/figures.ts';
import { event } from '../../../domain/events/event.ts';
import {
  boardEvents,
  fanRoomOf,
  roomNamed,
  type BoardPlace,
  type BoardSocketMessage,
  type FanMetricReport,
  type LiveEventMessage,
} from '../../../domain/health/boards/board-messages.ts';
import { POINTS, type FanMetricEntry, type FanMetricKind } from '../../../domain/health/boards/fan-metric.ts';
import type { StarCard } from '../../../domain/health/boards/star-card.ts';
import { notAllowed, notFound, unlessRefused } from '../../engine/http/refusal.ts';
import { oncePer } from '../../engine/once-per.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { findShown } from '../../engine/records/read-records.ts';
import type { Server } from '../../engine/server.ts';
import { inCircle, mayActIn, type Caller } from '../../engine/session/caller.ts';
import { socketEvent } from '../../engine/sockets/socket-event.ts';
import type { Connection } from '../../engine/sockets/socket-hub.ts';
import { rulesOf, type BoardRules } from './board-rules.ts';
import type { EventBoard } from './event-board.ts';
import { nameFans, openBoard, profileOf, storeBoard } from './stored-boards.ts';

/** After a quiet time the first cheer shows at once. */
const SOON = 1000;
/** However seldom a board changes, its counts are stored this often. */
const STORE_PERIOD = fanMetricPointsEnum.PUBLISH_FREQUENCY;
const [MOST_ROOMS, MOST_ENTRIES] = [20, 1000];
const RULES_KEPT = 60_000;
/** Reports come every few seconds. */
const ACCESS_KEPT = 60_000;

/**
 * Each listener is kept with the caller who joined, so that `#dropStrangers` can ask again whether
 * that caller sees the event.
 */
type Room = NonNullable<ReturnType<typeof roomNamed>> & { readonly listeners: Map<Connection, Caller> };

/** Whether a caller sees an event, and when that was asked. */
interface Answer {
  readonly at: number;
  readonly sees: Promise<boolean>;
}

interface LiveBoard {
  readonly board: EventBoard;
  readonly rooms: Map<string, Room>;
  readonly key: string;
  rules: BoardRules;
  rulesReadAt: number;
  /**
   * Set from scheduling until the end of the run, so it also tells that a run is in progress.
   */
  timer?: ReturnType<typeof setTimeout>;
  ranAt: number;
  sentAt: number;
  /** The last message left nothing to follow. */
  isQuiet: boolean;
}

const isOpen = ({ opensAt, closesAt }: BoardRules) => Date.now() >= opensAt && Date.now() <= closesAt;

/** The boards that somebody looks at or cheers on. Their counts are kept in memory and stored once an interval. */
class LiveBoards {
  readonly #server: Server;
  readonly #open = new Map<string, Promise<LiveBoard>>();

  constructor(server: Server) {
    this.#server = server;
    server.beforeClose(async () => {
      for (const live of await Promise.all(this.#open.values())) {
        clearTimeout(live.timer);
        await storeBoard(server, live.board);
      }
    });
  }

  async join(name: string, caller: Caller, connection: Connection): Promise<void> {
    const asked = roomNamed(name);
    const joined = roomsOf(connection);
    // At the limit a connection can still join a room again that it is already in, but a 21st name
    // is ignored without an answer.
    if (!asked || (joined.size >= MOST_ROOMS && !joined.has(name))) return;
    const live = await this.#boardAt(asked, caller, connection);
    const room = live.rooms.get(name) ?? { ...asked, listeners: new Map() };
    live.rooms.set(name, room);
    room.listeners.set(connection, caller);
    joined.set(name, () => {
      room.listeners.delete(connection);
      if (!room.listeners.size) live.rooms.delete(name);
      this.#closeIdle(live);
    });
    // The handler reads `joined` only when the connection closes, so it also ends the rooms that
    // were joined after the first.
    if (joined.size === 1) void connection.closed.then(() => [...joined.values()].forEach((leave) => leave()));
    const { board, rules } = live;
    const active = board.active(Date.now());
    if (room.kind === 'eventboard') return connection.emit(name, await this.#hallMessage(board, active));
    const cards = rules.stars.map(({ _id, full_name, star_image_path, star_image_name }): StarCard => {
      const cheerCount = board.cheersOf(caller.profileId, _id);
      return {
        _id,
        id: _id,
        star_id: _id,
        type: 'star',
        name: full_name,
        image_path: star_image_path,
        image_name: star_image_name,
        cheerCount,
        cheerCountDisplayValue: cheerCount,
        totalCheerCount: board.publishedCheers(_id),
      };
    });
    const first: BoardSocketMessage = {
      ...board.averages(active, room.team_id),
      cards,
      points: rules.weights,
      off: rules.off,
      isOpen: isOpen(rules),
      labels: rules.labels,
    };
    connection.emit(name, first);
  }

  async report(sent: FanMetricReport, caller: Caller, connection: Connection): Promise<void> {
    const place = roomNamed(fanRoomOf(sent));
    if (!place) return;
    const live = await this.#boardAt(place, caller, connection);
    const { stars, teams, off } = live.rules;
    if (!isOpen(live.rules)) return;
    const isStar = (id: unknown) => stars.some(({ _id }) => _id === id);
    // The cut comes before the filter: of 1200 entries the last 200 are lost even if some of the
    // first 1000 are invalid. Unknown kinds, kinds switched off and cheers for stars outside the
    // rules are dropped singly, and the rest still counts.
    const entries = sent.entries
      .slice(0, MOST_ENTRIES)
      .filter(
        (one: unknown): one is FanMetricEntry =>
          isObject(one) &&
          Object.hasOwn(POINTS, String(one['wellness_element'])) &&
          !off.includes(one['wellness_element'] as FanMetricKind) &&
          (one['wellness_element'] !== 'CHEERS' || isStar(one['star_id'])),
      );
    // A team that the rules don't know becomes 0, which is stored as no team at all.
    const team = teams.has(place.team_id) ? place.team_id : 0;
    if (live.board.report(caller.profileId, profileOf(caller.person), team, entries, Date.now())) {
      live.isQuiet = false;
      this.#schedule(live);
    }
  }

  /** Fails unless the caller may act in the enterprise and see the event. */
  async #boardAt(place: BoardPlace, caller: Caller, connection: Connection): Promise<LiveBoard> {
    const { enterprise_id, event_id = 0 } = place;
    if (!mayActIn(caller, enterprise_id) || !inCircle(caller, 'external', enterprise_id)) throw notAllowed();
    if (event_id && !(await this.#sees(event_id, caller, connection))) throw notFound();
    // Enterprise 7 without an event gives "7,0". Team and kind are left out, so all rooms of one
    // event share the same counts.
    const key = `${enterprise_id},${event_id}`;
    // The map holds the promise, not the finished board, and nothing is awaited between `get` and
    // `set`. Two callers who arrive during the loading therefore get the same board instead of two
    // that count apart.
    const opening =
      this.#open.get(key) ??
      this.#server.read(this.#server.itself, async (work): Promise<LiveBoard> => {
        const board = await openBoard(work, place);
        const rules = await rulesOf(work, board);
        board.weights = rules.weights;
        return { board, rules, rulesReadAt: Date.now(), rooms: new Map(), key, ranAt: 0, sentAt: 0, isQuiet: true };
      });
    this.#open.set(key, opening);
    // A failed opening must not stay in the map, or every later caller would get the same failure.
    opening.catch(() => this.#open.delete(key));
    return opening.then((live) => {
      this.#refresh(live);
      return live;
    });
  }

  #sees(eventId: number, caller: Caller, { memory }: Connection): Promise<boolean> {
    const known = (memory.get('seen events') as Map<number, Answer> | undefined) ?? new Map<number, Answer>();
    memory.set('seen events', known);
    const last = known.get(eventId);
    if (last && Date.now() - last.at < ACCESS_KEPT) return last.sees;
    const sees = this.#server.read(caller, (work) => unlessRefused(findShown(event, eventId, work))).then(Boolean);
    // Deleting first moves the event to the end of the map's insertion order. The first key is
    // then the one asked longest ago, and that one goes when there are more than 20.
    known.delete(eventId);
    known.set(eventId, { at: Date.now(), sees });
    if (known.size > MOST_ROOMS) known.delete(known.keys().next().value!);
    sees.catch(() => known.delete(eventId));
    return sees;
  }

  /** Who no longer sees the event hears no more of it. */
  async #dropStrangers({ rooms }: LiveBoard): Promise<void> {
    // Leaving deletes from both maps during the loops, which a JavaScript `Map` allows. An answer
    // younger than `ACCESS_KEPT` still counts here, so a listener may stay a little longer.
    for (const [name, { event_id, listeners }] of rooms)
      for (const [connection, caller] of listeners)
        if (!(await this.#sees(event_id, caller, connection))) leaveRoom(name, connection);
  }

  /** Nobody waits for it: a board that is waited for could be closed meanwhile. */
  #refresh(live: LiveBoard): void {
    if (Date.now() - live.rulesReadAt < RULES_KEPT) return;
    // Set before the read, so that calls during it don't start another. After a failure the old
    // rules stay in force and the next try waits the full time again.
    live.rulesReadAt = Date.now();
    this.#server
      .read(this.#server.itself, (work) => rulesOf(work, live.board))
      .then((rules) => {
        live.rules = rules;
        live.board.weights = rules.weights;
        return rules.isPrivate ? this.#dropStrangers(live) : undefined;
      })
      .catch((error: unknown) => this.#server.log('live board', error));
  }

  #schedule(live: LiveBoard): void {
    const pause = Math.min(live.rules.period, STORE_PERIOD);
    // With a pause of 10000 ms, a run 4000 ms ago gives a wait of 6000, and one 30000 ms ago gives
    // 1000. Further reports change nothing while a timer is set.
    const wait = Math.max(SOON, live.ranAt + pause - Date.now());
    live.timer ??= setTimeout(() => void this.#run(live), wait);
  }

  async #run(live: LiveBoard): Promise<void> {
    live.ranAt = Date.now();
    try {
      // Runs can come more often than the rules' period, and those in between only store. With a
      // period of 30000 ms, a message sent 20000 ms ago is not yet followed by another, but one
      // sent 29500 ms ago is: the second of tolerance saves waiting for a whole further run.
      if (live.ranAt + SOON > live.sentAt + live.rules.period) await this.#send(live);
      await storeBoard(this.#server, live.board);
    } catch (error) {
      this.#server.log('live board', error);
    }
    // Cleared only after sending and storing. Until then `#schedule` can't start a second run
    // beside this one, and `#closeIdle` can't drop the board.
    live.timer = undefined;
    if (this.#server.isClosing) return;
    this.#refresh(live);
    // Counts or heart rates that a failed write left behind keep the board running, so the next
    // run tries them again.
    if (!live.isQuiet || live.board.unstored().length || live.board.shared.length) this.#schedule(live);
    else this.#closeIdle(live);
  }

  async #send(live: LiveBoard): Promise<void> {
    const { board, rooms } = live;
    live.sentAt = Date.now();
    const active = board.active(live.sentAt);
    // The figures of the last minute go on changing after the last cheer.
    live.isQuiet = !active.length;
    // Published once before the loop, so that all rooms of this round get the same cheers.
    const Cheers = board.publishCheers();
    for (const [name, { kind, team_id, listeners }] of rooms) {
      const message =
        kind === 'eventboard' ? await this.#hallMessage(board, active) : { ...board.averages(active, team_id), Cheers };
      for (const listener of listeners.keys()) listener.emit(name, message);
    }
  }

  async #hallMessage(board: EventBoard, active: ReturnType<EventBoard['active']>): Promise<LiveEventMessage> {
    await this.#server.read(this.#server.itself, (work) => nameFans(work, board.best()));
    return board.hallMessage(active, Date.now());
  }

  /** Not before whoever has just been handed the board has used it. */
  #closeIdle(live: LiveBoard): void {
    // Rooms and timer are looked at inside the callback, since a join or report may have added one
    // by then.
    setImmediate(() => {
      if (!live.rooms.size && !live.timer) this.#open.delete(live.key);
    });
  }
}

const liveBoards = oncePer((server: Server) => new LiveBoards(server));

/** What ends each room that a connection has joined. */
function roomsOf({ memory }: Connection): Map<string, () => void> {
  const known = (memory.get('boards') as Map<string, () => void> | undefined) ?? new Map<string, () => void>();
  memory.set('boards', known);
  return known;
}

function leaveRoom(name: string, connection: Connection): void {
  const rooms = roomsOf(connection);
  rooms.get(name)?.();
  rooms.delete(name);
}

/** Refusals have no reply on a socket. */
export default [
  socketEvent(boardEvents.JOIN, (name, caller, connection, server) =>
    unlessRefused(liveBoards(server).join(String(name), caller, connection)),
  ),
  socketEvent(boardEvents.LEAVE, async (name, _caller, connection) => leaveRoom(String(name), connection)),
  socketEvent(boardEvents.REPORT, async (sent, caller, connection, server) => {
    if (isObject(sent) && Array.isArray(sent['entries']))
      await unlessRefused(liveBoards(server).report(sent as unknown as FanMetricReport, caller, connection));
  }),
];
