import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { keepEmptyDatabase } from '../server/engine/database/empty-database.ts';
import { buildIfChanged, type BuildKind } from './build-client.ts';

/** All that takes long and can be done before the server starts. */
export const prepare = async (kind: BuildKind = 'release'): Promise<void> => {
  await Promise.all([
    buildIfChanged(kind),
    keepEmptyDatabase(async (folder) => (await openEmbeddedDatabase(folder)).close()),
  ]);
};
