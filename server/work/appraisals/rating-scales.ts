import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { AppraisalElementRating } from '../../../domain/work/appraisals/appraisal.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { asSeenBy } from '../../engine/records/shared-settings.ts';
import type { Work } from '../../engine/work.ts';
import { oncePerWork } from '../workforce/standing.ts';

const scales = oncePerWork<LookupRef[]>();

/** The codes of a lookup type that the enterprise offers, in their order. */
export const scaleOf = (work: Work, enterprise: EnterpriseRef, type: string): Promise<LookupRef[]> =>
  scales(work, `${enterprise.enterprise_id} ${type}`, async () => {
    const codes = await work.records.find(lookupCode, {
      all: [
        { path: 'enterprise.enterprise_id', is: [0, enterprise.enterprise_id] },
        { path: 'lookupType.lookup_type_name', is: type },
      ],
    });
    return codes
      .filter((code) => asSeenBy(lookupCode, code, enterprise).is_enabled)
      .map(({ _id, lookup_name }) => ({ lookup_id: _id, lookup_name }));
  });

export const withScales = (work: Work, enterprise: EnterpriseRef, rows: readonly AppraisalElementRating[]) =>
  Promise.all(
    rows.map(async (row) => ({ ...row, rating_options: await scaleOf(work, enterprise, row.rating_type.lookup_name) })),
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
  if (typeof sent !== 'string' || sent.length > longest) throw badRequest('Not a valid response');
  return sent || undefined;
}
