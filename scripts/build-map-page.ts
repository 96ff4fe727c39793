import { copyFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { build, stop, type Plugin } from 'esbuild';

const source = join(dirname(import.meta.dirname), 'app', 'maps', 'page');

/** The routing control's default router is never used, and its texts in many languages would double the bundle. */
const withoutDefaultRouter: Plugin = {
  name: 'without-default-router',
  setup: (bundler) => bundler.onLoad({ filter: /leaflet-routing-machine.src.osrm-v1\.js$/ }, () => ({ contents: '' })),
};

/** The map is a page of its own in a frame, so it is bundled apart from the app. */
export async function buildMapPage(assets: string): Promise<void> {
  const outdir = join(assets, 'map', 'tavrinmap');
  await build({
    entryPoints: ['tavrinscript.ts', 'map.css'].map((file) => ({ in: join(source, file), out: 'tavrinscript' })),
    outdir,
    bundle: true,
    format: 'esm',
    target: ['chrome120', 'safari17', 'firefox120'],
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
