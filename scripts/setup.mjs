// Runs on Node 20 or later, and installs the packages, including the runtime that everything else needs.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
const runtime = join(root, 'node_modules', 'node', 'bin', process.platform === 'win32' ? 'node.exe' : 'node');

const packagesIn = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;

/** npm records what it has installed in this file. */
function isInstalled() {
  const noted = join(root, 'node_modules', '.package-lock.json');
  if (!existsSync(noted)) return false;
  const present = packagesIn(noted);
  return Object.entries(packagesIn(join(root, 'package-lock.json'))).every(
    ([path, { version, optional }]) => !path || optional || present[path]?.version === version,
  );
}

/** Installs the packages when some are missing or have another version than the lock file says. */
export function install() {
  if (isInstalled()) return;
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
}

/** Finds the required Node, or exits with a message that says what is missing. */
export function findRuntime() {
  for (const candidate of [runtime, process.execPath]) {
    const version =
      existsSync(candidate) && spawnSync(candidate, ['-p', 'process.versions.node'], { encoding: 'utf8' });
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
  const child = spawn(node, [join(root, script), ...args], {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, PATH: path },
  });
  // A terminal sends Ctrl-C to the child itself; other signals are forwarded.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
    process.on(signal, () => (signal === 'SIGINT' && process.stdin.isTTY ? undefined : child.kill(signal)));
  child.on('exit', (code) => process.exit(code ?? 1));
}
