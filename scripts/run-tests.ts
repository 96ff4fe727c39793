import { spawn } from 'node:child_process';
import { dirname, join } from 'node:path';
import { clientFolder } from './build-client.ts';
import { runChecks } from './checks.ts';
import { findWholeChromium } from './find-chromium.ts';
import { prepare } from './prepare.ts';

if (!findWholeChromium()) {
  console.error(
    'The browser flows need Chromium. Install it ("apt-get install chromium", for instance), or name it in CHROMIUM_PATH.',
  );
  process.exit(1);
}
const built = prepare().then(
  () => true,
  (error: Error) => (console.error(error.message), false),
);
if ((await Promise.all([runChecks(), built])).includes(false)) process.exit(1);

const vitest = join(dirname(import.meta.dirname), 'node_modules/vitest/vitest.mjs');
spawn(process.execPath, [vitest, 'run', ...process.argv.slice(2)], {
  stdio: ['ignore', 'inherit', 'inherit'],
  env: { ...process.env, CLIENT_DIR: clientFolder('release') },
}).on('exit', (code) => process.exit(code ?? 1));
