import { shownLevels } from '../../../domain/work/appraisals/appraisal-steps.ts';
import type { Level } from '../../../domain/work/appraisals/appraisal-template.ts';
import type { WorkAppraisal } from '../../../domain/work/appraisals/appraisal.ts';
import { approverKeyOf, approverRolesOn, matrixShows } from '../../../domain/work/workforce/standing.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import type { Work } from '../../engine/work.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';
import { standingOf } from '../workforce/standing.ts';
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

/** The blocks that the caller sees. */
export async function levelsFor(work: Work, appraisal: WorkAppraisal): Promise<readonly Level[]> {
  const standing = await standingOf(work, enterpriseIdOf(appraisal), 'W-Appraisal');
  const roles = approverRolesOn(standing, appraisal).map(approverKeyOf);
  const oversees = standing.isAdmin || roles.some((role) => matrixShows(standing, role));
  return shownLevels(appraisal, (await readerOf(work, appraisal)).resourceId, oversees);
}
