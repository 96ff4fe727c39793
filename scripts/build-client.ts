/*
 * Builds the Angular client and puts it in place of the last build of the same kind. A build
 * hashes the sources, generates the assets and runs the Angular builder into a draft folder named
 * after the process. A release is then compressed and held against the size budgets, which need
 * both the compressed sizes and the builder's statistics. Only after that does the draft get its
 * stamp and take the final name, so a failure on the way leaves the previous build as it was.
 */
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { generateAssets } from './generate-assets.ts';
import { withMachineSlot } from './machine-slot.ts';

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** `release` is what people get; `quick` skips type checks, optimisation and budgets, for trying a change. */
export type BuildKind = 'release' | 'quick';

const buildFolder = (kind: BuildKind) => join(root, 'dist', kind === 'release' ? 'app' : 'quick');
export const clientFolder = (kind: BuildKind): string => join(buildFolder(kind), 'browser');
/** A build replaces the last one only when it is complete. */
const draft = join(root, 'dist', `draft-${process.pid}`);
const output = join(draft, 'browser');
/**
 * Holds the hash of the sources that a build was made from. It lies beside the `browser` folder,
 * as the statistics do, and not among the client's files.
 */
const stampOf = (folder: string) => join(folder, '.source');

/** Compressed bytes: what a phone loads before it shows anything, and what it loads for one area. */
const MOST_AT_START = 250_000;
const MOST_FOR_AN_AREA = 200_000;

/**
 * Inputs of the build that lie outside `app` and `domain`. A file that shapes the client but is
 * missing here could change without `buildIfChanged` noticing.
 */
const CONFIGURATION = [
  'angular.json',
  'docs/queries.hd.md',
  'docs/queries.md',
  'docs/queries.sp.md',
  'docs/queries.te.md',
  'package-lock.json',
  'tsconfig.app.json',
  'tsconfig.json',
  'scripts/build-client.ts',
  'scripts/build-map-page.ts',
  'scripts/generate-assets.ts',
  'scripts/guide-markup.ts',
];

/** A fingerprint of all the client's sources. */
async function sourceHash(): Promise<string> {
  // Tests are left out, so editing one doesn't cause a new build.
  const sources = await Promise.all(
    ['app', 'domain'].map(async (folder) =>
      (await readdir(join(root, folder), { recursive: true, withFileTypes: true }))
        .filter((entry) => entry.isFile() && !entry.name.endsWith('.test.ts'))
        .map((entry) => relative(root, join(entry.parentPath, entry.name))),
    ),
  );
  const hash = createHash('sha256');
  // Sorting makes the hash independent of the order in which folders are read. The path goes in
  // before the content, so a renamed file changes the hash too.
  for (const file of [...CONFIGURATION, ...sources.flat().sort()])
    hash.update(`\n${file}\n`).update(await readFile(join(root, file)));
  return hash.digest('hex');
}

function runBuilder(kind: BuildKind): Promise<void> {
  const isQuick = kind === 'quick';
  // `areaSizes` reads the statistics, so a release can't do without `--stats-json`.
  const options = isQuick ? ['--optimization=false', '--extract-licenses=false'] : ['--stats-json'];
  return new Promise((resolve, reject) => {
    const builder = spawn(
      process.execPath,
      [
        join(root, 'node_modules/@angular/cli/bin/ng.js'),
        'build',
        '--progress=false',
        '--output-path',
        draft,
        ...options,
      ],
      {
        cwd: root,
        stdio: ['ignore', import.meta.main && !isQuick ? 'inherit' : 'pipe', 'inherit'],
        env: {
          ...process.env,
          NG_CLI_ANALYTICS: 'false',
          ...(isQuick && { NG_BUILD_TYPE_CHECK: '0', NG_BUILD_MAX_WORKERS: '2' }),
        },
      },
    );
    // Stays empty when the builder writes straight to the terminal, where `stdout` is null.
    // Otherwise the builder's output is kept back and shown only in the error.
    let said = '';
    builder.stdout?.on('data', (text: Buffer) => (said += text.toString()));
    builder.on('exit', (code) =>
      code === 0 ? resolve() : reject(new Error(`The client could not be built\n${said}`)),
    );
  });
}

const compress = { gz: promisify(gzip), br: promisify(brotliCompress) };

/** Precompresses the files, and returns the size of each script. */
async function compressFiles(): Promise<Map<string, number>> {
  const sizes = new Map<string, number>();
  const files = (await readdir(output, { recursive: true })).filter((file) => /\.(js|css|html|json|svg)$/.test(file));
  await Promise.all(
    files.map(async (file) => {
      const data = await readFile(join(output, file));
      const zipped = await compress.gz(data, { level: 9 });
      // The budgets count gzip bytes, not the Brotli ones. The key is the path below `browser`,
      // which for a script at the top is its bare name, as in the index page and the statistics.
      sizes.set(file, zipped.length);
      await writeFile(join(output, `${file}.gz`), zipped);
      const small = await compress.br(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } });
      await writeFile(join(output, `${file}.br`), small);
    }),
  );
  return sizes;
}

/** The scripts that the index page names, and everything that these import at once. */
export function firstScripts(folder = clientFolder('release')): string[] {
  const queue = [...readFileSync(join(folder, 'index.html'), 'utf8').matchAll(/(?:src|href)="([\w.-]+\.js)"/g)].map(
    (match) => match[1]!,
  );
  const seen = new Set<string>();
  // Scripts may import each other in a circle; `seen` makes the walk end.
  for (let script = queue.pop(); script; script = queue.pop()) {
    if (seen.has(script)) continue;
    seen.add(script);
    const source = readFileSync(join(folder, script), 'utf8');
    // Finds `from"./chunk-A.js"` and `import"./chunk-A.js"`, but not `import("./chunk-A.js")`: the
    // bracket keeps scripts that load on demand out of the first load.
    for (const match of source.matchAll(/(?:from|import)\s*"\.\/([\w.-]+\.js)"/g)) queue.push(match[1]!);
  }
  return [...seen];
}

/**
 * The part of the builder's statistics used here: for each output its size before compression, and
 * how many of those bytes came from each source.
 */
interface BuildStats {
  readonly outputs: Record<string, { bytes: number; inputs: Record<string, { bytesInOutput: number }> }>;
}

/** Each area's share of the compressed scripts. Libraries, the core and the framework are shared, and count for none. */
function areaSizes(sizes: ReadonlyMap<string, number>, folder = draft): Map<string, number> {
  const { outputs } = JSON.parse(readFileSync(join(folder, 'browser-stats.json'), 'utf8')) as BuildStats;
  const areas = new Map<string, number>();
  for (const [file, { bytes, inputs }] of Object.entries(outputs))
    for (const [source, { bytesInOutput }] of Object.entries(inputs)) {
      // `app/social/posts/list.ts` belongs to `app/social`; `app/main.ts` and `app/core/menu.ts`
      // belong to no area.
      const area = /^app\/(?!core\/|framework\/)[^/]+(?=\/)/.exec(source)?.[0];
      if (!area || !file.endsWith('.js')) continue;
      // Compressed size is shared out in proportion to the bytes before compression. If an area
      // gave 25,000 of a script's 100,000 bytes, and the script zips to 40,000, the area is
      // charged 10,000.
      areas.set(area, (areas.get(area) ?? 0) + Math.round(((sizes.get(file) ?? 0) * bytesInOutput) / bytes));
    }
  // Without this, statistics whose paths no longer match would give no areas, and the budget would
  // pass unchecked.
  if (![...areas.values()].some(Boolean)) throw new Error('The statistics of the build name no area');
  return areas;
}

/** The area whose pages bring the most script of their own, in the build that serves `client`. */
export function largestArea(client: string): { readonly area: string; readonly size: number } {
  // Works on a finished release only: it needs the `.gz` file beside each script, and the
  // statistics one folder up.
  const scripts = readdirSync(client).filter((file) => file.endsWith('.js'));
  const sizes = new Map(scripts.map((file) => [file, statSync(join(client, `${file}.gz`)).size]));
  const [[area, size]] = [...areaSizes(sizes, dirname(client))].sort((a, b) => b[1] - a[1]) as [[string, number]];
  return { area, size };
}

function checkBudgets(sizes: ReadonlyMap<string, number>): void {
  const first = firstScripts(output);
  const start = first.reduce((sum, script) => sum + (sizes.get(script) ?? 0), 0);
  if (start > MOST_AT_START)
    throw new Error(`The first load has ${start} bytes of script; ${MOST_AT_START} are allowed`);
  for (const [area, size] of areaSizes(sizes))
    if (size > MOST_FOR_AN_AREA)
      throw new Error(`${area} has ${size} bytes of script; ${MOST_FOR_AN_AREA} are allowed`);
  console.log(`First load: ${Math.round(start / 1000)} kB of compressed script`);
}

export async function build(kind: BuildKind = 'release'): Promise<void> {
  // Taken before anything is built: if a source is edited meanwhile, the stamp no longer matches
  // and `buildIfChanged` builds again.
  const source = await sourceHash();
  await generateAssets();
  try {
    await withMachineSlot(() => runBuilder(kind));
    if (kind === 'release') checkBudgets(await compressFiles());
    writeFileSync(stampOf(draft), source);
    // A folder can't be renamed onto one that has files in it, so the old build has to go first.
    await rm(buildFolder(kind), { recursive: true, force: true });
    await rename(draft, buildFolder(kind));
  } finally {
    // After a success the draft has already moved away, and `force` lets this pass; after a
    // failure it clears what is left.
    await rm(draft, { recursive: true, force: true });
  }
}

export async function buildIfChanged(kind: BuildKind = 'release'): Promise<void> {
  const stamp = stampOf(buildFolder(kind));
  // Without a stamp the sources aren't even hashed. Each kind has its own folder and stamp, so a
  // quick build doesn't count as a release.
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === (await sourceHash())) return;
  console.log('Building the app…');
  await build(kind);
}

// Run directly, a release is built every time, but a quick build only when the sources have
// changed.
if (import.meta.main) await (process.argv.includes('--quick') ? buildIfChanged('quick') : build());
