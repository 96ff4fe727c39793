import { join } from 'node:path';
import type { Provided } from './areas.ts';
import { settingsFrom } from './settings.ts';
import { StartRefused } from './start-refused.ts';
import { startServer, type RunningServer } from './start-server.ts';

const LONGEST_CLOSE = 10_000;

/** Runs the server until it is told to end, with what the areas bring and anything `more`. */
export async function serve(more: readonly Provided[] = []): Promise<RunningServer> {
  const started = performance.now();
  const start = async () => startServer(settingsFrom(process.env), more);
  const running = await start().catch((error: Error & { code?: string; port?: number }) => {
    const taken = error.code === 'EADDRINUSE' && `Port ${error.port} is taken: name another one in PORT.`;
    console.error(taken || (error instanceof StartRefused ? error.message : error));
    process.exit(1);
  });
  const { settings } = running.server;

  // An error in one request must not crash the server.
  process.on('unhandledRejection', (error) => running.server.log('unhandled', error));

  const address =
    settings.host === '127.0.0.1' ? `http://localhost:${new URL(running.address).port}/` : `${running.address}/`;
  console.log(`\nReady after ${((performance.now() - started) / 1000).toFixed(1)} s at ${address}\n`);
  // Somebody who waits for their first password would wait for ever.
  if (!settings.smtpUrl && !settings.demoContent)
    console.log(`No mail leaves this server without SMTP_URL: codes lie in ${join(settings.dataFolder, 'outbox')}\n`);
  if (running.accounts) {
    console.log('Demo accounts (this password is shown only now):');
    console.log(`  password  ${running.accounts.password}`);
    for (const name of running.accounts.names) console.log(`  account   ${name}`);
    console.log();
  }

  let closing = false;
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
    process.on(signal, async () => {
      if (closing) return;
      closing = true;
      setTimeout(() => process.exit(1), LONGEST_CLOSE).unref();
      await running.close();
      process.exit(0);
    });
  return running;
}
