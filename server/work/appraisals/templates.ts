import {
  appraisalScore,
  appraisalTemplate,
  type WorkAppraisalTemplate,
} from '../../../domain/work/appraisals/appraisal-template.ts';
import { skillTemplate, type WorkSkillTemplate } from '../../../domain/work/appraisals/skill-template.ts';
import { type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { keepAppraisals, keepScored } from './appraisal-sheets.ts';
import { isSame } from '../../engine/records/is-same.ts';
import { keepSheet } from './keep-sheet.ts';
import { keepSkillSheets } from './skill-sheets.ts';

/** Lists that a body empties with `null` or an empty text are stored as empty lists. */
function keepLists<T>(draft: Partial<T>, isNew: boolean, ...names: (keyof T)[]): void {
  for (const name of names) if (isNew || name in draft) draft[name] ||= [] as never;
}

export const scoresFor = (template: WorkAppraisalTemplate) =>
  template.assigned_resources.map(({ work_resource_id, work_resource_name, assigned_date, is_enabled }) => ({
    enterprise: template.enterprise,
    appraisal_template_name: {
      template_id: template._id,
      template_name: template.template_name,
      applicable_year: template.applicable_year,
    },
    work_resource: { work_resource_id, work_resource_name },
    assigned_date,
    is_enabled,
  }));

async function keepScores(work: Work, template: WorkAppraisalTemplate): Promise<void> {
  const found = await work.records.find(appraisalScore, {
    path: 'appraisal_template_name.template_id',
    is: template._id,
  });
  const stored = new Map(found.map((score) => [score.work_resource.work_resource_id, score]));
  const { f_name, l_name } = work.caller.person;
  const stamps = { last_updated_by: { f_name, l_name }, last_updatedAt: work.now.toISOString() };
  for (const score of scoresFor(template)) {
    const old = stored.get(score.work_resource.work_resource_id);
    stored.delete(score.work_resource.work_resource_id);
    const isKept = old?.is_enabled === score.is_enabled && isSame(old.assigned_date, score.assigned_date);
    await keepSheet(work, appraisalScore, { ...score, ...(!isKept && stamps) }, old);
  }
  await work.records.removeAll(appraisalScore, { path: '_id', is: [...stored.values()].map(({ _id }) => _id) });
}

export const lastChangeOf = ({ updated_by, updatedAt }: WorkResource) => ({
  last_updated_by: updated_by?._id,
  lastupdated: updated_by ? `${updated_by.f_name} ${updated_by.l_name}` : '',
  last_updatedAt: updatedAt,
});

async function stampAddedResources({ assigned_resources = [] }: Draft<WorkSkillTemplate>, work: Work): Promise<void> {
  const added = assigned_resources.filter((line) => !line.last_updatedAt);
  const ids = added.map((line) => line.work_resource_id);
  for (const resource of ids.length ? await work.records.find(workResource, { path: '_id', is: ids }) : [])
    Object.assign(added[ids.indexOf(resource._id)]!, lastChangeOf(resource));
}

export default [
  collection(appraisalTemplate, {
    access: { remove: 'nobody' },
    sort: 'applicable_year$-1',
    beforeWrite({ draft, before }) {
      keepLists(draft, !before, 'apparaisal_committee', 'assigned_resources', 'appraisal_elements');
      keepLists(draft, !before, 'rating_adjustment_factors', 'rating_weightage_factors');
    },
    async afterWrite({ record: template, work, before }) {
      if (before) await keepScored(work, template, before);
      await keepScores(work, template);
      await keepAppraisals(work, template);
    },
  }),
  collection(appraisalScore, { access: { write: 'nobody' }, sort: '_id$1' }),
  collection(skillTemplate, {
    access: { remove: 'nobody' },
    sort: 'applicable_year$-1',
    async beforeWrite({ draft, work, before }) {
      keepLists(draft, !before, 'assigned_resources', 'skill_elements');
      await stampAddedResources(draft, work);
    },
    afterWrite: ({ record: template, work }) => keepSkillSheets(work, template),
  }),
];
