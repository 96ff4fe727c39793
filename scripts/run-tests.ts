import { spawn } from 'node:child_process';
import { dirname, join } from 'node:path';
import makeSharedFolder from '../server/engine/testing/shared-folder.ts';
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

const vitest = join(dirname(import.meta.dirname), 'node_modules/vitest/vitest.mjs');

/** Runs the tests of these projects that the arguments of `npm test` name, or all. */
function startTests(projects: readonly string[], env: NodeJS.ProcessEnv = {}) {
  const chosen = projects.map((project) => `--project=${project}`);
  const child = spawn(process.execPath, [vitest, 'run', '--passWithNoTests', ...chosen, ...process.argv.slice(2)], {
    stdio: ['ignore', 'inherit', 'inherit'],
    env: { ...process.env, ...env },
  });
  const passed = new Promise<boolean>((resolve) => child.on('exit', (code) => resolve(code === 0)));
  return { child, passed };
}

// Both runs start their servers from the same first data.
const removeSharedFolder = await makeSharedFolder();

// Only the browser flows need the build, which leaves processors idle.
const rest = startTests(['server', 'app']);
const built = prepare().then(
  () => true,
  (error: Error) => (console.error(error.message), false),
);
if ((await Promise.all([runChecks(), built])).includes(false)) {
  rest.child.kill();
  await rest.passed;
  await removeSharedFolder?.();
  process.exit(1);
}
const results = [await rest.passed, await startTests(['e2e'], { CLIENT_DIR: clientFolder('release') }).passed];
await removeSharedFolder?.();
process.exit(results.includes(false) ? 1 : 0);
