import { isOfferedOn, lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { AppraisalElementRating } from '../../../domain/work/appraisals/appraisal.ts';
import { badRequest, tooLong } from '../../engine/http/refusal.ts';
import { sharedWithDisabled } from '../../engine/records/shared-records.ts';
import type { Work } from '../../engine/work.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';

const scales = oncePerWork<{ code: LookupRef; isOffered: boolean }[]>();

/** The codes of a lookup type that the enterprise offers, in their order, and the one that was given before. */
export async function scaleOf(
  work: Work,
  { enterprise_id }: EnterpriseRef,
  type: string,
  given?: LookupRef,
): Promise<LookupRef[]> {
  const known = await scales(work, `${enterprise_id} ${type}`, async () => {
    const ofType = [{ path: 'lookupType.lookup_type_name', is: type }];
    const today = work.now.toISOString().slice(0, 10);
    return (await sharedWithDisabled(work.records, lookupCode, enterprise_id, ofType)).map((code) => ({
      code: { lookup_id: code._id, lookup_name: code.lookup_name },
      isOffered: isOfferedOn(today, code),
    }));
  });
  return known.flatMap(({ code, isOffered }) => (isOffered || code.lookup_id === given?.lookup_id ? code : []));
}

/** The rows, or those of them that are asked for, with their scales. A confirmed one has kept its own. */
export const withScales = (
  work: Work,
  enterprise: EnterpriseRef,
  rows: readonly AppraisalElementRating[],
  isAsked: (row: AppraisalElementRating) => boolean = () => true,
): Promise<AppraisalElementRating[]> =>
  Promise.all(
    rows.map(async (row) =>
      row.rating_options || !isAsked(row)
        ? row
        : {
            ...row,
            rating_options: await scaleOf(work, enterprise, row.rating_type.lookup_name, row.rating_value),
          },
    ),
  );

/** The code that a body names. The stored one stays valid after it has been taken off the scale. */
export function ratingIn(sent: unknown, scale: readonly LookupRef[], stored?: LookupRef): LookupRef | undefined {
  if (!sent) return undefined;
  const id = Number(valueAt(sent, 'lookup_id'));
  const rating = [stored, ...scale].find((one) => one?.lookup_id === id);
  if (!rating) throw badRequest('Not a rating of this scale');
  return rating;
}

export function responseIn(sent: unknown, longest: number): string | undefined {
  if (sent === undefined || sent === null) return undefined;
  if (typeof sent !== 'string') throw badRequest('Not a valid response');
  if (sent.length > longest) throw tooLong(longest);
  return sent || undefined;
}
