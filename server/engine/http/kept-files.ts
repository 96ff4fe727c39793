import { statSync } from 'node:fs';
import { Readable } from 'node:stream';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

interface KeptFile {
  readonly version: string;
  readonly headers: Partial<ReturnType<FastifyReply['getHeaders']>>;
  readonly content: Buffer;
}

const LARGEST = 1_000_000;
const MOST = 64_000_000;

const look = (file: string) => statSync(file, { throwIfNoEntry: false });

/** The encodings that a client takes: it may refuse one by a weight of 0. */
const offeredBy = (accepted = '') =>
  accepted
    .split(',')
    .filter((one) => !/;\s*q=0(\.0*)?\s*$/.test(one))
    .map((one) => one.split(';')[0]!.trim());

/** Sends the whole file, the part that is asked for, or word that the client has it already. */
function send({ headers }: FastifyRequest, reply: FastifyReply, kept: KeptFile): void {
  reply.headers(kept.headers);
  if (headers['if-none-match'] && headers['if-none-match'] === kept.headers['etag']) return void reply.code(304).send();
  const { length } = kept.content;
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? [];
  const from = Number(first);
  const to = Math.min(length - 1, Number(last || length));
  if (first === undefined || from > to) return void reply.send(kept.content);
  const part = kept.content.subarray(from, to + 1);
  reply.code(206).header('content-range', `bytes ${from}-${to}/${length}`).send(part);
}

/**
 * What everybody loads at each start stays in memory as it was last sent. Hundreds of people open the app at the same
 * moment, and the few threads that read files would keep everybody's changes waiting.
 */
export class KeptFiles {
  readonly #kept = new Map<string, KeptFile>();
  readonly #loading = new Map<string, Promise<void>>();
  readonly #wanted = new WeakMap<FastifyRequest, (file: Omit<KeptFile, 'version'>) => void>();
  #bytes = 0;

  constructor(http: FastifyInstance) {
    http.addHook('onSend', async (request, reply, payload) => {
      const keep = reply.statusCode === 200 ? this.#wanted.get(request) : undefined;
      if (!keep || !(payload instanceof Readable || Buffer.isBuffer(payload))) return payload;
      const content = payload instanceof Readable ? Buffer.concat((await payload.toArray()) as Buffer[]) : payload;
      const { 'content-length': _length, ...headers } = reply.getHeaders();
      keep({ headers, content });
      return content;
    });
  }

  /** Whether it has replied with the file. Otherwise the reply that is sent now is kept, and others wait for that. */
  async reply(
    request: FastifyRequest,
    reply: FastifyReply,
    file: string,
    changingIt: readonly string[] = [],
  ): Promise<boolean> {
    if (request.method !== 'GET') return false;
    const offered = offeredBy(request.raw.headers['accept-encoding'] as string | undefined);
    const accepted = ['br', 'gzip'].filter((name) => offered.includes(name)).join();
    const key = `${file} ${accepted}`;
    for (; ; await this.#loading.get(key)) {
      const found = [file, ...changingIt].map(look);
      if (!found[0] || found[0].size > LARGEST || reply.raw.destroyed) return false;
      const version = found.map((one) => `${one?.mtimeMs} ${one?.ino}`).join();
      const known = this.#kept.get(key);
      if (known?.version === version) {
        send(request, reply, known);
        return true;
      }
      if (this.#loading.has(key)) continue;
      if (request.headers.range) return false;
      // What is sent now is sent to others, too: it may depend on nothing else that this request names.
      const { 'if-none-match': _seen, 'if-modified-since': _since, ...headers } = request.raw.headers;
      request.raw.headers = { ...headers, 'accept-encoding': accepted };
      const { promise, resolve } = Promise.withResolvers<void>();
      this.#loading.set(key, promise);
      const end = () => {
        if (this.#loading.get(key) === promise) this.#loading.delete(key);
        resolve();
      };
      this.#wanted.set(request, (sent) => {
        this.#keep(key, { ...sent, version });
        end();
      });
      reply.raw.once('close', end);
      return false;
    }
  }

  #keep(key: string, file: KeptFile): void {
    this.#bytes += file.content.length - (this.#kept.get(key)?.content.length ?? 0);
    this.#kept.delete(key);
    this.#kept.set(key, file);
    for (const [oldest, { content }] of this.#kept) {
      if (this.#bytes <= MOST) break;
      this.#bytes -= content.length;
      this.#kept.delete(oldest);
    }
  }
}
