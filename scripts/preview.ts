import { rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { parseArgs } from 'node:util';
import { clientFolder } from './build-client.ts';
import { prepare } from './prepare.ts';

const { values, positionals } = parseArgs({ allowPositionals: true, options: { keep: { type: 'boolean' } } });
const port = Number(positionals[0] ?? 8100);
const dataFolder = join(dirname(import.meta.dirname), '.cache', `preview-${port}`);

await prepare('quick');
if (!values.keep) await rm(dataFolder, { recursive: true, force: true });
Object.assign(process.env, { PORT: String(port), DATA_DIR: dataFolder, CLIENT_DIR: clientFolder('quick') });
process.env['DEMO_PASSWORD'] ??= 'secret';
await import('../server/main.ts');
