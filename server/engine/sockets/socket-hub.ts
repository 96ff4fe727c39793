import type { Server as HttpServer } from 'node:http';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { Server as SocketServer, type Socket } from 'socket.io';
import { LIMITS } from '../gate.ts';
import { Sender } from '../http/sender.ts';
import { TooMuchAtOnce } from '../quota.ts';
import type { Server } from '../server.ts';
import { isGuest, senderOf, type Caller } from '../session/caller.ts';
import type { SocketEvent } from './socket-event.ts';

export interface Connection {
  /** Per-connection state, shared by its events. */
  readonly memory: Map<string, unknown>;
  readonly closed: Promise<unknown>;
  /** Sends to this device alone. */
  emit(event: string, payload: unknown): void;
}

/** A client that answers pings but reads nothing would otherwise collect all that is sent to it. */
const MOST_UNREAD = 4_000_000;

/** Cuts a connection off when too much waits for it. The app connects again, and reads what it has missed. */
function limitUnread({ conn }: Socket): void {
  let unread = 0;
  conn.on('packetCreate', ({ data }: { data?: string | Buffer }) => {
    unread += data?.length ?? 0;
    if (unread > MOST_UNREAD) conn.close(true);
  });
  // What was written before has left by now.
  conn.on('flush', () => (unread = 0));
}

/** Events carry ids, figures and the offers of calls. */
const LARGEST_MESSAGE = 100_000;
const SENT_WITHIN_MS = 10_000;
/** Socket.IO's mark of a client that leaves. */
const LEAVE = '1';

/** What a client's packets come by. */
type Transport = Socket['conn'];

/** Messages are parsed one after the other while everybody waits, so whoever sends too much is cut off before that. */
class IncomingMessages {
  readonly #people = new WeakMap<Transport, string>();
  readonly #sent = new Map<Transport | string, number>();
  #since = 0;

  watch(transport: Transport): void {
    transport.on('packet', (packet: { data?: string | Buffer }) => {
      const person = this.#people.get(transport);
      const most = LIMITS[person ? 'person' : 'network'].messages;
      if (!this.isTooMuch(person ?? transport, packet.data?.length ?? 0, most)) return;
      packet.data = LEAVE;
      transport.close(true);
    });
  }

  isTooMuch(sender: Transport | string, length: number, most: number): boolean {
    if (Date.now() - this.#since > SENT_WITHIN_MS) {
      this.#since = Date.now();
      this.#sent.clear();
    }
    const sent = (this.#sent.get(sender) ?? 0) + length;
    this.#sent.set(sender, sent);
    return sent > most;
  }

  isFrom(caller: Caller, transport: Transport): void {
    if (!isGuest(caller)) this.#people.set(transport, senderOf(caller));
  }
}

/** Writing to a connection takes far longer than what is written, and everybody else is answered in between. */
const AT_A_TIME = 20;

const sessionRoom = (sessionId: string) => `session:${sessionId}`;
const enterpriseRoom = (enterpriseId: number) => `enterprise:${enterpriseId}`;

/**
 * Sends named events to people. A connection joins only the rooms of its own session and enterprise: what callers call
 * a room is an event's name, and who receives it is decided when it is sent.
 */
export class SocketHub {
  readonly #io: SocketServer;
  readonly #incoming = new IncomingMessages();
  readonly #devices = new Map<number, Set<Socket>>();
  readonly #waiting: (() => void)[] = [];

  constructor(http: HttpServer, server: Server, events: readonly SocketEvent[]) {
    this.#io = new SocketServer(http, { cors: { origin: '*' }, maxHttpBufferSize: LARGEST_MESSAGE });
    this.#io.engine.on('connection', (transport: Transport) => this.#incoming.watch(transport));
    const tokenOf = (socket: Socket) => String(socket.handshake.query['token'] ?? '');
    this.#io.use((socket, next) => {
      server.sessions
        .caller(server.database, tokenOf(socket), new Date())
        .then((caller) => {
          socket.data.caller = caller;
          if (caller) this.#incoming.isFrom(caller, socket.conn);
          next(caller ? undefined : new Error('Not signed in'));
        })
        .catch((error: unknown) => {
          server.log('socket', error);
          // A refusal would be final. After a lost connection the app tries again.
          socket.conn.close(true);
        });
    });
    this.#io.on('connection', (socket: Socket) => {
      const caller = socket.data.caller as Caller;
      limitUnread(socket);
      const connection: Connection = {
        memory: new Map(),
        closed: new Promise((resolve) => socket.once('disconnect', resolve)),
        emit: (event, payload) => this.#later(() => socket.emit(event, payload)),
      };
      this.#addDevice(caller.profileId, socket);
      void socket.join([enterpriseRoom(caller.enterprise.enterprise_id), sessionRoom(caller.sessionId)]);
      const callerNow = () => server.sessions.connected(server.database, tokenOf(socket), new Date());
      // The session may have ended while the connection was made.
      let latest = callerNow();
      latest.then(
        (known) => known ?? socket.disconnect(true),
        (error: unknown) => server.log('socket', error),
      );
      for (const { event, receive } of events)
        socket.on(event, async (payload: unknown) => {
          try {
            // A session can end, and a role change, while the connection stays open. Events keep their order.
            latest = latest.then(callerNow, callerNow);
            const sender = await latest;
            if (!sender) socket.disconnect(true);
            else if (!isGuest(sender))
              await new Sender(sender, server.gate).during(() => receive(payload, sender, connection, server));
          } catch (error) {
            if (error instanceof TooMuchAtOnce) socket.conn.close(true);
            else server.log(`socket ${event}`, error);
          }
        });
    });
  }

  #addDevice(profileId: number, socket: Socket): void {
    const devices = this.#devices.get(profileId) ?? new Set();
    this.#devices.set(profileId, devices.add(socket));
    socket.once('disconnect', () => {
      devices.delete(socket);
      if (!devices.size && this.#devices.get(profileId) === devices) this.#devices.delete(profileId);
    });
  }

  #devicesOf(profileIds: readonly number[]): Socket[] {
    return [...new Set(profileIds)].flatMap((id) => [...(this.#devices.get(id) ?? [])]);
  }

  toProfiles(profileIds: readonly number[], event: string, payload: unknown): void {
    this.#send(this.#devicesOf(profileIds), event, payload);
  }

  #send(devices: readonly Socket[], event: string, payload: unknown): void {
    const ids = devices.map(({ id }) => id);
    for (let i = 0; i < ids.length; i += AT_A_TIME)
      this.#later(() => this.#io.to(ids.slice(i, i + AT_A_TIME)).emit(event, payload));
  }

  /** Whoever has caused it is answered first. It keeps the order. */
  #later(run: () => void): void {
    if (this.#waiting.push(run) === 1) void this.#runWaiting();
  }

  async #runWaiting(): Promise<void> {
    while (this.#waiting.length) {
      await nextTurn();
      // The more waits, the more of it runs in one turn, so that it never piles up.
      const some = this.#waiting.splice(0, Math.ceil(this.#waiting.length / 50));
      // One that fails is logged, and the others go on.
      for (const run of some) void Promise.resolve().then(run);
    }
  }

  connectedProfiles(): number[] {
    return [...this.#devices.keys()];
  }

  /** For an audience that is no list of people. Roles are those at the time of connecting. */
  toCallers(isAddressed: (caller: Caller) => boolean, event: string, payload: unknown): void {
    const all = [...this.#io.sockets.sockets.values()];
    const addressed = all.filter(({ data }) => isAddressed(data.caller as Caller));
    this.#send(addressed, event, payload);
  }

  /** Ends the connections of people whose sessions are over. What was sent before still reaches them. */
  disconnect(profileIds: readonly number[]): void {
    const devices = this.#devicesOf(profileIds);
    this.#later(() => devices.forEach((device) => device.disconnect(true)));
  }

  disconnectEnterprise(enterpriseId: number): void {
    this.#later(() => this.#io.in(enterpriseRoom(enterpriseId)).disconnectSockets(true));
  }

  /** Ends the connections of one session. */
  end(sessionId: string): void {
    this.#later(() => this.#io.in(sessionRoom(sessionId)).disconnectSockets(true));
  }

  async close(): Promise<void> {
    await this.#io.close();
  }
}
