/*
 * Holds field groups shared by the forms of projects, tasks, tickets and devices. `figureFields`
 * is a generic function so that each caller gets the layout typed for its own record, while
 * `lastChangeFields` is a plain object to be spread into line tables. The latter's texts are
 * computed: the name comes from the record around the line, the time from the line itself.
 */
import { inject } from '@angular/core';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { WorkFigures } from '../../../domain/work/projects/work-figures.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { currencies } from '../../framework/field-groups/currency-options.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';
import { inSection } from '../../framework/kinds/in-section.ts';

/**
 * Totals are left out of the create form and fixed while editing, so they can be read there but
 * not typed in.
 */
const total = (label: string) => ({ label, in: ['edit', 'view'], fixed: ['edit'] }) as const;

/** The budget and the running totals of a project, a task or a ticket. */
export const figureFields = <T extends WorkFigures>() =>
  inSection<WorkFigures>('WORK_PROJECTS.BUDGET', {
    currency: { label: 'COMMON_FIELDS.CURRENCY', control: 'search', options: currencies },
    budgeted_amount: { label: 'WORK_PROJECTS.BUDGETED_AMOUNT' },
    budgeted_hours: { label: 'WORK_PROJECTS.BUDGETED_HOURS' },
    actual_amount: { label: 'WORK_PROJECTS.ACTUAL_AMOUNT', in: ['edit', 'view'] },
    total_billed_hours: total('WORK_PROJECTS.TOTAL_BILLED_HOURS'),
    total_non_billed_hours: total('WORK_PROJECTS.TOTAL_NON_BILLED_HOURS'),
    total_logged_hours: total('WORK_PROJECTS.TOTAL_LOGGED_HOURS'),
    total_billed_amount: total('WORK_PROJECTS.TOTAL_BILLED_AMOUNT'),
    total_non_billed_amount: total('WORK_PROJECTS.TOTAL_NON_BILLED_AMOUNT'),
  }) as KindLayout<T>;

interface Stamped {
  readonly values: { readonly last_updatedAt?: string | null };
  readonly parent?: StoredRecord;
}

/** Ends a line's details: who last saved the record, and when the line itself was last changed. */
export const lastChangeFields = {
  $updated_by: {
    label: 'WORK_PROJECTS.LAST_UPDATED_BY',
    control: 'shown',
    in: ['view'],
    view: {
      // Dropping missing parts before joining avoids stray spaces: a last name alone is shown as
      // it is, and without a parent the text is empty.
      text: ({ parent }: Stamped) => [parent?.updated_by?.f_name, parent?.updated_by?.l_name].filter(Boolean).join(' '),
    },
  },
  $updated_at: {
    label: 'WORK_PROJECTS.LAST_UPDATED_AT',
    control: 'shown',
    in: ['view'],
    view: {
      // A line without a time gives an empty text and never reaches the date formatter.
      text: ({ values }: Stamped) =>
        values.last_updatedAt ? inject(DatesService).dbTimezoneFormatWithHours(values.last_updatedAt) : '',
    },
  },
} as const;
