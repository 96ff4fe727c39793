import { valueAt } from '../../../domain/records/paths.ts';
import { lacksResponse } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { isAt, type Level } from '../../../domain/work/appraisals/appraisal-template.ts';
import {
  type AppraisalElementRating,
  LONGEST_RESPONSE,
  type WorkAppraisal,
} from '../../../domain/work/appraisals/appraisal.ts';
import { missing } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';
import { refused } from '../workforce/time-records.ts';
import { ratingIn, responseIn, scaleOf, withScales } from './rating-scales.ts';

const keyOf = (row: unknown) =>
  `${Number(valueAt(row, 'appraisal_element.element_id'))} ${Number(valueAt(row, 'level.lookup_id'))}`;

type Answered = Pick<WorkAppraisal, 'enterprise' | 'appraisal_elements'>;

/** The stored rows with the responses and ratings that were sent for one level. Nothing else is taken from the body. */
export function answered(work: Work, record: Answered, level: Level, sent: unknown): Promise<AppraisalElementRating[]> {
  if (!Array.isArray(sent)) throw missing('appraisal_elements');
  const answers = new Map(sent.map((row: unknown) => [keyOf(row), row]));
  return Promise.all(
    record.appraisal_elements.map(async (row) => {
      const answer = answers.get(keyOf(row));
      if (!answer || !isAt(level)(row)) return row;
      const rating_options = await scaleOf(work, record.enterprise, row.rating_type.lookup_name, row.rating_value);
      const given = {
        element_value: responseIn(valueAt(answer, 'element_value'), LONGEST_RESPONSE),
        rating_value: ratingIn(valueAt(answer, 'rating_value'), rating_options, row.rating_value),
      };
      if (lacksResponse({ ...given, rating_options })) throw refused('APPRAISAL_RESPONSE_MISSING');
      return { ...row, ...given };
    }),
  );
}

/**
 * The rows once a level's block is confirmed: it keeps its scales, as its score would change with their codes. It can't be
 * completed later. A row whose scale has no codes can't be rated at all.
 */
export async function confirmed(
  work: Work,
  { enterprise, appraisal_elements }: Answered,
  level: Level,
): Promise<AppraisalElementRating[]> {
  const rows = await withScales(work, enterprise, appraisal_elements, isAt(level));
  const unrated = rows.filter(isAt(level)).filter((row) => row.is_mandatory && !row.rating_value);
  if (unrated.some((row) => row.rating_options?.length)) throw refused('APPRAISAL_MANDATORY_UNRATED');
  return rows;
}
