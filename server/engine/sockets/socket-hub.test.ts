import { createServer } from 'node:http';
import { connect, type AddressInfo } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { io } from 'socket.io-client';
import { expect, test, vi } from 'vitest';
import { Gate } from '../gate.ts';
import type { Server } from '../server.ts';
import { eventually } from '../testing/eventually.ts';
import { socketEvent, type SocketEvent } from './socket-event.ts';
import { SocketHub } from './socket-hub.ts';

const MEGABYTE = 'x'.repeat(1_000_000);

/** The token is the profile's id. */
const personOf = async (_db: unknown, token: string) => ({
  profileId: Number(token),
  enterprise: { enterprise_id: 1 },
  userId: token,
  sessionId: token,
});
const people = { caller: personOf, connected: personOf };

const startHub = async (...events: SocketEvent[]) => {
  const http = createServer();
  const server = { sessions: people, gate: new Gate(1), log: console.error };
  const hub = new SocketHub(http, server as unknown as Server, events);
  const { port } = await new Promise<AddressInfo>((listens) =>
    http.listen(0, '127.0.0.1', () => listens(http.address() as AddressInfo)),
  );
  return { hub, port };
};

test('what somebody is sent before they are disconnected still arrives, in its order', async () => {
  const { hub, port } = await startHub();
  const device = io(`http://127.0.0.1:${port}`, { query: { token: 1 }, reconnection: false });
  const heard: unknown[][] = [];
  device.onAny((...event: unknown[]) => heard.push(event));
  await eventually(() => expect(hub.connectedProfiles()).toEqual([1]));
  const ended = new Promise((ends) => device.once('disconnect', ends));
  hub.toProfiles([2, 1, 1], 'own', { text: 'Grüße' });
  hub.toProfiles([2], 'own', { text: 'to nobody here' });
  hub.toCallers(({ profileId }) => profileId === 1, 'all', { text: 'x'.repeat(70_000) });
  hub.disconnect([1]);
  await ended;
  expect(heard).toEqual([
    ['own', { text: 'Grüße' }],
    ['all', { text: 'x'.repeat(70_000) }],
  ]);
  expect(hub.connectedProfiles()).toEqual([]);
  await hub.close();
});

test('whoever connects while the database is away gets in once it is back, and whoever is refused stays away', async () => {
  const { hub, port } = await startHub();
  const identify = vi.spyOn(people, 'caller').mockRejectedValueOnce(new Error('The database is away'));
  const device = io(`http://127.0.0.1:${port}`, { query: { token: 1 } });
  await eventually(() => expect(hub.connectedProfiles()).toEqual([1]));
  device.close();

  identify.mockResolvedValueOnce(undefined as never);
  const stranger = io(`http://127.0.0.1:${port}`, { query: { token: 2 }, forceNew: true });
  const refusal = await new Promise<Error>((refused) => stranger.once('connect_error', refused));
  expect([refusal.message, stranger.active]).toEqual(['Not signed in', false]);
  await hub.close();
});

test('a client that reads nothing is cut off before much waits for it, and so is one that sends too much', async () => {
  const { hub, port } = await startHub();
  const reader = io(`http://127.0.0.1:${port}`, { query: { token: 1 }, transports: ['websocket'] });
  let heard = 0;
  reader.on('news', () => heard++);

  const deaf = connect(port, '127.0.0.1');
  deaf.on('error', () => undefined);
  deaf.write(
    'GET /socket.io/?EIO=4&transport=websocket&token=2 HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\n' +
      'Upgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n',
  );
  // The packet "40", which joins the namespace, in a frame masked with zeros.
  deaf.write(Buffer.from([0x81, 0x82, 0, 0, 0, 0, 0x34, 0x30]));
  deaf.pause();
  await eventually(() => expect(hub.connectedProfiles().sort()).toEqual([1, 2]));

  let sent = 0;
  for (; hub.connectedProfiles().includes(2) && sent < 100; sent++) {
    hub.toProfiles([1, 2], 'news', MEGABYTE);
    while (heard <= sent) await pause(1);
  }
  expect(sent).toBeLessThan(100);
  expect(hub.connectedProfiles()).toEqual([1]);
  deaf.destroy();

  const ended = new Promise((ends) => reader.once('disconnect', ends));
  reader.io.reconnection(false);
  for (let i = 0; i < 20; i++) reader.emit('flood', 'x'.repeat(90_000));
  expect(await ended).toBe('transport close');
  reader.close();
  await hub.close();
});

test('a client is cut off when hundreds of its events wait to be dealt with', async () => {
  const work = Promise.withResolvers<void>();
  let begun = 0;
  const slow = socketEvent('slow', () => (begun++, work.promise));
  const { hub, port } = await startHub(slow);
  const [eager, calm] = [1, 2].map((token) =>
    io(`http://127.0.0.1:${port}`, { query: { token }, transports: ['websocket'], reconnection: false }),
  );
  await eventually(() => expect(hub.connectedProfiles().sort()).toEqual([1, 2]));
  const ended = new Promise((ends) => eager!.once('disconnect', ends));
  for (let i = 0; i < 1000; i++) eager!.emit('slow');
  expect(await ended).toBe('transport close');
  const before = begun;
  calm!.emit('slow');
  await eventually(() => expect(begun).toBe(before + 1));
  work.resolve();
  calm!.close();
  await hub.close();
});

test('what a person sends counts for all their connections, and before joining next to nothing may come', async () => {
  const { hub, port } = await startHub();
  const devices = [1, 1, 1, 2].map((token) =>
    io(`http://127.0.0.1:${port}`, { query: { token }, transports: ['websocket'], reconnection: false }),
  );
  await eventually(() => expect(devices.every(({ connected }) => connected)).toBe(true));
  const ended = Promise.race(devices.slice(0, 3).map((one) => new Promise((ends) => one.once('disconnect', ends))));
  for (const device of devices) for (let i = 0; i < 5; i++) device.emit('flood', 'x'.repeat(90_000));
  expect(await ended).toBe('transport close');

  const stranger = new WebSocket(`ws://127.0.0.1:${port}/socket.io/?EIO=4&transport=websocket&token=3`);
  const closed = new Promise((closes) => (stranger.onclose = closes));
  stranger.onopen = () => stranger.send(`40{"a":"${'x'.repeat(20_000)}"}`);
  await closed;
  expect(hub.connectedProfiles()).not.toContain(3);
  expect(devices[3]!.connected).toBe(true);
  for (const device of devices) device.close();
  await hub.close();
});
