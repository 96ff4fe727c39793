/*
 * Checks the life of a socket connection and the routing of its events against a fake
 * `socket.io-client`. Each fake socket records its token, its sent messages and whether it is
 * open, and lands in one list that the tests read. Because the service loads the client lazily, a
 * test awaits `connections` before it looks at a socket.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { SocketService } from './socket-service.ts';

interface FakeSocket {
  readonly token: string;
  readonly sent: [event: string, payload: unknown][];
  open: boolean;
  receive(event: string, payload: unknown): void;
}
/**
 * `vi.mock` is moved above the imports, so the list that its factory fills is created by
 * `vi.hoisted` to exist in time.
 */
const { sockets } = vi.hoisted(() => ({ sockets: [] as FakeSocket[] }));
vi.mock('socket.io-client', () => ({
  io: (_url: string, { query }: { query: { token: string } }) => {
    const socket = {
      token: query.token,
      sent: [] as FakeSocket['sent'],
      open: true,
      receive: (_event: string, _payload: unknown): void => undefined,
      // The service's catch-all listener replaces the no-op, so a test that calls `receive` plays
      // the server.
      onAny: (listener: FakeSocket['receive']) => (socket.receive = listener),
      on: () => undefined,
      emit: (...message: FakeSocket['sent'][number]) => socket.sent.push(message),
      close: () => (socket.open = false),
    };
    sockets.push(socket);
    return socket;
  },
}));

const signIn = (token: string) => localStorage.setItem(storageKeysEnum.TOKEN, token);
const connections = async () => {
  await vi.dynamicImportSettled();
  return sockets.map(({ token, open }) => `${token} ${open ? 'open' : 'closed'}`);
};

beforeEach(() => {
  localStorage.clear();
  sockets.length = 0;
  TestBed.resetTestingModule();
});

test('a connection keeps its token until it is discarded', async () => {
  const service = TestBed.inject(SocketService);
  service.init();
  expect(await connections()).toEqual([]);
  signIn('first');
  service.init();
  signIn('second');
  service.init();
  expect(await connections()).toEqual(['first open']);
  // `destroy` closes the socket but keeps the connection promise, so the next `init` returns
  // early. `reset` clears the promise and the token, which lets 'second' be used.
  service.destroy();
  service.init();
  expect(await connections()).toEqual(['first closed']);
  service.reset();
  service.init();
  expect(await connections()).toEqual(['first closed', 'second open']);
});

test('a stored session is connected at once, and one that ends meanwhile leaves nothing open', async () => {
  // The constructor already starts connecting, and `reset` runs before the client has loaded. Its
  // close waits on the same promise and so still reaches the late socket.
  signIn('first');
  TestBed.inject(SocketService).reset();
  expect(await connections()).toEqual(['first closed']);
});

test('events reach those who listen to their name, until the name or the session is given up', async () => {
  const service = TestBed.inject(SocketService);
  const heard: unknown[] = [];
  const listen = (event: string) => service.subscribeEvent(event).subscribe((payload) => heard.push(payload));
  listen('early');
  signIn('first');
  service.init();
  await connections();
  for (const event of ['early', 'late']) listen(event);
  const other = listen('late');
  sockets[0]!.receive('early', 1);
  sockets[0]!.receive('late', 2);
  other.unsubscribe();
  sockets[0]!.receive('late', 3);
  service.unSubscribeEvent('early');
  sockets[0]!.receive('early', 4);
  service.reset();
  sockets[0]!.receive('late', 5);
  // Payloads 1 and 2 have two listeners each, and 3 has one since `other` has left. For 4 and 5
  // the streams are already completed and removed.
  expect(heard).toEqual([1, 1, 2, 2, 3]);
});

test('a callee is named before each signal', async () => {
  signIn('first');
  const service = TestBed.inject(SocketService);
  // Nobody subscribes to the returned observable: the call itself sends the room, and emits
  // waiting for the connection keep their order.
  for (const callee of [57, 58]) {
    service.subscribeForAudioVideoCall(callee);
    service.emitForAudioVideoCall({ room: 'k3Tz' });
  }
  await connections();
  expect(sockets[0]!.sent).toEqual([
    ['setVideoAudioRoom', 'AUDIO_VIDEO_CALL,57'],
    ['video$send', { data: { room: 'k3Tz' } }],
    ['setVideoAudioRoom', 'AUDIO_VIDEO_CALL,58'],
    ['video$send', { data: { room: 'k3Tz' } }],
  ]);
});
