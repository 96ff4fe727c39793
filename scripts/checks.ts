/*
 * Runs the formatter, linter, type checkers and import rules as child processes, all at once. Each
 * yields a boolean, and together they decide the exit code, so one failure doesn't hide the
 * others.
 */
import { spawn } from 'node:child_process';
import { dirname, join } from 'node:path';
import { withMachineSlot } from './machine-slot.ts';

const root = dirname(import.meta.dirname);

/**
 * Each tool is a script below `node_modules`, started with the running Node. The key is the name
 * printed when it fails.
 */
const CHECKS: Readonly<Record<string, readonly [tool: string, ...args: string[]]>> = {
  'format (npm run format)': ['oxfmt/bin/oxfmt', '--check'],
  lint: ['oxlint/bin/oxlint', '--deny-warnings'],
  'server types': ['typescript/bin/tsc', '-p', 'tsconfig.server.json'],
  'client types': ['@angular/compiler-cli/bundles/src/bin/ngc.js', '-p', 'tsconfig.check.json'],
  'client test types': ['typescript/bin/tsc', '-p', 'tsconfig.spec.json'],
  boundaries: ['dependency-cruiser/bin/dependency-cruiser.mjs', 'app', 'domain', 'server'],
};

function passes(name: string, [tool, ...args]: readonly [string, ...string[]]): Promise<boolean> {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [join(root, 'node_modules', tool), ...args], { cwd: root });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (text: Buffer) => (output += text.toString()));
    // `close` comes after both streams have ended, unlike `exit`, so the printed output is
    // complete.
    child.on('close', (code) => {
      if (code !== 0) console.error(`✗ ${name}\n${output}`);
      resolve(code === 0);
    });
  });
}

/** Runs the static checks side by side, and prints the output of those that fail. */
export async function runChecks(): Promise<boolean> {
  // One slot covers the whole group; the checks don't queue against each other.
  const results = await withMachineSlot(() =>
    Promise.all(Object.entries(CHECKS).map(([name, tool]) => passes(name, tool))),
  );
  if (results.includes(false)) return false;
  console.log('Format, lint, types and boundaries are in order.');
  return true;
}

if (import.meta.main) process.exit((await runChecks()) ? 0 : 1);
