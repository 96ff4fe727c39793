import { LONGEST_SCRIPT } from '../../../domain/reports/query/parse-query.ts';

/** The entry of a kind's `fields` for a query script. */
export const queryField = (label: string) =>
  ({
    label,
    control: () => import('./query-field.component.ts').then((file) => file.QueryFieldComponent),
    max: LONGEST_SCRIPT,
    readsItself: true,
    wide: true,
  }) as const;
