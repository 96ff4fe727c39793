// Runs on any Node from 20 on: it brings the packages, among them the runtime that everything else needs.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
const stamp = join(root, 'node_modules', '.installed');
const runtime = join(root, 'node_modules', 'node', 'bin', process.platform === 'win32' ? 'node.exe' : 'node');

const wanted = () =>
  createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');

/** Installs the packages when they are missing or were made for another lock file. */
export function install() {
  const lock = wanted();
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return;
  console.log('Installing packages…');
  const npm = process.env.npm_execpath;
  const command = npm ? [process.execPath, npm] : ['npm'];
  const result = spawnSync(command[0], [...command.slice(1), 'ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit'],
    shell: !npm && process.platform === 'win32',
  });
  if (result.status !== 0) {
    console.error('The packages could not be installed.');
    process.exit(1);
  }
  writeFileSync(stamp, lock);
}

/** The Node that the system is written for, or the end with a word about what is missing. */
export function findRuntime() {
  for (const candidate of [runtime, process.execPath]) {
    const version = existsSync(candidate) && spawnSync(candidate, ['-p', 'process.versions.node'], { encoding: 'utf8' });
    if (version && version.status === 0 && version.stdout.startsWith('24.')) return candidate;
  }
  console.error(`Node 24 is needed; this is ${process.versions.node}, and the package "node" did not bring it.`);
  console.error('Install Node 24, or run "npm rebuild node" and start again.');
  process.exit(1);
}

/** Installs what is missing and goes on with a script in the right runtime. */
export function continueWith(script, args = process.argv.slice(2)) {
  install();
  const node = findRuntime();
  const path = `${dirname(node)}${process.platform === 'win32' ? ';' : ':'}${process.env.PATH}`;
  const result = spawnSync(node, [join(root, script), ...args], { cwd: root, stdio: 'inherit', env: { ...process.env, PATH: path } });
  process.exit(result.status ?? 1);
}
