import { once } from 'node:events';
import { createServer, type AddressInfo, type Server } from 'node:net';
import type { FastifyInstance } from 'fastify';

/** Each listener lets in one connection, and then everybody's work goes on. */
const LISTENERS = 64;

const closed = (server: Server) => new Promise<void>((resolve) => void server.close(() => resolve()));

/** Fails where another program listens, which may be this one, started twice. */
async function makeSureOfPort(port: number, host: string | undefined): Promise<void> {
  const probe = createServer().listen({ port, host });
  await once(probe, 'listening');
  await closed(probe);
}

/**
 * Opens the server's port. Where the system can share a port, several listeners do: hundreds who connect at the same moment
 * would otherwise keep everybody waiting for seconds. `close` resolves once all requests have ended.
 */
export async function listen(http: FastifyInstance, port: number, host: string | undefined) {
  const reusePort = process.platform === 'linux';
  if (reusePort && port) await makeSureOfPort(port, host);
  const place = { port, host, reusePort };
  const address = await http.listen(place);
  const listener = (own: AddressInfo) =>
    createServer({ allowHalfOpen: true, noDelay: true }, (socket) => http.server.emit('connection', socket)).listen({
      port: own.port,
      host: own.address,
      reusePort,
    });
  const others = (http.addresses() as AddressInfo[]).flatMap((own) =>
    Array.from({ length: reusePort ? LISTENERS - 1 : 0 }, () => listener(own)),
  );
  await Promise.all(others.map((other) => once(other, 'listening')));
  const close = async () => {
    // Some connections are still getting their last answers.
    const tidying = setInterval(() => http.server.closeIdleConnections(), 20);
    await Promise.all([...others.map(closed), http.close()]);
    clearInterval(tidying);
  };
  return { address, close };
}
