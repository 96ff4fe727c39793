import { valueAt } from '../../../domain/records/paths.ts';
import type { FormRule } from '../kinds/kind.ts';

const END_BEFORE_START = 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_END_DATE_GREATER_START';

/** Both ends of a period by calendar day; one that ends on the day it begins is fine. */
export const endNotBefore =
  (start: string, end: string, fault = END_BEFORE_START): FormRule =>
  (values) => {
    const [first, last] = [valueAt(values, start), valueAt(values, end)].map((value) => String(value ?? '').slice(0, 10));
    return first && last && first > last ? fault : undefined;
  };
