import { fiscalYear } from '../../domain/finance/fiscal-year.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(fiscalYear);
