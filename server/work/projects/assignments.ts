import type { CoreOf } from '../../../domain/records/record-core.ts';
import { isOpen } from '../../../domain/work/projects/periods.ts';
import { overlaps, type PayType, type ResourceAssignment } from '../../../domain/work/projects/resource-assignment.ts';
import { itemCores, type WorkItem, type WorkTask } from '../../../domain/work/projects/work-item.ts';
import { payProfile } from '../../../domain/work/workforce/pay-profile.ts';
import { currentProfile, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { badRequest, duplicate } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { recordOfRows, refuseReversed, resourceNamed } from './imported-lines.ts';

export const assignedTo = (resourceId: number | string): Condition => ({
  path: 'resource_assignments.work_resource_id',
  is: resourceId,
});

/** The tasks and tickets in which a person has a line, open or not. */
export async function itemsOfResource(work: Work, resourceId: number | string): Promise<WorkItem[]> {
  const resource =
    Number.isSafeInteger(Number(resourceId)) && (await work.records.get(workResource, Number(resourceId)));
  if (!resource) return [];
  const theirs = {
    all: [{ path: 'enterprise.enterprise_id', is: resource.enterprise.enterprise_id }, assignedTo(resource._id)],
  };
  return [...(await work.records.find(itemCores.task, theirs)), ...(await work.records.find(itemCores.ticket, theirs))];
}

/** The pay types of a person's enabled pay profiles, the latest first. Nothing else of the pay leaves this function. */
export async function payTypesOf(work: Work, resourceId: number): Promise<PayType[]> {
  const profiles = await work.records.find(payProfile, {
    all: [
      { path: 'resource.work_resource_id', is: resourceId },
      { path: 'is_enabled', is: true },
    ],
  });
  const types = profiles
    .toSorted((a, b) => b._id - a._id)
    .map(({ pay_type: { pay_setting_id, pay_type_name } }) => ({ pay_setting_id, pay_type_name }));
  return [...Map.groupBy(types, ({ pay_setting_id }) => pay_setting_id).values()].map(([first]) => first!);
}

/** The one asked for by its id or its name; the default when none is. */
async function payTypeFor({ pay_type, work_resource_id, work_resource_name }: ResourceAssignment, work: Work) {
  const { pay_setting_id: id, pay_type_name: name }: Partial<PayType> = pay_type || {};
  const found = (await payTypesOf(work, work_resource_id)).find((one) =>
    id ? one.pay_setting_id === id : !name || one.pay_type_name.toLowerCase() === name.toLowerCase(),
  );
  if (!found)
    throw badRequest(`${work_resource_name} has no ${id || name ? 'such pay type' : 'pay profile'}`, {
      text: `REFUSALS.${id || name ? 'NO_SUCH_PAY_TYPE' : 'NO_PAY_PROFILE'}`,
      values: { name: work_resource_name },
    });
  return found;
}

/** Checks lines against the stored ones, and fills in what follows from the people whom they name. */
export async function completeAssignments(
  lines: readonly ResourceAssignment[],
  stored: readonly ResourceAssignment[],
  work: Work,
): Promise<void> {
  const open = new Set<number>();
  for (const line of lines) {
    const { _id, work_resource_id: id, work_resource_name: name } = line;
    if (isOpen(line) && open.has(id))
      throw duplicate(`${name} has an open line already`, { text: 'REFUSALS.OPEN_LINE_TWICE', values: { name } });
    if (isOpen(line)) open.add(id);
    const old = stored.find((one) => one._id === _id);
    if (old && old.work_resource_id !== id) throw badRequest('A line stays with its work resource');
    if (old && !isOpen(old) && old.effective_end_date !== line.effective_end_date)
      throw badRequest(`The closed line of ${name} keeps its end`, { text: 'REFUSALS.CLOSED_LINE', values: { name } });
    if (!old) line.employment_role = currentProfile((await work.records.get(workResource, id))!)?.employment_role;
    // The pay profile that a line was made with may have ended since.
    const keepsPay = old?.pay_type && (!line.pay_type || line.pay_type.pay_setting_id === old.pay_type.pay_setting_id);
    line.pay_type = keepsPay ? old.pay_type : await payTypeFor(line, work);
    if (old && typeof line.percentage_contribution !== 'number')
      line.percentage_contribution = old.percentage_contribution;
    if (typeof line.percentage_contribution !== 'number') delete line.percentage_contribution;
  }
}

const dayOf = (time: unknown) => String(time).slice(0, 10);

/**
 * A row of a workbook changes the person's line that starts on its day, or without a start their open one. Any other
 * row adds a line. Lines that no row is about stay.
 */
export async function mergeImportedAssignments(
  core: CoreOf<WorkTask>,
  key: string,
  draft: Partial<WorkItem>,
  work: Work,
): Promise<void> {
  const lines = [...((await recordOfRows(core, key, draft, work))?.resource_assignments ?? [])];
  for (const row of draft.resource_assignments ?? []) {
    const { work_resource_name: name, effective_start_date: start } = row;
    const work_resource_id = await resourceNamed(name, draft, work);
    const isMeant = (line: ResourceAssignment) =>
      line.work_resource_id === work_resource_id &&
      (start ? dayOf(line.effective_start_date) === dayOf(start) : isOpen(line));
    const place = lines.findIndex(isMeant);
    const effective_start_date = lines[place]?.effective_start_date ?? start ?? work.now.toISOString();
    const line = { ...lines[place], ...row, work_resource_id, effective_start_date };
    if (place < 0 && overlaps(lines, line)) throw duplicate(`${name} has a line for that time already`);
    refuseReversed(name, effective_start_date, line.effective_end_date);
    lines[place < 0 ? lines.length : place] = line;
  }
  draft.resource_assignments = lines;
}
