import { enterpriseIdOf } from '../../engine/records/records.ts';
import type { Work } from '../../engine/work.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';
import { ownWorkResource } from '../workforce/work-resources.ts';

interface Reader {
  /** The caller's work resource. It decides what is hidden, even after it was disabled. */
  readonly resourceId?: number;
  /** The same while it is enabled. */
  readonly raterId?: number;
}

const readers = oncePerWork<Reader>();

export const readerOf = (work: Work, record: object): Promise<Reader> =>
  readers(work, enterpriseIdOf(record), async () => {
    const own = await ownWorkResource(work, enterpriseIdOf(record));
    return { resourceId: own?._id, raterId: own?.is_enabled ? own._id : undefined };
  });
