import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { beforeParsing } from './before-parsing.ts';

/** Browsers and proxies wait for each reply before they send the next request. */
const MOST_WAITING = 20;
const VERSION = ' HTTP/1.';
const [CR, LF] = Buffer.from('\r\n');

/** Whether a packet holds more requests than may wait. All of them would be parsed in one go. */
function hasTooMany(packet: Buffer): boolean {
  let requests = 0;
  for (let i = packet.indexOf(VERSION); i !== -1; i = packet.indexOf(VERSION, i + VERSION.length)) {
    const end = packet[i + VERSION.length + 1];
    if ((end === CR || end === LF) && ++requests > MOST_WAITING) return true;
  }
  return false;
}

function cutOffFloods(socket: Socket): void {
  beforeParsing(socket, (packet, parse) => (hasTooMany(packet) ? void socket.destroy() : parse()));
  // Until somebody listens, the parser takes what comes in before the socket does.
  const ignore = () => undefined;
  socket.on('data', ignore).off('data', ignore);
}

/** Begins with a connection's next request when the reply to the one before has left: they are answered in their order. */
export function takeRequestsInOrder(http: Server): void {
  const waiting = new WeakMap<Socket, (() => void)[]>();
  const [answer] = http.listeners('request') as [(request: IncomingMessage, reply: ServerResponse) => void];
  http.on('connection', cutOffFloods);
  http.off('request', answer).on('request', (request: IncomingMessage, reply: ServerResponse) => {
    const { socket } = request;
    const begin = () => {
      reply.once('close', () => {
        const next = waiting.get(socket)!.shift();
        if (!next) waiting.delete(socket);
        else if (!socket.destroyed) setImmediate(next);
      });
      answer.call(http, request, reply);
    };
    const line = waiting.get(socket);
    if (!line) {
      waiting.set(socket, []);
      begin();
    } else if (line.push(begin) > MOST_WAITING) socket.destroy();
  });
}
