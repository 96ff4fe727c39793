import { inject } from '@angular/core';
import { showDate, STORED_LOCALE } from '../../../domain/dates/date-text.ts';
import {
  type InfraAssignment,
  infraElement,
  isHeldBy,
  type WorkInfraElement,
} from '../../../domain/work/projects/infra-element.ts';
import { isOpen } from '../../../domain/work/projects/periods.ts';
import { type DatedLine, ended, inDateOrder } from '../../../domain/work/workforce/dated-lines.ts';
import { type DeviceAssignment, refOf, type WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { FieldTexts } from '../../framework/views/field-texts.ts';
import { today } from './today.ts';

/** The dates are asked for the inventory's line, and are not stored with the work resource. */
type DeviceLine = DeviceAssignment & DatedLine;
type Assignments = readonly InfraAssignment[];

/** Changes the device's assignment lines at once, whether or not the work resource is saved later. */
async function updateResource(
  { device_number }: DeviceLine,
  { enterprise }: WorkResource,
  change: (lines: Assignments, day: string) => Assignments | undefined,
): Promise<void> {
  const [devices, logger] = [inject(Collections).of(infraElement), inject(LoggerService)];
  const [notices, refusals, day] = [inject(UiUtilsService), inject(Refusals), today()];
  try {
    const query = [
      ['device_number', device_number],
      ['enterprise.enterprise_id', enterprise.enterprise_id],
    ] as const;
    const [device] = (await devices.list(query, true)).rows;
    const infra_assignments = device && change(device.infra_assignments ?? [], day);
    if (!infra_assignments) return;
    await devices.patch(device._id, { infra_assignments });
    notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT');
  } catch (error) {
    logger.setLoggerError('WorkResourceEditComponent', 'updateResource', error);
    refusals.show(error);
  }
}

const endedFor = (resource: WorkResource, lines: Assignments, day: string) =>
  lines.map((line) => (isHeldBy(resource._id, day)(line) ? (ended(line as DatedLine, day) as InfraAssignment) : line));

/** The picked day is the same everywhere. */
const dayText = (day: string | undefined) =>
  day ? showDate(new Date(day.slice(0, 10)), 'DD-MMM-YYYY HH:mm', STORED_LOCALE) : '';

/** Whoever has had the device before gets a new line; whoever has it keeps theirs. */
const handOver = (line: DeviceLine, resource: WorkResource) =>
  updateResource(line, resource, (lines) =>
    lines.some((one) => one.assigned_to.work_resource_id === resource._id && isOpen(one))
      ? undefined
      : [
          ...lines,
          {
            assigned_to: refOf(resource),
            effective_start_date: dayText(line.effective_start_date),
            effective_end_date: dayText(line.effective_end_date),
          },
        ],
  );

const takeBack = (line: DeviceLine, resource: WorkResource) =>
  updateResource(line, resource, (lines, day) =>
    lines.some(isHeldBy(resource._id, day)) ? endedFor(resource, lines, day) : undefined,
  );

const ofDevice = (
  label: string,
  read: (device: WorkInfraElement) => unknown,
  format?: string,
): KindField<DeviceLine> => ({
  label,
  control: 'shown',
  in: ['create', 'edit'],
  when: ({ chosen }) => !!chosen<WorkInfraElement>('device_id')?.make,
  view: {
    text({ chosen }) {
      const device = chosen<WorkInfraElement>('device_id');
      return device?.make && inject(FieldTexts).ofValue(read(device), format).text;
    },
  },
});

function ramOf({ ram_details }: WorkInfraElement): string {
  const { ram1_gb, ram2_gb, ram3_gb, ram4_gb } = ram_details?.at(-1) ?? {};
  return [ram1_gb, ram2_gb, ram3_gb, ram4_gb].filter(Number).join(' + ');
}

const isAnother = ({ values, record }: { values: { device_id?: unknown }; record?: DeviceLine }) =>
  values.device_id !== record?.device_id;

export const deviceLines = lineTable<DeviceLine, WorkResource>({
  label: 'WORK_EMPLOYEE.DEVICES',
  name: 'WORK_EMPLOYEE.DEVICE',
  fields: {
    device_id: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_DEVICE_NAME' },
    device_number: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_DEVICE_NUMBER', control: 'shown' },
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', control: 'shown' },
    $make: ofDevice('WORK_INFRA_ELEMENTS.WORK_INFRA_MAKE', ({ make }) => make),
    $model: ofDevice('WORK_EMPLOYEE.MODEL', ({ model }) => model),
    $processor: ofDevice('WORK_EMPLOYEE.PROCESSOR', ({ processor }) => processor),
    $serial: ofDevice('WORK_EMPLOYEE.SERIAL_NUMBER', ({ serial_number }) => serial_number),
    $disk: ofDevice('WORK_EMPLOYEE.DISK', ({ hdd_gb }) => hdd_gb),
    $ram: ofDevice('WORK_EMPLOYEE.RAM', ramOf),
    $build: ofDevice('WORK_EMPLOYEE.BUILD', ({ build1, build2 }) => [build1, build2]),
    $location: ofDevice('COMMON_FIELDS.LOCATION', ({ location }) => location),
    $acquired: ofDevice('WORK_INFRA_ELEMENTS.WORK_INFRA_ACQUIRED_DATE', ({ acquired_date }) => acquired_date, 'date'),
    $inUse: ofDevice('WORK_INFRA_ELEMENTS.WORK_INFRA_IN_USE', ({ in_use }) => in_use, 'flag'),
    $shared: ofDevice('WORK_INFRA_ELEMENTS.WORK_INFRA_SHARED', ({ shared }) => shared, 'flag'),
    $description: ofDevice('COMMON_FIELDS.DESCRIPTION', ({ description }) => description),
    effective_start_date: {
      label: 'COMMON_FIELDS.START_DATE',
      control: 'date',
      required: true,
      in: ['create', 'edit'],
      when: isAnother,
    },
    effective_end_date: {
      label: 'COMMON_FIELDS.END_DATE',
      control: 'date',
      in: ['create', 'edit'],
      when: isAnother,
      check: ({ values }) => inDateOrder(values as DatedLine),
    },
  },
  // Each change is made in the inventory.
  may: (action) => action === 'VIEW' || inject(RightsService).can('WORK_INFRA_ELEMENTS', 'EDIT'),
  start: () => ({ effective_start_date: today() }),
  reopened: () => ({ effective_start_date: today(), effective_end_date: '' }),
  taken(line, { record }, before) {
    if (line.device_id === before?.device_id) return;
    if (before) void takeBack(before, record!);
    void handOver(line, record!);
  },
  removed: (line, { record }) => takeBack(line, record!).then(() => false),
});
