import { STEPS } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { isAt, LEVELS } from '../../../domain/work/appraisals/appraisal-template.ts';
import { appraisalPart, workAppraisal } from '../../../domain/work/appraisals/appraisal.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { withScales } from './rating-scales.ts';

/** For the samples, and what earlier versions confirmed: its scores stay as they are now. */
export default seed(
  'scales of confirmed appraisals',
  40,
  async ({ work }) => {
    const { records } = work;
    for (const { _id, enterprise, appraisal_elements: rows, ...steps } of await records.find(workAppraisal)) {
      const done = LEVELS.filter((level) => steps[STEPS[level].date]).map(isAt);
      const appraisal_elements = await withScales(work, enterprise, rows, (row) => done.some((isDone) => isDone(row)));
      await records.updateQuietly(workAppraisal, _id, { appraisal_elements });
    }
    for (const { _id, enterprise, appraisal_elements: rows, completed_date } of await records.find(appraisalPart)) {
      const appraisal_elements = await withScales(work, enterprise, rows, () => !!completed_date);
      await records.updateQuietly(appraisalPart, _id, { appraisal_elements });
    }
  },
  false,
);
