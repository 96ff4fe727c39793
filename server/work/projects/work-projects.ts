import { NO_FIGURES, totalsOf } from '../../../domain/work/projects/work-figures.ts';
import { withStatus, workProject, type WorkProject } from '../../../domain/work/projects/work-project.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Complete } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { itemsOfResource } from './assignments.ts';
import { refuseReversed } from './imported-lines.ts';
import { stampLines } from '../../engine/records/line-stamps.ts';

async function refuseCircle(id: number, parentId: number | null | undefined, work: Work): Promise<void> {
  const passed = new Set([id]);
  for (let above = parentId; above; above = (await work.records.get(workProject, above))?.parent_project) {
    if (passed.has(above)) throw notValid('parent_project');
    passed.add(above);
  }
}

export default collection(workProject, {
  defaults: () => ({ ...NO_FIGURES, project_leaders: [] }),
  sort: 'project_short_name$1',
  sortAs: { 'project_status.lookup_name': 'current_status.lookup_name' },
  pick: { fields: ['project_name', 'project_short_name', 'project_number', 'client'] },
  filters: {
    /** Those that a person leads or has led, or in which they have a task or a ticket. */
    work_resource_id: async ({ value: id, work }) => ({
      any: [
        { path: 'project_leaders.work_resource_id', is: id },
        { path: '_id', is: [...new Set((await itemsOfResource(work, id)).map(({ project }) => project.project_id))] },
      ],
    }),
  },
  // A sender may name its choice like the history to which it is added.
  adapt: ({ body }) => (isObject(body['project_status']) ? { ...body, current_status: body['project_status'] } : body),
  async beforeWrite({ draft, work, before }) {
    if (before) await refuseCircle(before._id, draft.parent_project, work);
    if (draft.current_status)
      draft.project_status = withStatus(before?.project_status ?? [], draft.current_status, work.now.toISOString());
    stampLines(draft.project_leaders, before?.project_leaders, work);
    Object.assign(draft, totalsOf({ ...before, ...draft }));
  },
  import: {
    key: ['project_number'],
    columns: [
      'project_number',
      'project_name',
      'project_short_name',
      'project_description',
      'client.client_name',
      'project_type',
      'project_category',
      'department',
      'project_priority',
      'project_severity',
      'current_status',
      'project_on_track_status',
      'percentage_completed',
      'currency',
      'budgeted_amount',
      'budgeted_hours',
      'project_leaders.work_resource_name',
      'project_leaders.start_date',
      'project_leaders.end_date',
    ],
    complete({ draft: { project_leaders = [] } }: Complete<WorkProject>) {
      for (const { work_resource_name, start_date, end_date } of project_leaders)
        refuseReversed(work_resource_name, start_date, end_date);
    },
  },
});
