import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { FieldPath } from '../../../domain/records/fields.ts';
import { NO_FIGURES, totalsOf } from '../../../domain/work/projects/work-figures.ts';
import {
  isAssigned,
  itemCores,
  itemField,
  type ItemWord,
  type WorkItem,
  type WorkTask,
  workTask,
} from '../../../domain/work/projects/work-item.ts';
import { FINISHED, workProject } from '../../../domain/work/projects/work-project.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { checkRight } from '../../engine/records/access.ts';
import { type Collection, collection } from '../../engine/records/collection.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { assignedTo, completeAssignments, mergeImportedAssignments, payTypesOf } from './assignments.ts';
import { stampLines } from '../../engine/records/line-stamps.ts';

const LINE_COLUMNS = [
  'resource_assignments.work_resource_name',
  'resource_assignments.task_role',
  'resource_assignments.pay_type.pay_type_name',
  'resource_assignments.percentage_contribution',
  'resource_assignments.effective_start_date',
  'resource_assignments.effective_end_date',
  'resource_assignments.enabled',
] as const;

const TICKET_COLUMNS = [
  ...(
    [
      'name',
      'short_name',
      'description',
      'type',
      'category',
      'priority',
      'severity',
      'status',
      'on_track_status',
    ] as const
  ).map((field) => itemField('ticket', field)),
  'project.project_number',
  'department',
  'percentage_completed',
  'currency',
  'budgeted_amount',
  'budgeted_hours',
  'target_start_date',
  'target_delivery_date',
] as const;

/** The unfinished tasks, or tickets, on which a person may log hours of this day. */
export async function assignedItems<T extends WorkItem>(
  work: Work,
  core: CoreOf<T>,
  enterpriseId: number,
  resourceId: number,
  day: string,
): Promise<T[]> {
  const status = itemField(core.path === workTask.path ? 'task' : 'ticket', 'status');
  const items = await work.records.find(core, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { not: { path: `${status}.lookup_name`, is: FINISHED } },
      assignedTo(resourceId),
    ],
  });
  const clock = { now: work.now, utcOffset: work.caller.utcOffset };
  return items.filter((item) => isAssigned(item, resourceId, day, clock));
}

function itemCollection(word: ItemWord, imported: readonly FieldPath<WorkTask>[]) {
  const core = itemCores[word];
  const number = itemField(word, 'number');
  const served: Collection<WorkTask> = collection(core, {
    defaults: () => ({ ...NO_FIGURES, resource_assignments: [] }),
    pick: { fields: [number, itemField(word, 'name'), itemField(word, 'short_name'), 'project'] },
    filters: { work_resource_id: ({ value }) => assignedTo(value) },
    async beforeWrite({ draft, work, before }) {
      if (!before) draft.client = (await work.records.get(workProject, draft.project!.project_id))!.client;
      const item = { ...before, ...draft };
      await completeAssignments(draft.resource_assignments ?? [], before?.resource_assignments ?? [], work);
      stampLines(draft.resource_assignments, before?.resource_assignments, work);
      Object.assign(draft, totalsOf(item));
    },
    reads: {
      /** Anyone who assigns people chooses among their pay types, without any right to their pay. */
      paytypes: {
        openTo: 'members',
        async run({ work, query }) {
          const id = Number(query['work_resource_id']);
          const resource = Number.isSafeInteger(id) ? await work.records.get(workResource, id) : undefined;
          const owner = resource?.enterprise.enterprise_id;
          if (owner === undefined || !mayActIn(work.caller, owner)) throw notFound();
          const may = (right: 'CREATE' | 'EDIT') => checkRight(served, work, right, owner);
          await may('EDIT').catch(() => may('CREATE'));
          return { rows: (await payTypesOf(work, id)).map((pay_type) => ({ pay_type })) };
        },
      },
    },
    import: {
      key: [number],
      columns: [number, ...imported, ...LINE_COLUMNS],
      mergesLines: true,
      complete: ({ draft, work }) => mergeImportedAssignments(core, number, draft, work),
    },
  });
  return served;
}

export default [itemCollection('task', []), itemCollection('ticket', TICKET_COLUMNS)];
