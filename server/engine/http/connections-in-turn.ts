import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import { networkOf } from '../session/network.ts';

/** So many connections of one network are begun with, before everybody's work goes on. */
const AT_ONCE = 4;
/** What it costs to close one that has ended while it waited, as a part of a connection. */
const ENDED = 1 / 8;
/** What is read of a connection that waits: its request, and whether it has ended. */
const MOST_PACKETS = 2;

interface Turn {
  begun: number;
  /** With what has come in meanwhile. */
  readonly waiting: [socket: Socket, packets: (Buffer | null)[]][];
}

/**
 * New connections of one network wait for each other. Thousands that end at once would otherwise keep everybody's waiting
 * who opens the app.
 */
export function takeConnectionsInTurn(http: Server): void {
  const turns = new Map<string, Turn>();
  const listeners = http.listeners('connection') as ((socket: Socket) => void)[];
  const begin = (socket: Socket) => listeners.forEach((listener) => void listener.call(http, socket));

  function nextTurn(network: string, turn: Turn): void {
    turn.begun = 0;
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
    if (turn.begun) setImmediate(nextTurn, network, turn);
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
