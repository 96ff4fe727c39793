import { fiscalYear } from '../../domain/finance/fiscal-year.ts';
import { seed } from '../engine/seeds/seed.ts';

export default seed('finance settings', 30, async ({ add, lookup, enterprise, work }) => {
  // A year begins in April.
  const year = work.now.getUTCFullYear() - (work.now.getUTCMonth() < 3 ? 1 : 0);
  for (const id of [1, 3]) {
    const common = {
      enterprise: enterprise(id),
      business_entity_name: lookup('BUSINESS_ENTITY_NAMES'),
      is_enabled: true,
    };
    for (const first of [year - 2, year - 1, year])
      await add(fiscalYear, {
        ...common,
        financial_year_name: `${first}-${first + 1}`,
        start_date: `${first}-04-01T00:00:00.000Z`,
        end_date: `${first + 1}-03-31T00:00:00.000Z`,
        current_financial_year: first === year,
        status: lookup('FINANCE_FISCAL_YEAR_STATUSES', first === year ? 'OPEN' : 'CLOSED'),
      });
  }
});
