import { statSync } from 'node:fs';
import { Readable } from 'node:stream';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

interface KeptFile {
  readonly version: string;
  readonly headers: ReturnType<FastifyReply['getHeaders']>;
  readonly content: Buffer;
}

/** Headers that ask for a part of a file, or for none of it. */
const CHOOSING = ['range', 'if-none-match', 'if-modified-since'];
const LARGEST = 1_000_000;
const MOST = 64_000_000;

const look = (file: string) => statSync(file, { throwIfNoEntry: false });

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
      keep({ headers: reply.getHeaders(), content });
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
    const encodings = String(request.headers['accept-encoding'] ?? '');
    if (request.method !== 'GET' || CHOOSING.some((name) => request.headers[name]) || encodings.includes('q='))
      return false;
    const offered = encodings.split(/[\s,]+/);
    const accepted = ['br', 'gzip'].filter((name) => offered.includes(name)).join();
    // What is sent now is sent to others, too: it may depend on nothing else that this request names.
    request.raw.headers['accept-encoding'] = accepted;
    const key = `${file} ${accepted}`;
    for (; ; await this.#loading.get(key)) {
      const found = [file, ...changingIt].map(look);
      if (!found[0] || found[0].size > LARGEST || reply.raw.destroyed) return false;
      const version = found.map((one) => `${one?.mtimeMs} ${one?.ino}`).join();
      const known = this.#kept.get(key);
      if (known?.version === version) {
        reply.headers(known.headers).send(known.content);
        return true;
      }
      if (this.#loading.has(key)) continue;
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
