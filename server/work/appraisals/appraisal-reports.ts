import type { LookupRef } from '../../../domain/records/references.ts';
import { levelScore, overallScore } from '../../../domain/work/appraisals/appraisal-scores.ts';
import { openStep, ratersAt, STEPS } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { appraisalTemplate, type Level, LEVELS } from '../../../domain/work/appraisals/appraisal-template.ts';
import { type WorkAppraisal, workAppraisal, type WorkAppraisalPL } from '../../../domain/work/appraisals/appraisal.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import type { AnyCollection } from '../../engine/records/collection.ts';
import type { Query } from '../../engine/records/list-request.ts';
import { lookupNames } from '../../engine/records/lookup-names.ts';
import { noOrYes } from '../../engine/records/no-or-yes.ts';
import { listScope } from '../../engine/records/read-records.ts';
import { type Heading, headingsIn } from '../../engine/reports/headings.ts';
import { keepReport } from '../../engine/reports/kept-reports.ts';
import { type Cell, type Sheet, writeWorkbook } from '../../engine/reports/workbooks.ts';
import type { Work } from '../../engine/work.ts';
import { levelsFor } from './appraisal-reader.ts';
import { partsOf } from './appraisal-sheets.ts';
import { withScales } from './rating-scales.ts';

const MOST_APPRAISALS = 5000;
const ROLES: Readonly<Record<Level, Heading>> = {
  SELF: ['Self', 'WORK_APPROVAL_SETTINGS.WORK_SELF'],
  PROJECT_LEADER: ['Project leader', 'WORK_APPRAISALS.PROJECT_LEADER'],
  SUPERVISOR: ['Supervisor', 'WORK_APPROVAL_SETTINGS.WORK_SUPERVISOR'],
  BU_HEAD: ['Department head', 'COMMON_FIELDS.WORK_DEPARTMENT_HEAD'],
  APPRAISAL_COMMITTEE: ['Appraisal committee', 'WORK_APPRAISALS.WORK_APPRAISAL_COMMITTEE'],
};
const SUBJECT: readonly Heading[] = [
  ['Employee', 'WORK_EMPLOYEE.EMPLOYEE'],
  ['Template', 'WORK_APPRAISALS.TEMPLATE'],
  ['Year', 'COMMON_FIELDS.WORK_APPLICABLE_YEAR'],
  ['Status', 'COMMON_FIELDS.STATUS'],
];
const TITLES = {
  tracker: ['TRACKER', 'WORK_APPRAISALS.TRACKER'],
  ratings: ['PLTLBURatings', 'WORK_APPRAISALS.RATINGS'],
} satisfies Record<string, Heading>;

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
async function tracker(reported: readonly Reported[], language: string, work: Work): Promise<Sheet> {
  const own: Heading[] = [
    ['Waiting for', 'WORK_APPRAISALS.WAITING_FOR'],
    ['Enabled', 'COMMON_FIELDS.ENABLED'],
  ];
  const [confirmed] = await headingsIn(language, [['confirmed on', 'WORK_APPRAISALS.CONFIRMED_ON']], work);
  const roles = await headingsIn(language, Object.values(ROLES), work);
  return {
    header: [
      ...(await headingsIn(language, [...SUBJECT, ...own], work)),
      ...roles.map((role) => `${role}: ${confirmed}`),
    ],
    rows: reported.map((one) => [
      ...one.subject,
      awaited(one),
      noOrYes(!!one.appraisal.is_enabled, language),
      ...LEVELS.map((level) => one.appraisal[STEPS[level].date]).map((date) => date && new Date(date)),
    ]),
  };
}

/** The scores of the confirmed blocks that the reader sees; the overall score when that is all of them. */
async function ratings(reported: readonly Reported[], language: string, work: Work): Promise<Sheet> {
  const ids = [...new Set(reported.map(({ appraisal }) => appraisal.appraisal_template_name.template_id))];
  const templates = await work.records.find(appraisalTemplate, { path: '_id', is: ids });
  const rows: Cell[][] = [];
  for (const { appraisal, parts, subject } of reported) {
    const template = templates.find(({ _id }) => _id === appraisal.appraisal_template_name.template_id)!;
    const factors = appraisal.rating_factors ?? template;
    const levels = (await levelsFor(work, appraisal)).filter((level) => appraisal[STEPS[level].date]);
    const all = [appraisal, ...parts].flatMap((one) => one.appraisal_elements);
    const rated = await withScales(work, appraisal.enterprise, all);
    rows.push([
      ...subject,
      ...LEVELS.map((level) => (levels.includes(level) ? levelScore(rated, level, factors) : undefined)),
      levels.length === LEVELS.length ? overallScore(rated, factors) : undefined,
    ]);
  }
  const subject = await headingsIn(language, SUBJECT, work);
  const scores = await headingsIn(language, [...Object.values(ROLES), ['Overall', 'WORK_APPRAISALS.OVERALL']], work);
  return { header: [...subject, ...scores.map((name) => `${name} (%)`)], rows };
}

/** One of the two workbooks about the appraisals that the same query lists. */
export async function appraisalReport(appraisals: AnyCollection, { tracker: isTracker, ...query }: Query, work: Work) {
  const { listed, enterprise, request } = await listScope(appraisals, query, work);
  const page = { sort: 'work_resource.work_resource_name$1', limit: MOST_APPRAISALS + 1 };
  const found = await work.records.find(workAppraisal, listed, page);
  if (found.length > MOST_APPRAISALS) throw new Refusal(413, `More than ${MOST_APPRAISALS} appraisals`);
  const parts = Map.groupBy(await partsOf(work, found), (part) => part.work_appraisals_core_id);
  const statuses: LookupRef[] = found.map(({ status }) => status);
  const { language } = request;
  const nameOf = await lookupNames(statuses, enterprise, language, work);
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
  const [kind, sheetOf] =
    isTracker === 'true' ? ([TITLES.tracker, tracker] as const) : ([TITLES.ratings, ratings] as const);
  const [title = ''] = await headingsIn(language, [kind], work);
  const name = `${title} ${work.now.toISOString().slice(0, 19).replace(/[T:]/g, '-')}.xlsx`;
  return keepReport(work, name, await writeWorkbook(title, await sheetOf(reported, language, work)));
}
