import { fiscalYear } from '../../domain/finance/fiscal-year.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(fiscalYear, {
  beforeWrite({ draft, before }) {
    if (before)
      for (const fixed of ['business_entity_name', 'financial_year_name', 'start_date', 'end_date', 'status'] as const)
        delete draft[fixed];
  },
});
