import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { WithQuery } from '../../../domain/reports/query/query-fault.ts';
import { shown } from '../../framework/forms/form-field.ts';

/** The name of a definition as its list shows it, which says so when it can't be run any more. */
export const runnableName = <T extends WithQuery>(name: keyof T & string) => ({
  [name]: (one: T): string | undefined =>
    one.query_fault && (inject(TranslateService).instant('REPORTS.CANNOT_RUN', { name: one[name] }) as string),
});

/** The entry of a kind's `fields` that says why. */
export const queryFault = {
  ...shown<WithQuery>('REPORTS.FAULT', ({ record }) =>
    inject(TranslateService).instant('REPORTS.QUERY_FAULT', { fault: record?.query_fault }),
  ),
  in: ['edit', 'view'],
  wide: true,
  when: ({ record }: { readonly record?: WithQuery }) => !!record?.query_fault,
} as const;
