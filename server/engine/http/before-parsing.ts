import { Socket } from 'node:net';

/** Decides when each packet that comes in on a connection is parsed. The next one is read after that. */
export function beforeParsing(socket: Socket, decide: (packet: Buffer, parse: (part: Buffer) => void) => void): void {
  const push = (packet: Buffer | null) => Socket.prototype.push.call(socket, packet);
  socket.push = (packet: Buffer | null) => {
    if (!packet) return push(packet);
    let wantsMore = false;
    decide(packet, (part) => void (wantsMore = push(part)));
    return wantsMore;
  };
}
