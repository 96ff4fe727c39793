import { hasAnswers, sheetsFor } from '../../../domain/work/appraisals/appraisal-sheets.ts';
import { openStep, statusOf, STEPS } from '../../../domain/work/appraisals/appraisal-steps.ts';
import {
  appraisalTemplate,
  type RatingFactors,
  type WorkAppraisalTemplate,
} from '../../../domain/work/appraisals/appraisal-template.ts';
import {
  appraisalPart,
  type WorkAppraisal,
  workAppraisal,
  type WorkAppraisalPL,
} from '../../../domain/work/appraisals/appraisal.ts';
import { activeResourcesOf } from '../../../domain/work/appraisals/template.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import type { Work } from '../../engine/work.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';
import { isSame } from '../../engine/records/is-same.ts';
import { codeOf } from '../workforce/time-records.ts';
import { holdAll, keepSheet } from './keep-sheet.ts';
import { type LedProjects, ledProjectsOf } from './led-projects.ts';

interface StoredSheets {
  appraisal: WorkAppraisal;
  parts: WorkAppraisalPL[];
}

const statuses = oncePerWork<LookupRef>();

export const partsOf = ({ records }: Work, appraisals: readonly WorkAppraisal[]): Promise<WorkAppraisalPL[]> =>
  records.find(appraisalPart, { path: 'work_appraisals_core_id', is: appraisals.map(({ _id }) => _id) });

/** Parts are locked before their appraisal, as a project leader's request does. */
export async function holdAppraisals(work: Work, found: readonly WorkAppraisal[]): Promise<WorkAppraisal[]> {
  await holdAll(work, appraisalPart, await partsOf(work, found));
  return holdAll(work, workAppraisal, found);
}

async function keepSheets(
  work: Work,
  template: WorkAppraisalTemplate,
  employee: WorkResource,
  projectsOf: LedProjects,
  stored?: StoredSheets,
): Promise<WorkAppraisal> {
  const projects = projectsOf(employee._id, stored?.parts);
  const { appraisal, parts } = sheetsFor(template, employee, projects, work.now.toISOString(), stored);
  const name = statusOf(appraisal);
  const status = await statuses(work, name, () => codeOf(work, 'WORK_APPRAISAL_STATUSES', name));
  const kept = await keepSheet(work, workAppraisal, { ...appraisal, status }, stored?.appraisal);
  for (const part of parts) {
    const old = stored?.parts.find(({ _id }) => _id === part._id);
    await keepSheet(work, appraisalPart, { ...part, work_appraisals_core_id: kept._id }, old);
  }
  for (const { _id } of stored?.parts ?? [])
    if (!parts.some((part) => part._id === _id)) await work.records.remove(appraisalPart, _id);
  return kept;
}

/** What somebody has written is kept, switched off, and comes back with a new assignment. */
async function withdraw(work: Work, { appraisal, parts }: StoredSheets): Promise<void> {
  if (openStep(appraisal) !== 'SELF' || hasAnswers(appraisal.appraisal_elements)) {
    await keepSheet(work, workAppraisal, { is_enabled: false }, appraisal);
    return;
  }
  for (const { _id } of parts) await work.records.remove(appraisalPart, _id);
  await work.records.remove(workAppraisal, appraisal._id);
}

const factorsOf = ({ rating_adjustment_factors, rating_weightage_factors }: RatingFactors): RatingFactors => ({
  rating_adjustment_factors,
  rating_weightage_factors,
});

/** Other factors are for those who are still rated: nobody's score changes after the last rater has confirmed it. */
export async function keepScored({ records }: Work, template: WorkAppraisalTemplate, before: WorkAppraisalTemplate) {
  const rating_factors = factorsOf(before);
  if (isSame(factorsOf(template), rating_factors)) return;
  const all = [
    { path: 'appraisal_template_name.template_id', is: template._id },
    { path: 'status.lookup_name', is: STEPS.APPRAISAL_COMMITTEE.done },
  ];
  const scored = (await records.find(workAppraisal, { all })).filter((one) => !one.rating_factors);
  await records.updateAll(workAppraisal, new Map(scored.map(({ _id }) => [_id, { rating_factors }])));
}

/** Makes, updates and withdraws the appraisals of a template that was saved. */
export async function keepAppraisals(work: Work, template: WorkAppraisalTemplate): Promise<void> {
  const found = await work.records.find(workAppraisal, {
    path: 'appraisal_template_name.template_id',
    is: template._id,
  });
  const appraisals = await holdAppraisals(work, found);
  const parts = Map.groupBy(await partsOf(work, appraisals), (part) => part.work_appraisals_core_id);
  const stored = new Map(
    appraisals.map((one) => [one.work_resource.work_resource_id, { appraisal: one, parts: parts.get(one._id) ?? [] }]),
  );
  const ids = activeResourcesOf(template);
  const projectsOf = await ledProjectsOf(work, template, ids, [...parts.values()].flat());
  for (const employee of await work.records.find(workResource, { path: '_id', is: ids }))
    await keepSheets(work, template, employee, projectsOf, stored.get(employee._id));
  for (const [id, sheets] of stored) if (!ids.includes(id)) await withdraw(work, sheets);
}

/** Opens the first unconfirmed step, for those who hold its role now. The caller holds the appraisal. */
export async function moveOn(work: Work, appraisal: WorkAppraisal): Promise<WorkAppraisal> {
  const template = (await work.records.get(appraisalTemplate, appraisal.appraisal_template_name.template_id))!;
  const employee = (await work.records.get(workResource, appraisal.work_resource.work_resource_id))!;
  const stored = { appraisal, parts: await partsOf(work, [appraisal]) };
  const projectsOf = await ledProjectsOf(work, template, [employee._id], stored.parts);
  return keepSheets(work, template, employee, projectsOf, stored);
}
