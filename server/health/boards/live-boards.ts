import { fanMetricPointsEnum } from '../../../domain/constants/figures.ts';
import {
  boardEvents,
  roomNamed,
  type BoardPlace,
  type BoardSocketMessage,
  type FanMetricReport,
  type LiveEventMessage,
} from '../../../domain/health/boards/board-messages.ts';
import { POINTS, type FanMetricEntry } from '../../../domain/health/boards/fan-metric.ts';
import type { StarCard } from '../../../domain/health/boards/star-card.ts';
import { star, type StarWithProfile } from '../../../domain/social/profiles/star.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Stored } from '../../engine/records/records.ts';
import type { Server } from '../../engine/server.ts';
import { inCircle, mayActIn, type Caller } from '../../engine/session/caller.ts';
import { socketEvent } from '../../engine/sockets/socket-event.ts';
import type { Connection } from '../../engine/sockets/socket-hub.ts';
import type { EventBoard } from './event-board.ts';
import { nameFans, openBoard, profileOf, storeBoard } from './stored-boards.ts';

/** After a quiet time the first cheer shows at once. Then there are two messages for each time that fans report. */
const [SOON, INTERVAL] = [1000, fanMetricPointsEnum.PUBLISH_FREQUENCY / 2];
const [MOST_ROOMS, MOST_ENTRIES, MOST_CARDS] = [20, 1000, 12];
const STARS_KEPT = 60_000;

type Room = NonNullable<ReturnType<typeof roomNamed>> & { readonly listeners: Set<Connection> };

interface LiveBoard {
  readonly board: EventBoard;
  readonly rooms: Map<string, Room>;
  readonly key: string;
  stars: { readonly readAt: number; readonly all: readonly Stored<StarWithProfile>[] };
  timer?: ReturnType<typeof setTimeout>;
  sentAt: number;
}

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
    if (!asked || (joined.size >= MOST_ROOMS && !joined.has(name))) return;
    const live = await this.#boardAt(asked, caller);
    await this.#readStars(live);
    const room = live.rooms.get(name) ?? { ...asked, listeners: new Set() };
    live.rooms.set(name, room);
    room.listeners.add(connection);
    joined.set(name, () => {
      room.listeners.delete(connection);
      if (!room.listeners.size) live.rooms.delete(name);
      this.#closeIdle(live);
    });
    if (joined.size === 1) void connection.closed.then(() => [...joined.values()].forEach((leave) => leave()));
    const { board, stars } = live;
    const active = board.active(Date.now());
    if (room.kind === 'eventboard') return connection.emit(name, await this.#hallMessage(board, active));
    const cards = stars.all.map(({ _id, full_name, star_image_path, star_image_name }): StarCard => {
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
    const first: BoardSocketMessage = { ...board.averages(active, room.team_id), cards };
    connection.emit(name, first);
  }

  async report(sent: FanMetricReport, caller: Caller): Promise<void> {
    const live = await this.#boardAt(sent, caller);
    const isStar = (id: unknown) => live.stars.all.some(({ _id }) => _id === id);
    const entries = sent.entries
      .slice(0, MOST_ENTRIES)
      .filter(
        (one: unknown): one is FanMetricEntry =>
          isObject(one) &&
          Object.hasOwn(POINTS, String(one['wellness_element'])) &&
          (one['wellness_element'] !== 'CHEERS' || isStar(one['star_id'])),
      );
    const team = Number.isSafeInteger(sent.team_id) ? sent.team_id! : 0;
    if (live.board.report(caller.profileId, profileOf(caller.person), team, entries, Date.now())) this.#schedule(live);
  }

  /** Fails unless the event belongs to an enterprise in which the caller may act. */
  #boardAt(place: BoardPlace, caller: Caller): Promise<LiveBoard> {
    const { enterprise_id, event_id = 0 } = place;
    if (!mayActIn(caller, enterprise_id) || !inCircle(caller, 'external', enterprise_id))
      throw new Refusal(403, 'Not allowed');
    const key = `${enterprise_id},${event_id}`;
    const opening =
      this.#open.get(key) ??
      this.#server
        .read(this.#server.itself, (work) => openBoard(work, place))
        .then(async (board) => {
          const live: LiveBoard = { board, rooms: new Map(), key, stars: { readAt: 0, all: [] }, sentAt: 0 };
          await this.#readStars(live);
          return live;
        });
    this.#open.set(key, opening);
    opening.catch(() => this.#open.delete(key));
    return opening;
  }

  #schedule(live: LiveBoard): void {
    const wait = Math.max(SOON, live.sentAt + INTERVAL - Date.now());
    live.timer ??= setTimeout(() => void this.#send(live), wait);
  }

  async #send(live: LiveBoard): Promise<void> {
    const { board, rooms } = live;
    live.sentAt = Date.now();
    try {
      const active = board.active(live.sentAt);
      const Cheers = board.publishCheers();
      for (const [name, { kind, team_id, listeners }] of rooms) {
        const message =
          kind === 'eventboard'
            ? await this.#hallMessage(board, active)
            : { ...board.averages(active, team_id), Cheers };
        for (const listener of listeners) listener.emit(name, message);
      }
      await storeBoard(this.#server, board);
    } catch (error) {
      this.#server.log('live board', error);
    }
    live.timer = undefined;
    if (this.#server.isClosing) return;
    // The figures of the last minute go on changing after the last cheer.
    if (board.active(Date.now()).length || board.unstored().length || board.shared.length) this.#schedule(live);
    else this.#closeIdle(live);
  }

  async #hallMessage(board: EventBoard, active: ReturnType<EventBoard['active']>): Promise<LiveEventMessage> {
    await this.#server.read(this.#server.itself, (work) => nameFans(work, board.best()));
    return board.hallMessage(active, Date.now());
  }

  /** Not before whoever has just been handed the board has used it. */
  #closeIdle(live: LiveBoard): void {
    setImmediate(() => {
      if (!live.rooms.size && !live.timer) this.#open.delete(live.key);
    });
  }

  async #readStars(live: LiveBoard): Promise<void> {
    if (Date.now() - live.stars.readAt < STARS_KEPT) return;
    const { enterprise_id } = live.board.about.enterprise;
    const active: Condition = {
      all: [
        { path: 'enterprise.enterprise_id', is: enterprise_id },
        { path: 'status.lookup_name', is: 'ACTIVE' },
      ],
    };
    const all = await this.#server.read(this.#server.itself, ({ records }) =>
      records.find(star, active, { sort: 'full_name$1', limit: MOST_CARDS }),
    );
    live.stars = { readAt: Date.now(), all };
  }
}

const boardsOf = new WeakMap<Server, LiveBoards>();

function liveBoards(server: Server): LiveBoards {
  const known = boardsOf.get(server) ?? new LiveBoards(server);
  boardsOf.set(server, known);
  return known;
}

/** What ends each room that a connection has joined. */
function roomsOf({ memory }: Connection): Map<string, () => void> {
  const known = (memory.get('boards') as Map<string, () => void> | undefined) ?? new Map<string, () => void>();
  memory.set('boards', known);
  return known;
}

/** Refusals have no reply on a socket. */
const unlessRefused = (error: unknown) => {
  if (!(error instanceof Refusal)) throw error;
};

export default [
  socketEvent(boardEvents.JOIN, (name, caller, connection, server) =>
    liveBoards(server).join(String(name), caller, connection).catch(unlessRefused),
  ),
  socketEvent(boardEvents.LEAVE, async (name, _caller, connection) => {
    const rooms = roomsOf(connection);
    rooms.get(String(name))?.();
    rooms.delete(String(name));
  }),
  socketEvent(boardEvents.REPORT, async (sent, caller, _connection, server) => {
    if (isObject(sent) && Array.isArray(sent['entries']))
      await liveBoards(server)
        .report(sent as unknown as FanMetricReport, caller)
        .catch(unlessRefused);
  }),
];
