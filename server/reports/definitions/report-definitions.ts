import { typeOf } from '../../../domain/reports/parameters.ts';
import { isLookupTable } from '../../../domain/reports/query/lookup-tables.ts';
import {
  askedParameters,
  reportDefinition,
  type ReportDefinition,
  type ReportParameter,
} from '../../../domain/reports/report-definition.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { checkQuery, markFaults } from '../query/check-query.ts';
import { addFirstDefinitions } from './first-definitions.ts';
import { valueQuery, type ValueSource } from '../query/column-values.ts';

export const sourceOf = (parameter: ReportParameter): ValueSource => ({
  tablename: parameter.param_data_source_table?.table_name ?? '',
  column: parameter.param_data_source_column ?? '',
  displaycolumn: parameter.param_data_source_display_col,
  where: parameter.param_data_source_conditions,
});

async function checkDefinition(work: Work, whole: Partial<ReportDefinition>): Promise<void> {
  await checkQuery(work, 'report_query', whole);
  for (const source of askedParameters(whole).flatMap((one) => (typeOf(one) === 'LIST' ? sourceOf(one) : [])))
    if (!isLookupTable(source.tablename)) await valueQuery(work, source);
}

export const reportDefinitions = collection(reportDefinition, {
  access: { remove: 'nobody' },
  sort: 'report_name$1',
  async beforeWrite({ draft, work, before }) {
    await checkDefinition(work, { ...before, ...draft });
  },
  enterpriseAdded: addFirstDefinitions,
  present: ({ records, work }) => markFaults(records, (one) => checkDefinition(work, one)),
});

export default reportDefinitions;
