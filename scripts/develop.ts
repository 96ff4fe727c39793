/*
 * Runs the server and the Angular development server side by side, after writing a local
 * environment script and the generated assets. Both must exist before the children start. While
 * they run, changed texts, themes or map page files renew the assets.
 */
import { spawn } from 'node:child_process';
import { watch } from 'node:fs';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { generateAssets } from './generate-assets.ts';

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** The app's own environment script, but with the server that runs beside the client. */
async function writeEnvironment(): Promise<void> {
  const script = await readFile(join(root, 'app', 'env.js'), 'utf8');
  const local = script.replace(/\binstance: '\w+'/, `instance: 'local'`);
  // A replacement that finds nothing changes nothing, so this catches an `env.js` written in
  // another form.
  if (!local.includes(`instance: 'local'`)) throw new Error('app/env.js names no instance');
  await mkdir(join(root, '.cache', 'development'), { recursive: true });
  await writeFile(join(root, '.cache', 'development', 'env.js'), local);
}

await Promise.all([writeEnvironment(), generateAssets()]);
let waiting: NodeJS.Timeout | undefined;
watch(join(root, 'app'), { recursive: true }, (_event, file) => {
  if (!file || !/(texts\.\w+\.json|themes\.ts|maps.page..+)$/.test(file)) return;
  // One save can raise several events; the assets are generated once, 200 ms after the last. An
  // error is only printed, so that watching goes on.
  clearTimeout(waiting);
  waiting = setTimeout(() => generateAssets().catch((error: unknown) => console.error(String(error))), 200);
});

const start = (args: readonly string[], env: NodeJS.ProcessEnv = {}) =>
  spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });

const children = [
  start(['--watch', '--watch-preserve-output', 'server/main.ts'], {
    PORT: '3000',
    PUBLIC_URL: 'http://localhost:8100',
  }),
  start(['node_modules/@angular/cli/bin/ng.js', 'serve', '--live-reload'], { NG_CLI_ANALYTICS: 'false' }),
];
const end = () => children.forEach((child) => child.kill('SIGTERM'));
process.on('SIGINT', end);
process.on('SIGTERM', end);
let open = children.length;
for (const child of children)
  child.on('exit', () => {
    // When either child ends, the other is stopped too. The last one ends the process, which the
    // watcher would otherwise keep alive.
    end();
    if (!--open) process.exit();
  });
