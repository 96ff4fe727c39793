import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import { networkOf } from '../session/network.ts';

/** So many connections of one network are begun with, before everybody's work goes on. */
const AT_ONCE = 4;
/** What it costs to close one that has ended while it waited, and what one has cost that is cut off, in connections. */
const ENDED = 1 / 8;
const CUT_OFF = 20;
/** What is read of a connection that waits: its request, and whether it has ended. */
const MOST_PACKETS = 2;

interface Turn {
  begun: number;
  /** With what has come in meanwhile. */
  readonly waiting: [socket: Socket, packets: (Buffer | null)[]][];
}

const turns = new Map<string, Turn>();

/** Ends a connection that sends what would stop everybody. Its network's next ones wait for that. */
export function cutOff(socket: Socket): void {
  const turn = turns.get(networkOf(socket.remoteAddress ?? ''));
  if (turn) turn.begun = CUT_OFF;
  socket.destroy();
}

/**
 * New connections of one network wait for each other. Thousands that end at once would otherwise keep everybody's waiting
 * who opens the app.
 */
export function takeConnectionsInTurn(http: Server): void {
  const listeners = http.listeners('connection') as ((socket: Socket) => void)[];
  const begin = (socket: Socket) => listeners.forEach((listener) => void listener.call(http, socket));

  function nextTurn(network: string, turn: Turn): void {
    turn.begun = Math.max(0, turn.begun - AT_ONCE);
    while (turn.begun < AT_ONCE && turn.waiting.length) {
      const [socket, packets] = turn.waiting.shift()!;
      const hasEnded = socket.destroyed || packets.includes(null);
      turn.begun += hasEnded ? ENDED : 1;
      if (hasEnded) {
        socket.destroy();
        continue;
      }
      delete (socket as Partial<Socket>).push;
      begin(socket);
      for (const packet of packets) socket.push(packet);
    }
    if (turn.begun || turn.waiting.length) setImmediate(nextTurn, network, turn);
    else turns.delete(network);
  }

  http.removeAllListeners('connection').on('connection', (socket: Socket) => {
    const network = networkOf(socket.remoteAddress ?? '');
    const turn = turns.get(network) ?? { begun: 0, waiting: [] };
    if (!turns.has(network)) {
      turns.set(network, turn);
      setImmediate(nextTurn, network, turn);
    }
    if (turn.begun < AT_ONCE && !turn.waiting.length) {
      turn.begun++;
      return begin(socket);
    }
    const packets: (Buffer | null)[] = [];
    turn.waiting.push([socket, packets]);
    socket.on('error', () => undefined);
    socket.push = (packet: Buffer | null) => packets.push(packet) < MOST_PACKETS;
  });
}
