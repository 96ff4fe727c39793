import { copyFile, readFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { build, stop, type Plugin } from 'esbuild';

const root = dirname(import.meta.dirname);
const source = join(root, 'app', 'maps', 'page');

/** The routing control's default router is never used, and its texts in many languages would double the bundle. */
const withoutDefaultRouter: Plugin = {
  name: 'without-default-router',
  setup: (bundler) => bundler.onLoad({ filter: /leaflet-routing-machine.src.osrm-v1\.js$/ }, () => ({ contents: '' })),
};

/** The oldest browsers, in the bundler's words: "Safari >= 17.5" is `safari17.5`. */
async function oldestBrowsers(): Promise<string[]> {
  const list = await readFile(join(root, '.browserslistrc'), 'utf8');
  return Array.from(list.matchAll(/^(\w+) >= ([\d.]+)$/gm), ([, name, version]) => name!.toLowerCase() + version);
}

/** The map is a page of its own in a frame, so it is bundled apart from the app. */
export async function buildMapPage(assets: string): Promise<void> {
  const outdir = join(assets, 'map', 'tavrinmap');
  await build({
    entryPoints: ['tavrinscript.ts', 'map.css'].map((file) => ({ in: join(source, file), out: 'tavrinscript' })),
    outdir,
    bundle: true,
    format: 'esm',
    target: await oldestBrowsers(),
    minify: true,
    loader: { '.png': 'dataurl', '.svg': 'dataurl' },
    plugins: [withoutDefaultRouter],
    logLevel: 'error',
  });
  // Its service would run for as long as the app does.
  await stop();
  await copyFile(join(source, 'index.html'), join(outdir, 'index.html'));
}

// With a build's assets folder as argument, only the map page of that build is renewed.
if (import.meta.main) await buildMapPage(process.argv[2]!);
