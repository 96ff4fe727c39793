import { spawn, type ChildProcess } from 'node:child_process';
import { constants, setPriority } from 'node:os';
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

const runs: ChildProcess[] = [];
let isStopped = false;
const stop = () => {
  isStopped = true;
  for (const run of runs) run.kill();
};

/** Runs the tests of these projects that the arguments of `npm test` name, or all. */
function passes(projects: readonly string[], priority: number, env: NodeJS.ProcessEnv = {}): Promise<boolean> {
  if (isStopped) return Promise.resolve(false);
  const chosen = projects.map((project) => `--project=${project}`);
  const child = spawn(process.execPath, [vitest, 'run', '--passWithNoTests', ...chosen, ...process.argv.slice(2)], {
    // Two runs can't both redraw a terminal.
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...env },
  });
  if (child.pid) setPriority(child.pid, priority);
  child.stdout.pipe(process.stdout, { end: false });
  child.stderr.pipe(process.stderr, { end: false });
  runs.push(child);
  return new Promise((resolve) => child.on('close', (code) => resolve(code === 0)));
}

// Both runs start their servers from the same first data.
const removeSharedFolder = await makeSharedFolder();

const { PRIORITY_NORMAL, PRIORITY_BELOW_NORMAL } = constants.priority;
// The browser flows take longest, and need the build first. The other tests use what these two leave idle.
const results = await Promise.all([
  passes(['server', 'app', 'domain'], PRIORITY_BELOW_NORMAL),
  prepare().then(
    () => passes(['e2e'], PRIORITY_NORMAL, { CLIENT_DIR: clientFolder('release') }),
    (error: Error) => {
      console.error(error.message);
      stop();
      return false;
    },
  ),
  runChecks().then((areInOrder) => {
    if (!areInOrder) stop();
    return areInOrder;
  }),
]);
await removeSharedFolder?.();
process.exit(results.includes(false) ? 1 : 0);
