import type { FieldPath } from './record-core.ts';
import type { Rule } from './rules.ts';

/** The rule that these fields keep what they held when the record was made, for a core's `rules`. */
export const neverChanges =
  <T>(...paths: FieldPath<NoInfer<T>>[]): Rule<T> =>
  (_record, { before, changes }) => {
    const moved = before && paths.find(changes);
    return moved && { text: 'FORMS.FIXED', field: moved };
  };
