import type { LookupRef } from '../../../domain/records/references.ts';
import { levelScore, overallScore } from '../../../domain/work/appraisals/appraisal-scores.ts';
import { openStep, ratersAt, shownLevels, STEPS } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { appraisalTemplate, type Level, LEVELS } from '../../../domain/work/appraisals/appraisal-template.ts';
import { type WorkAppraisal, workAppraisal, type WorkAppraisalPL } from '../../../domain/work/appraisals/appraisal.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import type { AnyCollection } from '../../engine/records/collection.ts';
import type { Query } from '../../engine/records/list-request.ts';
import { lookupNames } from '../../engine/records/lookup-names.ts';
import { listScope } from '../../engine/records/read-records.ts';
import { keepReport } from '../../engine/reports/kept-reports.ts';
import { type Cell, type Sheet, writeWorkbook } from '../../engine/reports/workbooks.ts';
import type { Work } from '../../engine/work.ts';
import { readerOf } from './appraisal-reader.ts';
import { partsOf } from './appraisal-sheets.ts';
import { withScales } from './rating-scales.ts';

const MOST_APPRAISALS = 5000;
const ROLES: Readonly<Record<Level, string>> = {
  SELF: 'Self',
  PROJECT_LEADER: 'Project leaders',
  SUPERVISOR: 'Supervisor',
  BU_HEAD: 'Department head',
  APPRAISAL_COMMITTEE: 'Committee',
};
const SUBJECT = ['Employee', 'Template', 'Year', 'Status'];

interface Reported {
  readonly appraisal: WorkAppraisal;
  readonly parts: readonly WorkAppraisalPL[];
  readonly subject: readonly Cell[];
}

function awaited({ appraisal, parts }: Reported): string {
  const level = appraisal.is_enabled ? openStep(appraisal) : undefined;
  const leaders = parts.flatMap((part) => (part.completed_date ? [] : part.project_leaders));
  const people = level === 'PROJECT_LEADER' ? leaders : level ? ratersAt(appraisal, level) : [];
  return [...new Set(people.map((one) => one.work_resource_name))].join(', ');
}

/** How far each appraisal has come, and whom it waits for. */
const tracker = (reported: readonly Reported[]): Sheet => ({
  header: [...SUBJECT, 'Waiting for', 'Enabled', ...LEVELS.map((level) => `${ROLES[level]} confirmed`)],
  rows: reported.map((one) => [
    ...one.subject,
    awaited(one),
    one.appraisal.is_enabled ? 'Yes' : 'No',
    ...LEVELS.map((level) => one.appraisal[STEPS[level].date]).map((date) => date && new Date(date)),
  ]),
});

/** The scores of the confirmed blocks that the reader sees; the overall score when that is all of them. */
async function ratings(reported: readonly Reported[], work: Work): Promise<Sheet> {
  const ids = [...new Set(reported.map(({ appraisal }) => appraisal.appraisal_template_name.template_id))];
  const templates = await work.records.find(appraisalTemplate, { path: '_id', is: ids });
  const rows: Cell[][] = [];
  for (const { appraisal, parts, subject } of reported) {
    const template = templates.find(({ _id }) => _id === appraisal.appraisal_template_name.template_id)!;
    const factors = appraisal.rating_factors ?? template;
    const { resourceId } = await readerOf(work, appraisal);
    const levels = shownLevels(appraisal, resourceId).filter((level) => appraisal[STEPS[level].date]);
    const all = [appraisal, ...parts].flatMap((one) => one.appraisal_elements);
    const rated = await withScales(work, appraisal.enterprise, all);
    rows.push([
      ...subject,
      ...LEVELS.map((level) => (levels.includes(level) ? levelScore(rated, level, factors) : undefined)),
      levels.length === LEVELS.length ? overallScore(rated, factors) : undefined,
    ]);
  }
  return { header: [...SUBJECT, ...LEVELS.map((level) => `${ROLES[level]} (%)`), 'Overall (%)'], rows };
}

/** One of the two workbooks about the appraisals that the same query lists. */
export async function appraisalReport(appraisals: AnyCollection, { tracker: isTracker, ...query }: Query, work: Work) {
  const { listed, enterprise, request } = await listScope(appraisals, query, work);
  const page = { sort: 'work_resource.work_resource_name$1', limit: MOST_APPRAISALS + 1 };
  const found = await work.records.find(workAppraisal, listed, page);
  if (found.length > MOST_APPRAISALS) throw new Refusal(413, `More than ${MOST_APPRAISALS} appraisals`);
  const parts = Map.groupBy(await partsOf(work, found), (part) => part.work_appraisals_core_id);
  const statuses: LookupRef[] = found.map(({ status }) => status);
  const nameOf = await lookupNames(statuses, enterprise, request.language, work);
  const reported = found.map((appraisal): Reported => {
    const { template_name, applicable_year } = appraisal.appraisal_template_name;
    const subject = [
      appraisal.work_resource.work_resource_name,
      template_name,
      applicable_year,
      nameOf(appraisal.status),
    ];
    return { appraisal, parts: parts.get(appraisal._id) ?? [], subject };
  });
  const [title, sheet] =
    isTracker === 'true' ? ['TRACKER', tracker(reported)] : ['PLTLBURatings', await ratings(reported, work)];
  const name = `${title} ${work.now.toISOString().slice(0, 19).replace(/[T:]/g, '-')}.xlsx`;
  return keepReport(work, name, await writeWorkbook(title, sheet));
}
