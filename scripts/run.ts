import { buildIfChanged } from './build-client.ts';

await buildIfChanged();
await import('../server/main.ts');
