import { typeOf } from '../../../domain/reports/parameters.ts';
import { isLookupTable } from '../../../domain/reports/query/lookup-tables.ts';
import { askedParameters, reportDefinition, type ReportDefinition } from '../../../domain/reports/report-definition.ts';
import { report } from '../../../domain/reports/report-submission.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { sourceOf } from '../definitions/report-definitions.ts';
import { checkedQuery, type CheckedQuery } from '../query/check-query.ts';
import { valueQuery } from '../query/column-values.ts';
import { queryScope } from '../query/run-query.ts';

/** Refuses like a run would that the caller has submitted, or like the list of a value that they must choose. */
async function checkRun(definition: ReportDefinition, work: Work, enterpriseId: number): Promise<void> {
  const check = async (checked: CheckedQuery) => {
    // Whoever reads this list may report on it; asking again would never end.
    if (checked.table.collection.servedAs !== report.path) await queryScope(checked, work, enterpriseId);
  };
  await check(await checkedQuery(work, definition.report_query ?? ''));
  for (const one of askedParameters(definition)) {
    const source = sourceOf(one);
    const isAsked = typeOf(one) === 'LIST' && one.is_mandatory && !one.default_value;
    if (isAsked && !isLookupTable(source.tablename)) await check(await valueQuery(work, source));
  }
}

const closed = oncePerWork<number[]>();

/** An enterprise's reports, or at 0 those of all, that can only fail for the caller, whatever they fill in. */
export const closedReports = (work: Work, enterpriseId: number): Promise<number[]> =>
  closed(work, enterpriseId, async () => {
    const owned: Condition = enterpriseId ? { path: 'enterprise.enterprise_id', is: enterpriseId } : { all: [] };
    const ids: number[] = [];
    for (const definition of await work.records.find(reportDefinition, owned))
      try {
        await checkRun(definition, work, enterpriseId);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        ids.push(definition._id);
      }
    return ids;
  });
