import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { wholeMinute } from '../../../domain/dates/time-window.ts';
import { applicableYears } from '../../../domain/work/workforce/absences/absence-setting.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { LinesDeclaration } from '../../framework/lines/lines-declaration.ts';

const thisYear = () => parseInt(inject(DatesService).today());

export const getApplicableYearOptions = () =>
  applicableYears(thisYear()).map((year) => ({ ID: year, NAME: String(year), value: year % 100 }));

export const templateFields = {
  template_num: { label: 'WORK_SKILLS_TEMPLATES.WORK_TEMPLATE_NUMBER' },
  template_name: { label: 'WORK_SKILLS_TEMPLATES.WORK_TEMPLATE_NAME' },
  applicable_year: {
    label: 'COMMON_FIELDS.WORK_APPLICABLE_YEAR',
    control: 'select',
    pick: 0,
    options: getApplicableYearOptions,
  },
  effective_start_date: { label: 'COMMON_FIELDS.EFFECTIVE_START_DATE' },
  effective_end_date: { label: 'COMMON_FIELDS.EFFECTIVE_END_DATE' },
} as const;

export const thisYearsPeriod = () => ({
  effective_start_date: `${thisYear()}-01-01T00:00:00.000Z`,
  effective_end_date: `${thisYear()}-12-31T00:00:00.000Z`,
});

/** The element ids of a line table's dialogs. */
export const dialogIds = (add: string, edit: string, remove: string): LinesDeclaration['ids'] => ({
  ADD: { dialog: add },
  EDIT: { dialog: edit },
  DELETE: { dialog: remove },
});

/** A phone line of labels and values. Runs where `inject()` works. */
export function labelled(...pairs: (readonly [label: string, value: string])[]): string {
  const texts = inject(TranslateService);
  return pairs.map(([label, value]) => `${texts.instant(label) as string}: ${value}`).join('; ');
}

export const assignedResourceTable = {
  label: 'WORK_APPRAISALS.ASSIGNED_RESOURCES',
  name: 'WORK_INFRA_ELEMENTS.ASSIGNMENT',
  columns: ['work_resource_id', 'assigned_date', 'is_enabled'],
  searchable: true,
  start: () => ({ assigned_date: wholeMinute(new Date()) }),
} as const;

export const assignedResourceFields = {
  work_resource_id: { label: 'WORK_PROJECTS.WORK_RESOURCE', fixed: ['edit'] },
  assigned_date: { label: 'COMMON_FIELDS.ASSIGNED_DATE', view: { format: 'date' } },
  is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
} as const;

export const lastUpdatedAt = {
  label: 'WORK_PROJECTS.LAST_UPDATED_AT',
  control: 'shown',
  view: { format: 'date' },
  when: ({ values }: { values: { last_updatedAt?: unknown } }) => !!values.last_updatedAt,
} as const;
