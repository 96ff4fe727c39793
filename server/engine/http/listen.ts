import { once } from 'node:events';
import { createServer, type AddressInfo } from 'node:net';
import type { FastifyInstance } from 'fastify';

/** Each listener lets in one connection, and then everybody's work goes on. */
const LISTENERS = 16;

interface Place {
  readonly port: number;
  readonly host: string;
}

/** Fails where another program listens, which may be this one, started twice. */
async function makeSureOfPort(place: Place): Promise<void> {
  const probe = createServer().listen(place);
  await once(probe, 'listening');
  await new Promise((closed) => probe.close(closed));
}

/**
 * Opens the server's port. Where the system can share a port, several listeners do: hundreds who connect at the same moment
 * would otherwise keep everybody waiting for seconds.
 */
export async function listen(http: FastifyInstance, place: Place): Promise<string> {
  if (process.platform !== 'linux') return http.listen(place);
  if (place.port) await makeSureOfPort(place);
  const sharing = { reusePort: true };
  const address = await http.listen({ ...place, ...sharing });
  const others = (http.addresses() as AddressInfo[]).flatMap(({ port, address: host }) =>
    Array.from({ length: LISTENERS - 1 }, () =>
      createServer({ allowHalfOpen: true, noDelay: true }, (socket) => http.server.emit('connection', socket)).listen({
        port,
        host,
        ...sharing,
      }),
    ),
  );
  const close = () => others.forEach((other) => other.close());
  http.server.once('close', close);
  await Promise.all(others.map((other) => once(other, 'listening')));
  return address;
}
