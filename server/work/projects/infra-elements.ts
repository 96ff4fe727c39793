import {
  type InfraAssignment,
  infraElement,
  type WorkInfraElement,
} from '../../../domain/work/projects/infra-element.ts';
import { isOpen } from '../../../domain/work/projects/periods.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Complete } from '../../engine/records/hooks.ts';
import { recordOfRows, refuseReversed, resourceNamed } from './imported-lines.ts';
import { stampLines } from '../../engine/records/line-stamps.ts';

const isOf = (id: number | undefined) => (line: InfraAssignment) => line.assigned_to.work_resource_id === id;

/**
 * A row of a workbook changes the line of the person whom it names that began on its day, else their open one, or adds
 * one. The other lines stay.
 */
async function mergeImported({ draft, work }: Complete<WorkInfraElement>): Promise<void> {
  const lines = [...((await recordOfRows(infraElement, 'device_number', draft, work))?.infra_assignments ?? [])];
  for (const row of draft.infra_assignments ?? []) {
    const work_resource_name = row.assigned_to?.work_resource_name;
    const work_resource_id = await resourceNamed(work_resource_name, draft, work);
    const [began, isTheirs] = [row.effective_start_date?.slice(0, 10), isOf(work_resource_id)];
    const known = lines.findIndex((one) => isTheirs(one) && one.effective_start_date.slice(0, 10) === began);
    const place = known < 0 ? lines.findIndex((one) => isTheirs(one) && isOpen(one)) : known;
    const before = lines[place] ?? { effective_start_date: work.now.toISOString().slice(0, 10) };
    const line = { ...before, ...row, assigned_to: { work_resource_id, work_resource_name } };
    refuseReversed(work_resource_name, line.effective_start_date, line.effective_end_date);
    lines[place < 0 ? lines.length : place] = line;
  }
  draft.infra_assignments = lines;
}

export default collection(infraElement, {
  aliases: ['infraElements'],
  defaults: () => ({ ram_details: [], statuses: [], infra_assignments: [] }),
  sort: 'device_number$1',
  sortAs: { status: 'status.lookup_name' },
  pick: {
    fields: [
      'business_entity_name',
      'device_number',
      'device_name',
      'device_type',
      'make',
      'model',
      'processor',
      'serial_number',
      'hdd_gb',
      'acquired_date',
      'description',
      'in_use',
      'shared',
      'build1',
      'build2',
      'location',
      'ram_details',
    ],
  },
  filters: {
    device_number: ({ value: is }) => ({ path: 'device_number', is }),
    work_resource_id: ({ value: is }) => ({ path: 'infra_assignments.assigned_to.work_resource_id', is }),
  },
  beforeWrite({ draft, work, before }) {
    for (const name of ['ram_details', 'statuses', 'infra_assignments'] as const)
      stampLines(draft[name], before?.[name], work);
    if (draft.statuses) draft.status = draft.statuses.at(-1)?.status ?? null;
  },
  import: {
    key: ['device_number'],
    columns: [
      'device_number',
      'infra_assignments.assigned_to.work_resource_name',
      'infra_assignments.effective_start_date',
      'infra_assignments.effective_end_date',
      'infra_assignments.notes',
    ],
    mergesLines: true,
    complete: mergeImported,
  },
});
