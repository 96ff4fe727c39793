import { Socket } from 'node:net';

/** Decides about each packet that comes in on a connection. The next one is read once this one has been parsed. */
export function beforeParsing(socket: Socket, decide: (packet: Buffer, parse: () => void) => void): void {
  const push = (packet: Buffer | null) => Socket.prototype.push.call(socket, packet);
  socket.push = (packet: Buffer | null) => {
    if (!packet) return push(packet);
    let wantsMore = false;
    decide(packet, () => void (wantsMore = push(packet)));
    return wantsMore;
  };
}
