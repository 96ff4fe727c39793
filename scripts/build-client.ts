import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { generateAssets } from './generate-assets.ts';

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const built = join(root, 'dist', 'app');
/** A build takes the place of the last one when it is complete. */
const draft = join(root, 'dist', `draft-${process.pid}`);
const output = join(draft, 'browser');
const stampOf = (folder: string) => join(folder, '.source');

/** Compressed bytes: what a phone loads before it shows anything, and what it loads for one area. */
const MOST_AT_START = 250_000;
const MOST_FOR_AN_AREA = 200_000;

const CONFIGURATION = ['angular.json', 'package-lock.json', 'tsconfig.app.json', 'tsconfig.json', 'scripts/build-client.ts', 'scripts/generate-assets.ts'];

/** Tells one state of everything that the client is built from apart from all others. */
async function sourceHash(): Promise<string> {
  const sources = await Promise.all(
    ['app', 'domain'].map(async (folder) =>
      (await readdir(join(root, folder), { recursive: true, withFileTypes: true }))
        .filter((entry) => entry.isFile() && !entry.name.endsWith('.test.ts'))
        .map((entry) => relative(root, join(entry.parentPath, entry.name))),
    ),
  );
  const hash = createHash('sha256');
  for (const file of [...CONFIGURATION, ...sources.flat().sort()]) hash.update(`\n${file}\n`).update(await readFile(join(root, file)));
  return hash.digest('hex');
}

function runBuilder(): Promise<void> {
  return new Promise((resolve, reject) => {
    const builder = spawn(process.execPath, [join(root, 'node_modules/@angular/cli/bin/ng.js'), 'build', '--progress=false', '--output-path', draft], {
      cwd: root,
      stdio: ['ignore', process.argv.includes('--now') ? 'inherit' : 'pipe', 'inherit'],
      env: { ...process.env, NG_CLI_ANALYTICS: 'false' },
    });
    let said = '';
    builder.stdout?.on('data', (text: Buffer) => (said += text.toString()));
    builder.on('exit', (code) => (code === 0 ? resolve() : reject(new Error(`The client could not be built\n${said}`))));
  });
}

const compress = { gz: promisify(gzip), br: promisify(brotliCompress) };

/** Compressed copies beside the files, so that no request has to wait for it. Gives the size of each script. */
async function compressFiles(): Promise<Map<string, number>> {
  const sizes = new Map<string, number>();
  const files = (await readdir(output, { recursive: true })).filter((file) => /\.(js|css|html|json|svg)$/.test(file));
  await Promise.all(
    files.map(async (file) => {
      const data = await readFile(join(output, file));
      const zipped = await compress.gz(data, { level: 9 });
      sizes.set(file, zipped.length);
      await writeFile(join(output, `${file}.gz`), zipped);
      const small = await compress.br(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } });
      await writeFile(join(output, `${file}.br`), small);
    }),
  );
  return sizes;
}

/** The scripts that the index page names, and everything that these import at once. */
export function firstScripts(folder = join(built, 'browser')): string[] {
  const queue = [...readFileSync(join(folder, 'index.html'), 'utf8').matchAll(/(?:src|href)="([\w.-]+\.js)"/g)].map((match) => match[1]!);
  const seen = new Set<string>();
  for (let script = queue.pop(); script; script = queue.pop()) {
    if (seen.has(script)) continue;
    seen.add(script);
    const source = readFileSync(join(folder, script), 'utf8');
    for (const match of source.matchAll(/(?:from|import)\s*"\.\/([\w.-]+\.js)"/g)) queue.push(match[1]!);
  }
  return [...seen];
}

function checkBudgets(sizes: ReadonlyMap<string, number>): void {
  const first = firstScripts(output);
  const start = first.reduce((sum, script) => sum + (sizes.get(script) ?? 0), 0);
  if (start > MOST_AT_START) throw new Error(`The first load has ${start} bytes of script; ${MOST_AT_START} are allowed`);
  const large = [...sizes].filter(([file, size]) => file.endsWith('.js') && !first.includes(file) && size > MOST_FOR_AN_AREA);
  // Libraries that several areas share lie in chunks of their own, which only the areas that need them load.
  for (const [file, size] of large) console.warn(`Large: ${file} has ${size} bytes`);
  console.log(`First load: ${Math.round(start / 1000)} kB of compressed script`);
}

export async function build(): Promise<void> {
  const source = await sourceHash();
  await generateAssets();
  try {
    await runBuilder();
    checkBudgets(await compressFiles());
    writeFileSync(stampOf(draft), source);
    await rm(built, { recursive: true, force: true });
    await rename(draft, built);
  } finally {
    await rm(draft, { recursive: true, force: true });
  }
}

export async function buildIfChanged(): Promise<void> {
  if (existsSync(stampOf(built)) && readFileSync(stampOf(built), 'utf8') === (await sourceHash())) return;
  console.log('Building the app…');
  await build();
}

if (process.argv.includes('--now')) await build();
