import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Queryable } from '../database/database.ts';

/**
 * The next number for each numbered field that a new record lacks. The sequence's row stays locked until the
 * transaction ends, so numbers are neither given twice nor lost by a refused request.
 */
export async function nextNumbers(
  tx: Queryable,
  core: AnyCore,
  record: object,
  enterpriseId: number,
): Promise<Record<string, string>> {
  const numbers: Record<string, string> = {};
  for (const [field, numbering] of Object.entries(core.numbered ?? {})) {
    if (!numbering || (record as Record<string, unknown>)[field] !== undefined) continue;
    const [row] = await tx.query<{ last: number }>(
      `insert into record_numbers values ($1, $2, $3, 1)
       on conflict (collection, field, enterprise_id) do update set last = record_numbers.last + 1 returning last`,
      [core.path, field, numbering.across ? 0 : enterpriseId],
    );
    numbers[field] = (numbering.prefix ?? '') + String(row!.last).padStart(numbering.digits ?? 0, '0');
  }
  return numbers;
}
