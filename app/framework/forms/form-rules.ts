import { valueAt } from '../../../domain/records/paths.ts';
import type { FieldName, FormRule } from './form-context.ts';

const END_BEFORE_START = 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_END_DATE_GREATER_START';

/** Both ends of a period by calendar day; one that ends on the day it begins is fine. */
export const endNotBefore =
  <T>(start: FieldName<NoInfer<T>>, end: FieldName<NoInfer<T>>, fault = END_BEFORE_START): FormRule<T> =>
  ({ values }) => {
    const [first, last] = [start, end].map((name) => String(valueAt(values, name) ?? '').slice(0, 10));
    return first && last && first > last ? fault : undefined;
  };
