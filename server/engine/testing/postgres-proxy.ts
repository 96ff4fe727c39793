import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import pg from 'pg';

/** Where a connection ends that brings a commit: before the database has got it, or before its answer is back. */
type Cut = 'before' | 'after';

/** A way to a PostgreSQL server that can break at a chosen transaction. */
export async function postgresProxy(url: string) {
  const { host, port } = new pg.Client(url);
  const place = host.startsWith('/') ? { path: `${host}/.s.PGSQL.${port}` } : { host, port };
  const open = new Set<Socket>();
  let planned: { cut: Cut; word: string; awayMs: number } | undefined;
  let awayUntil = 0;
  let commit = 'commit';

  const end = (near: Socket, far: Socket) => {
    awayUntil = Date.now() + planned!.awayMs;
    for (const one of planned!.awayMs ? open : [near, far]) one.destroy();
    planned = undefined;
  };
  const relay = createServer((near) => {
    if (Date.now() < awayUntil) return void near.destroy();
    const far = connect(place);
    let isMeant = false;
    let isCommitting = false;
    near.on('data', (data) => {
      const text = data.toString('latin1');
      // Statements have a name once a connection has prepared them.
      commit = /(s\d+)\0commit\0/.exec(text)?.[1] ?? commit;
      isMeant ||= !!planned && text.includes(planned.word);
      isCommitting = isMeant && !!planned && text.includes(`${commit}\0`);
      if (isCommitting && planned!.cut === 'before') end(near, far);
      else far.write(data);
    });
    far.on('data', (data) => (isCommitting && planned ? end(near, far) : near.write(data)));
    for (const [one, other] of [
      [near, far],
      [far, near],
    ] as const) {
      open.add(one);
      one.on('error', () => undefined).on('close', () => (open.delete(one), other.destroy()));
    }
  });
  await new Promise<void>((listens) => relay.listen(0, '127.0.0.1', listens));
  const address = new URL(url);
  address.search = '';
  address.hostname = '127.0.0.1';
  address.port = String((relay.address() as AddressInfo).port);
  return {
    url: address.href,
    /** Ends the connection that commits what holds this word, or all of them for a while. */
    cut: (cut: Cut, word: string, awayMs = 0) => void (planned = { cut, word, awayMs }),
    close: () => relay.close(),
  };
}
