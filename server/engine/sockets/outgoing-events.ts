import type { Socket } from 'socket.io';

/** At most this part of the time goes into writing to sockets: what comes up between is gathered. */
const WRITING_PART = 1 / 5;
const LONGEST_PAUSE_MS = 200;

/** Socket.IO's text for an event, which it would else make anew for each connection. */
const packetOf = (event: string, payload: unknown) => `2${JSON.stringify([event, payload])}`;

/** A whole message in one WebSocket frame (RFC 6455), as servers send it: unmasked. "4" is Engine.IO's mark of a message. */
export function frameOf(packet: string): Buffer {
  const length = Buffer.byteLength(packet) + 1;
  const head = length < 126 ? 2 : length < 65_536 ? 4 : 10;
  const frame = Buffer.allocUnsafe(head + length);
  frame[0] = 0x81;
  frame[1] = head === 2 ? length : head === 4 ? 126 : 127;
  if (head === 4) frame.writeUInt16BE(length, 2);
  if (head === 10) frame.writeBigUInt64BE(BigInt(length), 2);
  frame.write(`4${packet}`, head);
  return frame;
}

interface Outgoing {
  readonly packet: string;
  readonly frame: Buffer;
}

/**
 * Events on their way to many connections. Each write to a socket costs the server far more than what is in it, so all
 * events that a connection gets within a moment leave in one. With few people connected a moment is less than 1 ms.
 */
export class OutgoingEvents {
  #waiting = new Map<Socket, Outgoing[]>();
  #timer?: ReturnType<typeof setTimeout>;
  #next = 0;

  send(sockets: Iterable<Socket>, event: string, payload: unknown): void {
    let outgoing: Outgoing | undefined;
    for (const socket of sockets) {
      if (!outgoing) {
        const packet = packetOf(event, payload);
        outgoing = { packet, frame: frameOf(packet) };
      }
      const known = this.#waiting.get(socket);
      if (known) known.push(outgoing);
      else this.#waiting.set(socket, [outgoing]);
    }
    if (outgoing) this.#timer ??= setTimeout(() => this.flush(), Math.max(0, this.#next - performance.now()));
  }

  /** Sends what is waiting now. */
  flush(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const start = performance.now();
    const waiting = this.#waiting;
    this.#waiting = new Map();
    for (const [socket, events] of waiting) if (socket.connected) write(socket, events);
    const end = performance.now();
    this.#next = end + Math.min(LONGEST_PAUSE_MS, (end - start) / WRITING_PART);
  }
}

function write({ conn }: Socket, events: readonly Outgoing[]): void {
  if (conn.transport.name !== 'websocket') for (const { packet } of events) conn.write(packet);
  else {
    // Frames that are encoded already go out as they are; the text is only counted.
    const options = { wsPreEncodedFrame: [Buffer.concat(events.map(({ frame }) => frame))] };
    conn.write(events.map(({ packet }) => packet).join(''), options as object);
  }
}
