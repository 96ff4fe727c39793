import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';

/**
 * Two servers on one data folder would ruin its database. The first locks an empty file there; the system frees it when
 * that server ends, however it ends. Gives what frees it earlier.
 */
export function lockFolder(folder: string): () => void {
  const lock = new DatabaseSync(join(folder, 'in-use'));
  try {
    lock.exec('begin exclusive');
  } catch (error) {
    throw new Error(`Another server uses the data in ${folder}`, { cause: error });
  }
  return () => lock.close();
}
