import { settingsFrom } from './engine/settings.ts';
import { startServer } from './engine/start-server.ts';

const started = performance.now();
const settings = settingsFrom(process.env);
const running = await startServer(settings);

const address = settings.host === '127.0.0.1' ? `http://localhost:${new URL(running.address).port}/` : `${running.address}/`;
console.log(`\nReady after ${((performance.now() - started) / 1000).toFixed(1)} s at ${address}\n`);
if (running.accounts) {
  console.log('Demo accounts (this password is shown only now):');
  console.log(`  password  ${running.accounts.password}`);
  for (const name of running.accounts.names) console.log(`  account   ${name}`);
  console.log();
}

let closing = false;
for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.on(signal, async () => {
    if (closing) return;
    closing = true;
    await running.close();
    process.exit(0);
  });
