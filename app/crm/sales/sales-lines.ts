import { inject } from '@angular/core';
import type { CrmSalesRepEntry } from '../../../domain/crm/sales/crm-sales-rep.ts';
import type { StampedLine } from '../../../domain/crm/sales/periods.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { END_BEFORE_START } from '../../../domain/records/period-rules.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { FieldName, FormContext, FormRule } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import type { LinesDeclaration } from '../../framework/lines/lines-declaration.ts';

export const now = () => new Date().toISOString();

/** Two instants by the calendar days that they lie on for the person; the times of day play no part. */
export const endsNoEarlierDay =
  <T>(start: FieldName<NoInfer<T>>, end: FieldName<NoInfer<T>>): FormRule<T> =>
  ({ values }) => {
    const offset = inject(DatesService).ownOffset();
    const [first, last] = [start, end].map((name) => {
      const moment = valueAt(values, name) as string | undefined;
      return moment && dayIn(new Date(moment), offset);
    });
    return first && last && last < first ? END_BEFORE_START : undefined;
  };

const isStored = ({ values }: FormContext<StampedLine>) => !!values.last_updatedAt;

/** Who changed a line last, and when: shown in its details. */
export const stampFields = <L extends StampedLine>() =>
  ({
    last_updated_by: {
      label: 'NEW_VARIABLES.UPDATED_BY',
      control: 'shown',
      in: ['view'],
      when: isStored,
      view: { text: ({ values: { last_updated_by: by } }) => (by ? `${by.f_name} ${by.l_name}` : '') },
    },
    last_updatedAt: {
      label: 'CRM_ACCOUNTS.UPDATED_ON',
      control: 'shown',
      in: ['view'],
      when: isStored,
      view: { format: 'datetime' },
    },
  }) satisfies Record<string, KindField<StampedLine>> as LinesDeclaration<L>['fields'];

/** The sales representatives of an account, an opportunity or a quote. */
export const SALES_REP_TABLE = {
  label: 'CRM_ACCOUNTS.CRM_SALES_REPS',
  name: 'CRM_ACCOUNTS.CRM_SALES_REP',
  fields: {
    sales_rep_id: { label: 'CRM_ACCOUNTS.CRM_SALES_REP', fixed: ['edit'] },
    from_date: { label: 'WORK_ABSENCES.WORK_FROM_DATE' },
    to_date: { label: 'WORK_ABSENCES.WORK_TO_DATE' },
    ...stampFields<CrmSalesRepEntry>(),
  },
  columns: ['sales_rep_id', 'from_date', 'to_date'],
  order: ['sales_rep_id', 'from_date'],
  ids: { VIEW: { dialog: 'salesRepDetailsModal' } },
} as const satisfies LinesDeclaration<CrmSalesRepEntry>;
