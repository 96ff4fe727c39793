import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';
import { afterAll } from 'vitest';

/** A neighbouring service for a test file, such as a payment gateway. Gives its origin. */
export async function startJsonService(answer: (path: string, body: never) => object | string): Promise<string> {
  const service = createServer(async (request, reply) => {
    const result = answer(request.url!, (await json(request)) as never);
    if (typeof result === 'string') reply.writeHead(302, { location: result }).end();
    else reply.writeHead(200, { 'content-type': 'application/json' }).end(JSON.stringify(result));
  }).listen(0, '127.0.0.1');
  await once(service, 'listening');
  afterAll(() => void service.close());
  return `http://127.0.0.1:${(service.address() as AddressInfo).port}`;
}
