import { sumOf } from '../../../domain/records/amounts.ts';
import type { FieldSpecs } from '../../../domain/records/fields.ts';
import { valuesAt } from '../../../domain/records/paths.ts';

/** The totals that a record's lines propose, by field. */
export const proposedSums = (specs: FieldSpecs = {}, record: object): Readonly<Record<string, number>> =>
  Object.fromEntries(
    Object.entries(specs).flatMap(([name, spec]) =>
      spec?.kind === 'number' && spec.sums ? [[name, sumOf(valuesAt(record, spec.sums) as number[])]] : [],
    ),
  );
