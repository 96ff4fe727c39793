import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { Readable } from 'node:stream';
import { beforeParsing } from './before-parsing.ts';
import { cutOff } from './connections-in-turn.ts';

/** Browsers and proxies wait for each reply before they send the next request. */
const MOST_WAITING = 20;
/** So many bytes can hold only some short requests. */
const PART = 500;

/** How many bytes are sure to follow of the body that is being sent. They hold no requests. */
const bodiesLeft = new WeakMap<Socket, number>();

/** What comes in is parsed in one go, whatever it holds. So it comes in parts, until there are too many requests or chunks. */
function cutOffFloods(socket: Socket): void {
  const left = () => bodiesLeft.get(socket) ?? 0;
  beforeParsing(socket, (packet, parse) => {
    const length = packet.length > left() ? PART : packet.length;
    for (let i = 0; i < packet.length && !socket.destroyed; i += length) parse(packet.subarray(i, i + length));
    // Of a body that has begun with this packet, that leaves out as much as its head is long.
    bodiesLeft.set(socket, left() - packet.length);
  });
  // Until somebody listens, the parser takes what comes in before the socket does.
  const ignore = () => undefined;
  socket.on('data', ignore).off('data', ignore);
}

/** Whoever sends more chunks than these writes longer ones, in bytes. */
const MOST_CRUMBS = 100;
const CRUMB = 200;

/** A body may come in chunks of any size, and each is handled by itself: many tiny ones would stop everybody. */
function cutOffCrumbs(request: IncomingMessage): void {
  let chunks = 0;
  let bytes = 0;
  request.push = (chunk: Buffer | null) => {
    bytes += chunk?.length ?? 0;
    if (++chunks <= MOST_CRUMBS || bytes > chunks * CRUMB) return Readable.prototype.push.call(request, chunk);
    cutOff(request.socket);
    return false;
  };
}

/** Begins with a connection's next request when the reply to the one before has left: they are answered in their order. */
export function takeRequestsInOrder(http: Server): void {
  const waiting = new WeakMap<Socket, (() => void)[]>();
  const [answer] = http.listeners('request') as [(request: IncomingMessage, reply: ServerResponse) => void];
  http.on('connection', cutOffFloods);
  http.off('request', answer).on('request', (request: IncomingMessage, reply: ServerResponse) => {
    const { socket, headers } = request;
    if (headers['transfer-encoding']) cutOffCrumbs(request);
    else bodiesLeft.set(socket, Number(headers['content-length'] ?? 0));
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
    } else if (line.push(begin) > MOST_WAITING) cutOff(socket);
  });
}
