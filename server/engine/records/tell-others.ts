import type { OtherWritten } from './hooks.ts';

/** Lets areas that a record's own area doesn't know follow up on what was made or changed. */
export async function tellOthers(written: OtherWritten): Promise<void> {
  for (const other of written.work.server.areas.all('collection')) await other.otherWritten?.(written);
}
