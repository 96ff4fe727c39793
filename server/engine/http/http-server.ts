import { createHash } from 'node:crypto';
import { readFile, rm } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { join, sep } from 'node:path';
import { Readable } from 'node:stream';
import fastifyMultipart from '@fastify/multipart';
import fastifyStatic from '@fastify/static';
import Fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import { publishedPlace } from '../publisher/published-paths.ts';
import { PRIVATE_FILES } from '../files/file-passes.ts';
import { IncomingFiles } from '../files/incoming-files.ts';
import { privateFile, type FileAddress } from '../files/private-file.ts';
import { readQuery } from '../records/list-request.ts';
import { servedCollections } from '../areas.ts';
import { PIECE_BYTES } from '../records/pieces.ts';
import type { Server } from '../server.ts';
import { comingFrom, NOBODY, type Caller } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { actionOf, answerRead, answerWrite, refuseUnread } from './collection-requests.ts';
import { compressReplies, takesGzip } from './compress-replies.ts';
import { CompressedFiles } from './compressed-files.ts';
import { refuseOddNames } from './odd-names.ts';
import { listReply } from './list-text.ts';
import { ENVIRONMENT_SCRIPT, installationOf, pagePolicy, SOCIAL_FEED, SOCIAL_FEED_POLICY } from './page-policy.ts';
import { parseJson } from './parse-json.ts';
import { readContent, TooMuch } from './read-content.ts';
import { readForm } from './read-form.ts';
import { badRequest, notFound, notSignedIn, Refusal } from './refusal.ts';
import { FileReply, PageReply, POST_AT_ONCE, Redirect, type RouteRequest } from './route.ts';
import { Sender } from './sender.ts';
import { staleCollections } from './stale-collections.ts';

declare module 'fastify' {
  interface FastifyRequest {
    /** Known before the body is read. */
    sender: Sender;
  }
}

/** Payment gateways' answers. */
const LARGEST_FORM_POST = 100 * 1024;
const LONGEST_REQUEST = 15 * 60_000;
const FOR_EVER = 'public, max-age=31536000, immutable';
/** Media and published files are user content and must never execute. */
const NO_SCRIPTS = "default-src 'none'; style-src 'unsafe-inline'; img-src 'self' data:; media-src 'self'; sandbox";
const FORMS_ONLY = `default-src 'none'; style-src 'unsafe-inline'; script-src 'sha256-${createHash('sha256').update(POST_AT_ONCE).digest('base64')}'`;

/** Doubled and trailing slashes and "?&" are ignored, since callers concatenate paths. */
const tidyUrl = (url: string): string => {
  const [path = '', ...rest] = url.split('?');
  const tidy = path.replace(/\/{2,}/g, '/').replace(/(.)\/$/, '$1');
  return rest.length ? `${tidy}?${rest.join('?')}` : tidy;
};

/** The builder puts a hash into the names of scripts, styles and fonts: they never change. */
const isHashed = (path: string) => !path.includes(`${sep}assets${sep}`) && /-[\w-]{8}\.\w+$/.test(path);

const queryOf = (request: FastifyRequest) => readQuery(request.raw.url?.split('?').slice(1).join('?') ?? '');

/** HEAD asks for a GET's headers only. */
const isReading = (request: FastifyRequest) => request.method === 'GET' || request.method === 'HEAD';

/** The bytes of a body that is no form with files. */
async function readText(request: FastifyRequest, payload: IncomingMessage, most: number): Promise<Buffer> {
  const tooLarge = new Refusal(413, 'The body is too large');
  if (Number(request.headers['content-length']) > most) throw tooLarge;
  try {
    const chunks = payload.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>;
    return await readContent(chunks, most, (bytes) => request.sender.count('text', bytes));
  } catch (error) {
    payload.resume();
    if (error instanceof Refusal) throw error;
    throw error instanceof TooMuch ? tooLarge : badRequest('The body was cut off');
  }
}

async function readRequest(request: FastifyRequest, incoming: IncomingFiles): Promise<RouteRequest> {
  const about = {
    origin: `${request.protocol}://${request.host}/`,
    ip: request.ip,
    agent: request.headers['user-agent'],
    seen: request.headers['if-match']?.replaceAll('"', ''),
    params: request.params as Record<string, string>,
    query: queryOf(request),
  };
  if (isReading(request)) return { ...about, body: {}, files: [] };
  if (request.isMultipart()) return { ...about, ...(await readForm(request, request.sender, incoming)) };
  const body = request.body ?? {};
  if (typeof body !== 'object' || Array.isArray(body)) throw badRequest('The body is no object');
  return { ...about, body: body as Record<string, unknown>, files: [] };
}

export async function createHttpServer(server: Server): Promise<FastifyInstance> {
  const incomingFolder = join(server.settings.dataFolder, 'incoming');
  // Uploads that were under way when the server last stopped.
  await rm(incomingFolder, { recursive: true, force: true });
  const http = Fastify({
    rewriteUrl: (request) => tidyUrl(request.url ?? '/'),
    routerOptions: { ignoreDuplicateSlashes: true },
    logger: false,
    requestTimeout: LONGEST_REQUEST,
    trustProxy: server.settings.trustedProxies ?? false,
  });
  // Set before any plugin loads: a route keeps the handler that is there by then.
  http.setErrorHandler((error: Error & { statusCode?: number; text?: string }, request, reply) => {
    reply.header('cache-control', 'no-store');
    const status = error instanceof Refusal ? error.body.statusCode : (error.statusCode ?? 500);
    // Drain the upload first: a client that is cut off while sending never gets the error.
    if (status === 413 || status === 503) reply.removeHeader('connection');
    if (error instanceof Refusal) return reply.code(status).send(error.body);
    if (status < 500 || status === 503)
      return reply
        .code(status)
        .send({ statusCode: status, message: error.message, text: error.text } satisfies ServerError);
    server.log(`${request.method} ${request.url.split('?')[0]}`, error);
    return reply.code(500).send({ statusCode: 500, message: 'The server could not do this' } satisfies ServerError);
  });

  http.removeAllContentTypeParsers();
  await http.register(fastifyMultipart, { throwFileSizeLimit: false });
  http.addContentTypeParser('application/json', async (request: FastifyRequest, payload: IncomingMessage) => {
    const { text, values } = request.sender.limits;
    return parseJson(await readText(request, payload, text), values);
  });
  // A name that ends in "[]" holds a list.
  http.addContentTypeParser(
    'application/x-www-form-urlencoded',
    async (request: FastifyRequest, payload: IncomingMessage) => {
      const text = (await readText(request, payload, LARGEST_FORM_POST)).toString('utf8');
      const { values } = request.sender.limits;
      if (text.split('&').length > values) throw new Refusal(413, `More than ${values} fields`);
      const fields = [...Map.groupBy(new URLSearchParams(text), ([name]) => name)].map(([name, pairs]) => [
        name,
        name.endsWith('[]') ? pairs.map(([, value]) => value) : pairs.at(-1)![1],
      ]);
      return Object.fromEntries(fields);
    },
  );

  http.addHook('onRequest', async (request, reply) => {
    reply.header('access-control-allow-origin', '*');
    reply.header('access-control-expose-headers', 'token, stale');
    reply.header('x-content-type-options', 'nosniff');
    reply.header('x-frame-options', 'SAMEORIGIN');
    // Map and film services ask for the origin; addresses of pages stay here.
    reply.header('referrer-policy', 'strict-origin-when-cross-origin');
    reply.header('cache-control', 'no-store');
    if (request.method === 'OPTIONS')
      return reply
        .header('access-control-allow-methods', 'GET,POST,PUT,PATCH,DELETE')
        .header('access-control-allow-headers', 'content-type,if-match,token')
        .header('access-control-max-age', '600')
        .code(204)
        .send();
    // Only a route tells who has sent a body, so one that no route takes is not read.
    if (request.is404 && !isReading(request)) throw notFound();
  });

  const policy = pagePolicy(server.settings, (where, error) => server.log(where, error));
  http.addHook('onSend', async (request: FastifyRequest & { sender?: Sender }, _reply, payload) => {
    // Until it is read, nobody else hears that a file could not be opened, and the server would end.
    if (payload instanceof Readable) payload.on('error', () => undefined);
    if (typeof payload === 'string' || Buffer.isBuffer(payload)) request.sender?.countReply(payload.length);
  });
  http.addHook('onSend', async (_request, reply) => {
    // A 304 names no type. The browser keeps its page under the policy that comes with it.
    const isPage = reply.statusCode === 304 || String(reply.getHeader('content-type')).startsWith('text/html');
    if (isPage && !reply.hasHeader('content-security-policy')) reply.header('content-security-policy', await policy());
  });
  compressReplies(http);

  const callerOf = async (request: FastifyRequest, anonymous: boolean): Promise<Caller> => {
    const token = request.headers['token'];
    if (!token || Array.isArray(token)) return NOBODY;
    const caller = await server.sessions.caller(server.database, token, new Date());
    if (!caller && !anonymous) throw notSignedIn();
    return caller ?? NOBODY;
  };

  /** Runs before the body is read. */
  const identify = async (request: FastifyRequest, reply: FastifyReply, anonymous: boolean) => {
    const sender = new Sender(comingFrom(await callerOf(request, anonymous), request.ip), server.gate);
    if (!anonymous && !sender.caller.role) throw notSignedIn();
    request.sender = sender;
    reply.raw.once('close', () => sender.answered());
  };

  const answer = async (
    request: FastifyRequest,
    reply: FastifyReply,
    ownTransactions: boolean,
    run: (work: Work, content: RouteRequest) => Promise<unknown>,
  ) => {
    const { sender } = request;
    const incoming = new IncomingFiles(incomingFolder);
    const scope = isReading(request) ? 'read' : ownTransactions ? 'run' : 'write';
    const [result, written, read] = await readRequest(request, incoming)
      .then((content) => {
        refuseOddNames(content.body);
        return sender.during(() =>
          server[scope](sender.caller, async (work) => {
            // It has waited for its turn, and nobody waits for the answer any more.
            if (scope === 'read' && reply.raw.destroyed) throw badRequest('The connection has ended');
            return [await run(work, content), [...work.records.changed], work.records.charactersListed] as const;
          }),
        );
      })
      .finally(() => incoming.discard());
    if (written.length) reply.header('stale', staleCollections(servedCollections(server.areas), written).join());
    if (result instanceof Redirect) return reply.redirect(result.location, 303);
    if (result instanceof PageReply)
      return reply.header('content-security-policy', FORMS_ONLY).type('text/html; charset=utf-8').send(result.html);
    if (result instanceof FileReply) {
      if (result.name)
        reply.header('content-disposition', `attachment; filename*=UTF-8''${encodeURIComponent(result.name)}`);
      return reply.header('content-security-policy', NO_SCRIPTS).type(result.type).send(result.data);
    }
    if (result !== null && typeof result === 'object' && 'replyToken' in result) {
      const { replyToken, ...body } = result;
      return reply.header('token', replyToken as string).send(body);
    }
    const long = read > PIECE_BYTES && listReply(result ?? {});
    if (!long) return reply.send(result ?? {});
    sender.countReply(read);
    return reply.type('application/json; charset=utf-8').send(long);
  };

  for (const { method, path, anonymous = false, ownTransactions = false, handle } of server.areas.all('route'))
    http.route({
      method,
      url: `/${path}`,
      onRequest: (request, reply) => identify(request, reply, anonymous),
      handler: (request, reply) => answer(request, reply, ownTransactions, (work, content) => handle(work, content)),
    });

  const collectionOf = (request: FastifyRequest) => {
    const found = server.collection((request.params as { collection: string }).collection);
    if (!found) throw notFound();
    return found;
  };
  http.route({
    method: ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'],
    url: '/api/v1/:collection/:id?',
    async onRequest(request, reply) {
      const collection = collectionOf(request);
      await identify(request, reply, true);
      if (!isReading(request)) refuseUnread(request.method, collection, queryOf(request), request.sender.caller);
    },
    handler: (request, reply) => {
      const collection = collectionOf(request);
      const { id } = request.params as { id?: string };
      const action = isReading(request) ? undefined : actionOf(collection, queryOf(request));
      return answer(request, reply, action?.ownTransactions ?? false, (work, content) =>
        isReading(request)
          ? answerRead(collection, id, content, work)
          : answerWrite(request.method, collection, id, content, work),
      );
    },
  });

  const { clientFolder } = server.settings;
  http.get(`/${ENVIRONMENT_SCRIPT}`, async (_request, reply) => {
    const script = await readFile(join(clientFolder, ENVIRONMENT_SCRIPT), 'utf8').catch(() => undefined);
    if (script === undefined) throw notFound();
    return reply
      .header('cache-control', 'no-cache')
      .type('application/javascript; charset=utf-8')
      .send(`${script}\nObject.assign(window.__env, ${JSON.stringify(installationOf(server.settings))});\n`);
  });
  const built = { root: clientFolder, preCompressed: true };
  // Whatever else is sent from the disk has the headers that its route sets.
  await http.register(fastifyStatic, { ...built, serve: false });
  await http.register(fastifyStatic, {
    ...built,
    decorateReply: false,
    // Each other file becomes a route; the compressed ones are found beside theirs.
    globIgnore: ['**/*.{br,gz}', ENVIRONMENT_SCRIPT],
    wildcard: false,
    setHeaders(reply, sent) {
      const path = sent.replace(/\.(br|gz)$/, '');
      reply.header('cache-control', isHashed(path) ? FOR_EVER : 'no-cache');
      if (path.endsWith(`${sep}${SOCIAL_FEED}`)) reply.header('content-security-policy', SOCIAL_FEED_POLICY);
    },
  });
  const compressed = new CompressedFiles();
  http.get('/assets/enterprises/*', async (request, reply) => {
    const path = (request.params as { '*': string })['*'];
    const published = publishedPlace(`assets/enterprises/${path}`);
    if (published) await server.publisher.beforeReading(...published);
    // Media never change; published files do with every change of their records.
    reply
      .header('cache-control', path.endsWith('.json') ? 'no-cache' : FOR_EVER)
      .header('content-security-policy', NO_SCRIPTS)
      // Phone apps have an origin of their own, and their map frames pictures. Nothing in these can be pressed.
      .removeHeader('x-frame-options');
    const place = published && server.publicFiles.locate(`assets/enterprises/${path}`);
    const file = place && takesGzip(request) && compressed.find(place);
    if (file) {
      reply.header('etag', file.etag).header('vary', 'accept-encoding');
      if (request.headers['if-none-match']?.includes(file.etag)) return reply.code(304).send();
      return reply
        .type('application/json; charset=utf-8')
        .header('content-encoding', 'gzip')
        .send(await file.data);
    }
    return reply.sendFile(`assets/enterprises/${path}`, server.publicFiles.folder, { cacheControl: false });
  });

  http.get(`/${PRIVATE_FILES}/:collection/:id/:pass/:name`, async (request, reply) => {
    const path = await privateFile(server, request.params as FileAddress, request.ip);
    reply.header('cache-control', 'private, max-age=3600').header('content-security-policy', NO_SCRIPTS);
    return reply.sendFile(path, server.privateFiles.folder, { cacheControl: false });
  });

  http.setNotFoundHandler(async (request, reply) => {
    const path = request.url.split('?')[0]!;
    if (/^\/(api|assets)\//.test(path) || /\.\w+$/.test(path)) throw notFound();
    // Any other URL serves the app, whose router handles it.
    return reply
      .header('cache-control', 'no-cache')
      .type('text/html')
      .sendFile('index.html', clientFolder, { cacheControl: false });
  });

  return http;
}
