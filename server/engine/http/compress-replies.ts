import { Readable } from 'node:stream';
import { promisify } from 'node:util';
import { createGzip, gzip } from 'node:zlib';
import type { FastifyInstance } from 'fastify';

const compress = promisify(gzip);
/** Shorter replies fit into a few packets anyway. */
const WORTH_IT = 4000;
const FAST = { level: 3 };

/** Lists and published files compress to about a tenth. */
export function compressReplies(http: FastifyInstance): void {
  http.addHook('onSend', async (request, reply, payload) => {
    const isJson = String(reply.getHeader('content-type')).includes('json');
    const length = typeof payload === 'string' ? payload.length : Number(reply.getHeader('content-length') ?? Infinity);
    const accepts = /\bgzip\b/.test(String(request.headers['accept-encoding']));
    if (
      !isJson ||
      length < WORTH_IT ||
      !accepts ||
      reply.statusCode !== 200 ||
      request.method === 'HEAD' ||
      reply.hasHeader('content-encoding')
    )
      return payload;
    reply.header('content-encoding', 'gzip').header('vary', 'accept-encoding').removeHeader('content-length');
    if (payload instanceof Readable) return payload.pipe(createGzip(FAST));
    return compress(payload as string, FAST);
  });
}
