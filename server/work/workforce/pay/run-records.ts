import { lookupCode } from '../../../../domain/admin/config/lookup-code.ts';
import { dateLocale } from '../../../../domain/dates/date-locale.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import type { LookupRef } from '../../../../domain/records/references.ts';
import { dayOf } from '../../../../domain/work/workforce/dated-lines.ts';
import {
  readAdjustment,
  type PayRun,
  type RunKind,
  type RunRow,
} from '../../../../domain/work/workforce/pay/pay-run.ts';
import { periodName } from '../../../../domain/work/workforce/pay/period-name.ts';
import { midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import { notValid } from '../../../engine/http/refusal.ts';
import type { Condition } from '../../../engine/records/conditions.ts';
import { lookupNames } from '../../../engine/records/lookup-names.ts';
import { sharedRecords } from '../../../engine/records/shared-records.ts';
import type { Heading } from '../../../engine/reports/headings.ts';
import type { Work } from '../../../engine/work.ts';
import type { RunPeriod } from './staff-of-period.ts';

/** What only the server knows of a kind of pay run. */
export interface RunSource<Run extends PayRun, Row extends RunRow> extends RunKind<Run, Row> {
  /** Each employee's figures, without what people enter. */
  compute(work: Work, period: RunPeriod): Promise<Partial<Row>[]>;
  /** Further fields that follow from the rows. */
  beside?(rows: readonly Row[]): Partial<Run>;
  closed?(run: Run, work: Work): Promise<void>;
  /** Of each row: nobody approves it once one of these would be another one. */
  readonly approved: readonly (keyof Row & string)[];
  /** Refuses an approval for a reason of its own. */
  checkApproval?(run: Run, work: Work): Promise<void>;
  /** No day is in two runs. Without it, days may be in a further run once the others are closed. */
  readonly paysOnce?: true;
  /** The workbook's headings, by the rows' paths. */
  readonly headings: Readonly<Record<string, Heading>>;
}

type Stated = Pick<PayRun, 'enterprise' | 'start_date' | 'end_date'>;

export const rowsOf = <Run extends PayRun, Row extends RunRow>(kind: RunKind<Run, Row>, run?: Partial<Run>) =>
  (run?.[kind.rows] ?? []) as Row[];
export const entityOf = (kind: { readonly entity: string }, run: object) => valueAt(run, kind.entity) as LookupRef;

export const periodOf = (kind: { readonly entity: string }, run: Stated): RunPeriod => ({
  enterpriseId: run.enterprise.enterprise_id,
  entityId: entityOf(kind, run).lookup_id,
  start_date: run.start_date,
  end_date: run.end_date,
});

/** The runs of this kind that have some of the period's days, for the same business entity. */
export const sharingDays = (
  kind: { readonly entity: string },
  { enterpriseId, entityId, start_date, end_date }: RunPeriod,
): Condition => ({
  all: [
    { path: 'enterprise.enterprise_id', is: enterpriseId },
    { path: `${kind.entity}.lookup_id`, is: entityId },
    { path: 'start_date', to: dayOf(midnightOf(end_date, 1)) },
    { path: 'end_date', from: dayOf(start_date) },
  ],
});

export async function codesOf({ records }: Work, type: string, enterpriseId: number): Promise<LookupRef[]> {
  const codes = await sharedRecords(records, lookupCode, enterpriseId, [
    { path: 'lookupType.lookup_type_name', is: type },
  ]);
  return codes.map(({ _id, lookup_name }) => ({ lookup_id: _id, lookup_name }));
}

/** The code that a body names by its id, or as a lookup. */
export function codeAmong(codes: readonly LookupRef[], sent: unknown, field: string): LookupRef {
  const id = Number(typeof sent === 'object' ? valueAt(sent, 'lookup_id') : sent);
  const code = codes.find(({ lookup_id }) => lookup_id === id);
  if (!code) throw notValid(field);
  return code;
}

/** What lists call the run in a language. The stored name is in English. */
export async function runNameIn(
  language: string,
  kind: { readonly entity: string },
  run: Pick<PayRun, 'enterprise' | 'start_date' | 'end_date'>,
  work: Work,
): Promise<string> {
  const entity = entityOf(kind, run);
  const nameOf = await lookupNames([entity], run.enterprise, language, work);
  return `${nameOf(entity)}, ${periodName(run, dateLocale(language))}`;
}

/** The run's name and its rows as they are now. What was entered for an employee is kept. */
export async function computedFields<Run extends PayRun, Row extends RunRow>(
  source: RunSource<Run, Row>,
  run: Stated & Partial<Run>,
  work: Work,
): Promise<Partial<Run>> {
  const earlier = new Map(rowsOf(source, run).map((row) => [row.work_resource.work_resource_id, row]));
  const rows = (await source.compute(work, periodOf(source, run))).map((row) => {
    const old = earlier.get(row.work_resource!.work_resource_id);
    const entered = Object.keys(source.adjustments).map((field) => [field, valueAt(old, field) ?? 0]);
    return source.totalled({
      ...row,
      ...Object.fromEntries(entered),
      [source.choice.field]: old?.[source.choice.field],
    });
  });
  return {
    [source.core.display]: await runNameIn('en', source, run, work),
    [source.rows]: rows,
    ...source.beside?.(rows),
  } as Partial<Run>;
}

/** The stored rows with what was entered in the sent ones. No other figure is taken, and no row is added or dropped. */
export function withEntered<Run extends PayRun, Row extends RunRow>(
  kind: RunKind<Run, Row>,
  run: Run,
  sent: readonly unknown[],
): Row[] {
  const { field: choice } = kind.choice;
  const sentFor = new Map(sent.map((row) => [Number(valueAt(row, 'work_resource.work_resource_id')), row]));
  return rowsOf(kind, run).map((stored) => {
    const row = sentFor.get(stored.work_resource.work_resource_id) as Partial<Row> | undefined;
    if (!row) return stored;
    const entered: Record<string, unknown> = {};
    for (const field of Object.keys(kind.adjustments)) {
      const figure = valueAt(row, field) ?? '';
      if (figure === '' || figure === valueAt(stored, field)) continue;
      entered[field] = readAdjustment(kind, stored, figure);
      if (entered[field] === undefined) throw notValid(field);
    }
    if (choice in row) entered[choice] = row[choice] ?? undefined;
    return kind.totalled({ ...stored, ...entered });
  });
}

/** The same rows, in which new choices are codes of the enterprise. */
export async function withCodes<Run extends PayRun, Row extends RunRow>(
  { rows: name, choice: { field, type } }: RunKind<Run, Row>,
  run: Run,
  rows: readonly Row[],
  work: Work,
): Promise<Row[]> {
  const codes = await codesOf(work, type, run.enterprise.enterprise_id);
  const known = run[name] as Row[];
  return rows.map((row, place) => {
    const chosen = row[field];
    const isKnown = !chosen || valueAt(chosen, 'lookup_id') === valueAt(known[place], `${field}.lookup_id`);
    return isKnown ? row : { ...row, [field]: codeAmong(codes, chosen, field) };
  });
}
