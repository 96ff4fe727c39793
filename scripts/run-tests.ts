import { spawn } from 'node:child_process';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildIfChanged } from './build-client.ts';
import { findChromium } from './find-chromium.ts';

const packages = join(dirname(dirname(fileURLToPath(import.meta.url))), 'node_modules');

/** Runs a tool of the packages and gives its exit code. */
const run = (tool: string, ...args: readonly string[]): Promise<number> =>
  new Promise((resolve) => {
    const child = spawn(process.execPath, [join(packages, tool), ...args], { stdio: ['ignore', 'inherit', 'inherit'] });
    child.on('exit', (code) => resolve(code ?? 1));
  });

async function checkTypes(part: string, tool: string, project: string): Promise<void> {
  if ((await run(tool, '-p', project)) !== 0) throw new Error(`The types of the ${part} don't fit`);
}

if (!findChromium()) {
  console.error('The browser flows need Chromium. Install it ("apt-get install chromium", for instance), or name it in CHROMIUM_PATH.');
  process.exit(1);
}
const prepared = await Promise.allSettled([
  checkTypes('server', 'typescript/bin/tsc', 'tsconfig.server.json'),
  checkTypes('client', '@angular/compiler-cli/bundles/src/bin/ngc.js', 'tsconfig.check.json'),
  buildIfChanged(),
]);
const faults = prepared.filter((result) => result.status === 'rejected');
for (const { reason } of faults) console.error(reason instanceof Error ? reason.message : reason);
process.exit(faults.length ? 1 : await run('vitest/vitest.mjs', 'run', ...process.argv.slice(2)));
