import { AsyncLocalStorage } from 'node:async_hooks';
import { statSync } from 'node:fs';
import type { IncomingHttpHeaders } from 'node:http';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

interface KeptFile {
  readonly version: string;
  readonly headers: Partial<ReturnType<FastifyReply['getHeaders']>>;
  readonly content: Buffer;
}

/** Headers that are set anew for each reply. */
const OF_ITS_CONNECTION = ['connection', 'content-length', 'date', 'keep-alive', 'transfer-encoding'];
/** Its requests wait behind nobody's. */
const NOBODYS_ADDRESS = '0.0.0.0';

const LARGEST = 1_000_000;
const MOST = 64_000_000;

const look = (file: string) => statSync(file, { throwIfNoEntry: false });

/** The encodings that a client takes: it may refuse one by a weight of 0. */
const offeredBy = (accepted = '') =>
  accepted
    .split(',')
    .filter((one) => !/;\s*q=0(\.0*)?\s*$/.test(one))
    .map((one) => one.split(';')[0]!.trim());

/** The whole file, the part that is asked for, or nothing where the client has it already. */
function contentFor(asked: IncomingHttpHeaders, reply: FastifyReply, { content, headers }: KeptFile): Buffer | null {
  const { etag } = headers;
  if (etag && asked['if-none-match'] === etag) {
    reply.code(304);
    return null;
  }
  const { length } = content;
  // What follows on the part of another version would be of no use.
  const isSame = !asked['if-range'] || asked['if-range'] === etag;
  const [, first, last] = (isSame && /^bytes=(\d+)-(\d*)$/.exec(asked.range ?? '')) || [];
  const from = Number(first);
  const to = Math.min(length - 1, Number(last || length));
  if (first === undefined || from > to) return content;
  reply.code(206).header('content-range', `bytes ${from}-${to}/${length}`);
  return content.subarray(from, to + 1);
}

/** Set while a file is loaded for everybody who asks for it. */
const loading = new AsyncLocalStorage<true>();

/**
 * What everybody loads at each start stays in memory as it is sent. Hundreds of people open the app at the same moment, and
 * the few threads that read files would keep everybody's changes waiting.
 */
export class KeptFiles {
  readonly #http: FastifyInstance;
  readonly #kept = new Map<string, KeptFile>();
  readonly #loads = new Map<string, Promise<KeptFile | undefined>>();
  #bytes = 0;

  constructor(http: FastifyInstance) {
    this.#http = http;
  }

  /** Whether it has replied with the file. The server loads it once, by a request of its own that others reply to. */
  async reply(
    request: FastifyRequest,
    reply: FastifyReply,
    file: string,
    changingIt: readonly string[] = [],
  ): Promise<boolean> {
    if (request.method !== 'GET' || loading.getStore()) return false;
    const offered = offeredBy(request.headers['accept-encoding'] as string | undefined);
    const accepted = ['br', 'gzip'].filter((name) => offered.includes(name)).join();
    const found = [file, ...changingIt].map(look);
    if (!found[0] || found[0].size > LARGEST) return false;
    const version = found.map((one) => `${one?.mtimeMs} ${one?.ino}`).join();
    const kept = await this.#find(`${file} ${accepted}`, version, request.raw.url!, accepted);
    // Nobody waits for it any more.
    if (reply.raw.destroyed) reply.hijack();
    else if (!kept) return false;
    else reply.headers(kept.headers).send(contentFor(request.headers, reply, kept));
    return true;
  }

  async #find(key: string, version: string, url: string, accepted: string): Promise<KeptFile | undefined> {
    const known = this.#kept.get(key);
    if (known?.version === version) return known;
    const load = `${key} ${version}`;
    if (!this.#loads.has(load))
      this.#loads.set(
        load,
        this.#load(url, accepted, version).then((file) => {
          this.#loads.delete(load);
          if (file) this.#keep(key, file);
          return file;
        }),
      );
    return this.#loads.get(load);
  }

  async #load(url: string, accepted: string, version: string): Promise<KeptFile | undefined> {
    const request = { url, headers: { 'accept-encoding': accepted }, remoteAddress: NOBODYS_ADDRESS };
    const reply = await loading.run(true, async () => await this.#http.inject(request)).catch(() => undefined);
    if (reply?.statusCode !== 200) return undefined;
    const headers = Object.entries(reply.headers).filter(([name]) => !OF_ITS_CONNECTION.includes(name));
    return { version, headers: Object.fromEntries(headers), content: reply.rawPayload };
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
