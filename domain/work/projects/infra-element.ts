import { date, digits, flag, lines, lookup, text } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { dayOf, LINE_STAMPS } from '../workforce/dated-lines.ts';
import { type WorkResourceRef, workResourceRef } from '../workforce/work-resource.ts';
import { closingDay, type EffectiveLine, isOpen } from './periods.ts';

export interface InfraRamDetail extends EffectiveLine {
  ram1_gb: string;
  ram2_gb?: string;
  ram3_gb?: string;
  ram4_gb?: string;
}

export interface InfraStatusDetail extends EffectiveLine {
  status: LookupRef;
  notes?: string;
}

export interface InfraAssignment extends EffectiveLine {
  assigned_to: WorkResourceRef;
  notes?: string;
}

/** One device of the enterprise's inventory. */
export interface WorkInfraElement extends TenantRecord {
  business_entity_name: LookupRef;
  device_number: string;
  device_name: string;
  device_type: LookupRef;
  make: LookupRef;
  model: string;
  processor?: string;
  serial_number: string;
  hdd_gb?: string;
  acquired_date?: string | null;
  description?: string;
  in_use: boolean;
  shared: boolean;
  build1: LookupRef;
  build2: LookupRef;
  location: LookupRef;
  statuses: InfraStatusDetail[];
  /** That of the last status line, by which lists are sorted and searched. */
  status?: LookupRef | null;
  ram_details: InfraRamDetail[];
  infra_assignments: InfraAssignment[];
}

/** A new RAM or status line ends the last one. An earlier line that is open stays so. */
export function withLastClosed<L extends EffectiveLine>(history: readonly L[], today: string): readonly L[] {
  const last = history.at(-1);
  if (!last || !isOpen(last)) return history;
  return history.with(-1, { ...last, effective_end_date: closingDay(last.effective_start_date, today) });
}

export const hasOpenStatus = (statuses: readonly InfraStatusDetail[], status: LookupRef): boolean =>
  statuses.some((line) => isOpen(line) && line.status?.lookup_name === status.lookup_name);

/** Whether the line has this person hold the device. Lines that have ended are history. */
export const isHeldBy =
  (resourceId: number, today: string) =>
  (line: InfraAssignment): boolean =>
    line.assigned_to.work_resource_id === resourceId &&
    (isOpen(line) || dayOf(line.effective_end_date!) > dayOf(today));

const period = {
  effective_start_date: date({ required: true }),
  effective_end_date: date(),
};
const dated = {
  owned: LINE_STAMPS,
  rules: [endsAfter<EffectiveLine>('effective_start_date', 'effective_end_date', { or: 'sameDay' })],
} as const;
/** What is closed is history. */
const history = { ...dated, canEdit: isOpen, canRemove: isOpen };
const gigabytes = (required = false) => digits({ required, max: 6 });

export const infraElement = core<WorkInfraElement>({
  path: 'workinfraelements',
  page: 'WORK_INFRA_ELEMENTS',
  display: 'device_name',
  search: ['device_name', 'device_number', 'serial_number', 'model'],
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: true }),
    device_number: text({ required: true, fixed: true, max: 30 }),
    device_name: text({ required: true, fixed: true, max: 80 }),
    device_type: lookup('WORK_INFRA_ELEMENT_DEVICE_TYPES', { required: true, fixed: true }),
    make: lookup('WORK_INFRA_ELEMENT_MAKES', { required: true, fixed: true }),
    model: text({ required: true, fixed: true, max: 80 }),
    processor: text({ max: 80 }),
    serial_number: text({ required: true, max: 60 }),
    hdd_gb: gigabytes(),
    build1: lookup('WORK_INFRA_ELEMENT_BUILD_1', { required: true }),
    build2: lookup('WORK_INFRA_ELEMENT_BUILD_2', { required: true }),
    location: lookup('WORK_INFRA_ELEMENT_LOCATIONS', { required: true }),
    description: text({ max: 2000 }),
    acquired_date: date(),
    in_use: flag(undefined, { fixed: true }),
    shared: flag(undefined, { fixed: true }),
    status: lookup('WORK_INFRA_ELEMENT_STATUSES', { owned: true }),
    ram_details: lines<InfraRamDetail>({
      fields: { ram1_gb: gigabytes(true), ram2_gb: gigabytes(), ram3_gb: gigabytes(), ram4_gb: gigabytes(), ...period },
      ...history,
    }),
    statuses: lines<InfraStatusDetail>({
      fields: {
        status: lookup('WORK_INFRA_ELEMENT_STATUSES', { required: true }),
        notes: text({ max: 500 }),
        ...period,
      },
      ...history,
    }),
    infra_assignments: lines<InfraAssignment>({
      fields: {
        assigned_to: workResourceRef({ required: true }),
        notes: text({ max: 500 }),
        ...period,
      },
      unique: ['assigned_to.work_resource_id'],
      uniqueWhile: isOpen,
      ...dated,
    }),
  },
  unique: [['device_number']],
  indexed: ['device_name', 'device_type.lookup_name', 'status.lookup_name'],
});
