import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Queryable } from '../database/database.ts';

/**
 * The next numbers for the numbered fields that new records lack, for each record in its place. The sequence's row stays
 * locked until the transaction ends, so numbers are neither given twice nor lost by a refused request.
 */
export async function nextNumbers(
  tx: Queryable,
  core: AnyCore,
  records: readonly object[],
  enterpriseId: number,
): Promise<Record<string, string>[]> {
  const numbers = records.map((): Record<string, string> => ({}));
  for (const [field, numbering] of Object.entries(core.numbered ?? {})) {
    const lacking = numbers.filter((_, i) => (records[i] as Record<string, unknown>)[field] === undefined);
    if (!numbering || !lacking.length) continue;
    const [row] = await tx.query<{ last: number }>(
      `insert into record_numbers values ($1, $2, $3, $4)
       on conflict (collection, field, enterprise_id) do update set last = record_numbers.last + excluded.last returning last`,
      [core.path, field, numbering.across ? 0 : enterpriseId, lacking.length],
    );
    const first = row!.last - lacking.length + 1;
    for (const [i, one] of lacking.entries())
      one[field] = (numbering.prefix ?? '') + String(first + i).padStart(numbering.digits ?? 0, '0');
  }
  return numbers;
}
