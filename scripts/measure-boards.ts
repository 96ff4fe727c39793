import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { io, type Socket } from 'socket.io-client';
import { userProfile } from '../domain/admin/users/user-profile.ts';
import { fanMetricPointsEnum } from '../domain/constants/figures.ts';
import type { Event } from '../domain/events/event.ts';
import {
  boardEvents,
  fanRoomOf,
  hallRoomOf,
  type BoardSocketMessage,
  type LiveEventMessage,
} from '../domain/health/boards/board-messages.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { Records } from '../server/engine/records/records.ts';
import { Sessions } from '../server/engine/session/sessions.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';

export const FANS = 500;
const FIRST_FAN = 4_000_000;
const CHEERS = 12;
const REPORTS = 4;
const INTERVAL = fanMetricPointsEnum.PUBLISH_FREQUENCY;

/** Signs in many copies of one fan. */
async function addFans(folder: string): Promise<string[]> {
  const database = await openEmbeddedDatabase(join(folder, 'database'));
  const tokens = await database.transaction(async (tx) => {
    const records = new Records(tx, new Date(), undefined, () => undefined);
    const fan = (await records.first(userProfile, { path: 'user_account', is: 'ridge.fan' }))!;
    const ids = Array.from({ length: FANS }, (_, i) => FIRST_FAN + i);
    await records.insertAll(
      userProfile,
      ids.map((_id) => ({ ...fan, _id, user_id: _id, user_account: `fan.${_id}` })),
    );
    const sessions = new Sessions();
    const opened: string[] = [];
    for (const id of ids) opened.push(await sessions.open(tx, id, fan.enterprise.enterprise_id, new Date()));
    return opened;
  });
  await database.close();
  return tokens;
}

const connect = (address: string, token: string) =>
  new Promise<Socket>((resolve, reject) => {
    const socket = io(address, { query: { token }, transports: ['websocket'] });
    socket.once('connect', () => resolve(socket)).once('connect_error', reject);
  });
const enter = <T>(socket: Socket, room: string) =>
  new Promise<T>((resolve) => {
    socket.once(room, resolve);
    socket.emit(boardEvents.JOIN, room);
  });

/** In milliseconds, while all fans cheer: the oldest report that the board lacked, and how long another request took. */
export async function measureBoards(): Promise<{ behind: number; longestWait: number }> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-boards-'));
  const start = () => startServerProcess(folder, { DATABASE_URL: '' }, []);
  await (await start()).stop();
  const tokens = await addFans(folder);
  const server = await start();
  const sockets: Socket[] = [];
  try {
    const admin = await new Visitor(server.address).signIn('ridge.admin', 'secret');
    const now = new Date().toISOString();
    const running = JSON.stringify({
      start_datetime: { end_date: now, is_time: true },
      end_datetime: { start_date: now },
    });
    const [match] = (await admin.list<Event>(`liveevents?type=list&advSearchString=${encodeURIComponent(running)}`))
      .rows;
    const place = { enterprise_id: 1, event_id: match!._id };
    const hall = await connect(server.address, admin.token!);
    sockets.push(hall);
    for (const token of tokens) sockets.push(await connect(server.address, token));
    const fans = sockets.slice(1);
    const boards = await Promise.all(fans.map((fan) => enter<BoardSocketMessage>(fan, fanRoomOf(place))));
    const star_id = boards[0]!.cards![0]!.id;
    const { CHEERS: first } = await enter<LiveEventMessage>(hall, hallRoomOf(place));

    const sent: number[] = [];
    let [shown, behind, longestWait] = [0, 0, 0];
    hall.on(hallRoomOf(place), ({ CHEERS: cheers }: LiveEventMessage) => {
      const now = performance.now();
      for (const all = (cheers!.total_count - first!.total_count) / CHEERS; shown < all; shown++)
        behind = Math.max(behind, now - sent[shown]!);
    });
    const cheerOn = async (fan: Socket, i: number) => {
      await wait((i / FANS) * INTERVAL);
      for (let report = 0; report < REPORTS; report++) {
        const entry = { wellness_element: 'CHEERS', date: new Date().toISOString(), star_id };
        sent.push(performance.now());
        fan.emit(boardEvents.REPORT, { ...place, entries: Array.from({ length: CHEERS }, () => entry) });
        await wait(INTERVAL);
      }
    };
    const cheering = Promise.all(fans.map(cheerOn));
    let isOver = false;
    void cheering.then(() => (isOver = true));
    while (!isOver) {
      const asked = performance.now();
      await admin.get(`events/${match!._id}`);
      longestWait = Math.max(longestWait, performance.now() - asked);
      await wait(50);
    }
    for (let tries = 0; shown < FANS * REPORTS && tries < INTERVAL / 100; tries++) await wait(100);
    if (shown !== FANS * REPORTS) throw new Error(`The board shows ${shown} of ${FANS * REPORTS} reports`);
    return { behind, longestWait };
  } finally {
    for (const socket of sockets) socket.close();
    await server.stop();
    await rm(folder, { recursive: true, force: true });
  }
}
