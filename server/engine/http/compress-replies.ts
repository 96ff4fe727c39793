import { pipeline, Readable } from 'node:stream';
import { promisify } from 'node:util';
import { createGzip, gzip, gzipSync } from 'node:zlib';
import type { FastifyInstance, FastifyRequest } from 'fastify';

const compress = promisify(gzip);
/** Shorter replies fit into a few packets anyway. */
const WORTH_IT = 4000;
/** With more memory, which zlib takes and gives back for each reply, that would take ten times as long as compressing it. */
const FAST = { level: 3, memLevel: 7 };
/** Up to here, handing the work to another thread takes this one longer than doing it. */
const AT_ONCE = 50_000;

/** "gzip;q=0" says that it doesn't. */
export const takesGzip = ({ headers }: FastifyRequest) =>
  /\bgzip\b(?!\s*;\s*q=0)/.test(String(headers['accept-encoding']));

/** Lists and published files compress to about a tenth. */
export function compressReplies(http: FastifyInstance): void {
  http.addHook('onSend', async (request, reply, payload) => {
    const isJson = String(reply.getHeader('content-type')).includes('json');
    const length = typeof payload === 'string' ? payload.length : Number(reply.getHeader('content-length') ?? Infinity);
    if (
      !isJson ||
      length < WORTH_IT ||
      !takesGzip(request) ||
      reply.statusCode !== 200 ||
      request.method === 'HEAD' ||
      reply.hasHeader('content-encoding')
    )
      return payload;
    reply.header('content-encoding', 'gzip').header('vary', 'accept-encoding').removeHeader('content-length');
    // Piece by piece: some megabytes at once would occupy one of the few threads that also read and write files.
    if (payload instanceof Readable) return pipeline(payload, createGzip(FAST), () => undefined);
    return length > AT_ONCE ? compress(payload as string, FAST) : gzipSync(payload as string, FAST);
  });
}
