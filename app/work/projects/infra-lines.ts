/*
 * Declares the line tables for a device's memory, status and assignment histories, built anew on
 * each call of `infraLines` so that the date pattern passed in reaches the start and end dates of
 * all three. The tables share the two date fields from `period`, whose order check reads both
 * dates together. Memory and status lines also take the limits of `history`, while assignments do
 * without them. The callbacks use inject, so they have to run inside an injection context.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  hasOpenStatus,
  type InfraAssignment,
  type InfraRamDetail,
  type InfraStatusDetail,
  withLastClosed,
  type WorkInfraElement,
} from '../../../domain/work/projects/infra-element.ts';
import { END_NOT_AFTER_START } from '../../../domain/records/period-rules.ts';
import { dayOrderFault, type EffectiveLine } from '../../../domain/work/projects/periods.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { lastChangeFields } from './work-fields.ts';

const EXISTS = 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS';
/**
 * `as const` keeps the two names literal, so the tuple can be spread into the typed columns and
 * also supply the name type in `phone`.
 */
const PERIOD = ['effective_start_date', 'effective_end_date'] as const;

/**
 * A function rather than a constant, because inject needs an injection context and there is none
 * while the module loads.
 */
const today = () => inject(DatesService).today();
const fromToday = () => ({ effective_start_date: today() });

/** Reversed dates are reported at once, at the one that was changed last. */
function period<L extends EffectiveLine>(pattern?: string) {
  // `name` is a marker to be matched against `$moved`, not a field key. A given `message` replaces
  // the fault that dayOrderFault returns, so the start date words it differently from the end
  // date.
  const day = (label: string, name: string, message?: string): KindField<EffectiveLine> => ({
    label,
    view: { pattern },
    // Leaves the marker that the check below reads: a change to the start date sets `$moved` to
    // 'start', one to the end date sets it to 'end'.
    changed: () => ({ $moved: name }),
    checksAtOnce: true,
    check: ({ values }) => {
      // Both dates run this check on the same pair, so the marker decides which one reports. If
      // the start is moved past the end, `$moved` is 'start' and the end date stays quiet. Until
      // one of them changes, neither reports.
      const fault =
        values['$moved'] === name ? dayOrderFault(values.effective_start_date, values.effective_end_date) : undefined;
      return fault && (message ?? fault);
    },
  });
  return {
    effective_start_date: day('COMMON_FIELDS.START_DATE', 'start', END_NOT_AFTER_START) as KindField<L>,
    effective_end_date: day('COMMON_FIELDS.END_DATE', 'end') as KindField<L>,
  };
}

/** A history grows by one line per save, which ends the last one. A line that is not stored yet is removed, not changed. */
const history = <L extends EffectiveLine>(name: 'ram_details' | 'statuses') => ({
  // Counted from `record`: 3 lines there give a limit of 4, while no record or no history gives 1.
  most: ({ record }: FormContext<WorkInfraElement>) => (record?.[name]?.length ?? 0) + 1,
  onAdd: (others: readonly L[]) => withLastClosed(others, today()),
  // `mode` is that of the device's form. While a device is being created its first line has no
  // `_id` either, and testing the mode keeps that line open to changes.
  isReadOnly: ({ _id }: L, { mode }: FormContext<WorkInfraElement>) => mode === 'edit' && _id === undefined,
});

/** The three histories of a device; without a pattern, days are written in the person's own. */
export const infraLines = (pattern?: string) => ({
  ram_details: lineTable<InfraRamDetail, WorkInfraElement>({
    label: 'WORK_INFRA_ELEMENTS.RAM_HISTORY',
    name: 'WORK_INFRA_ELEMENTS.RAM',
    fields: {
      ram1_gb: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_RAM1_GB' },
      ram2_gb: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_RAM2_GB' },
      ram3_gb: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_RAM3_GB' },
      ram4_gb: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_RAM4_GB' },
      ...period<InfraRamDetail>(pattern),
      ...lastChangeFields,
    },
    columns: ['ram1_gb', 'ram2_gb', 'ram3_gb', 'ram4_gb', ...PERIOD],
    phone(text) {
      const texts = inject(TranslateService);
      const slot = (n: 1 | 2 | 3 | 4) =>
        `${texts.instant(`WORK_INFRA_ELEMENTS.WORK_INFRA_RAM${n}_GB`)}: ${text(`ram${n}_gb`)}`;
      // Gives an array of one text or none, so that spreading it below adds no row for a missing
      // date. An entry with a start but no end takes three rows: two for the slots and one for the
      // start.
      const day = (label: string, name: (typeof PERIOD)[number]) =>
        text(name) ? [`${texts.instant(label)}: ${text(name)}`] : [];
      return [
        `${slot(1)} ; ${slot(2)}`,
        `${slot(3)} ; ${slot(4)}`,
        ...day('COMMON_FIELDS.START_DATE', 'effective_start_date'),
        ...day('COMMON_FIELDS.END_DATE', 'effective_end_date'),
      ];
    },
    // Each slot begins as the string '0', so one that is left alone holds a value. Calling
    // `fromToday()` inside the arrow takes the date when a line is started.
    start: () => ({ ram1_gb: '0', ram2_gb: '0', ram3_gb: '0', ram4_gb: '0', ...fromToday() }),
    ...history<InfraRamDetail>('ram_details'),
    ids: { VIEW: { dialog: 'ramDetailsView' } },
  }),
  statuses: lineTable<InfraStatusDetail, WorkInfraElement>({
    label: 'WORK_PROJECTS.STATUS_HISTORY',
    name: 'COMMON_FIELDS.STATUS',
    fields: {
      status: { label: 'COMMON_FIELDS.STATUS', wide: true },
      ...period<InfraStatusDetail>(pattern),
      notes: { label: 'COMMON_FIELDS.NOTES' },
      ...lastChangeFields,
    },
    columns: ['status', ...PERIOD, 'notes'],
    start: fromToday,
    ...history<InfraStatusDetail>('statuses'),
    rules: [
      ({ mode, values, parent }) =>
        mode === 'create' && hasOpenStatus((parent as WorkInfraElement).statuses ?? [], values.status!)
          ? EXISTS
          : undefined,
    ],
    ids: { VIEW: { dialog: 'statusDetailsView' } },
  }),
  infra_assignments: lineTable<InfraAssignment, WorkInfraElement>({
    label: 'WORK_INFRA_ELEMENTS.ASSIGNMENTS',
    name: 'WORK_INFRA_ELEMENTS.ASSIGNMENT',
    fields: {
      assigned_to: { label: 'WORK_PROJECTS.WORK_RESOURCE', wide: true },
      ...period<InfraAssignment>(pattern),
      notes: { label: 'COMMON_FIELDS.NOTES', in: ['view'] },
      ...lastChangeFields,
    },
    columns: ['assigned_to', ...PERIOD],
    start: fromToday,
    ids: { VIEW: { dialog: 'assignmentDetailsView' } },
  }),
});
