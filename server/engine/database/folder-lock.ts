import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { StartRefused } from '../start-refused.ts';

/**
 * Locks the data folder, since two servers would corrupt its database. The system releases the lock when the process
 * ends; the returned function releases it earlier.
 */
export function lockFolder(folder: string): () => void {
  const lock = new DatabaseSync(join(folder, 'in-use'));
  try {
    lock.exec('begin exclusive');
  } catch (error) {
    throw new StartRefused(`Another server uses the data in ${folder}`, { cause: error });
  }
  return () => lock.close();
}
