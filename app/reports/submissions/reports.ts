/*
 * Declares the list of reports, from which a person downloads a finished file, starts a run or
 * goes to the earlier submissions. One declaration serves several routes: `scopeOf` compares the
 * route's data with `SCOPES`, and the title, the query and the tabs follow from the result.
 * `isUnderWay` is shared with the list of submissions, so both stay live by the same rule: an open
 * run due in 30 seconds counts, one due in five minutes does not. Without a due date the
 * comparison is with NaN, and the run does not count.
 */
import { pageEnum } from '../../../domain/constants/pages.ts';
import { featureGroupsEnum } from '../../../domain/constants/vocabulary.ts';
import { fullName } from '../../../domain/records/person.ts';
import { isOpenRun, report, type Report } from '../../../domain/reports/report-submission.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { whileAnyRow } from '../../framework/lists/polling.ts';
import { saveWorkbook } from './workbook.ts';

/** A run that is scheduled for later is not worth asking about yet. */
export const isUnderWay = (status: Report['status'], due: string | undefined) =>
  isOpenRun({ status }) && Date.parse(due ?? '') < Date.now() + 60_000;

/** The reports of one application are a tab of the list, and a list of their own at a route with this `object_type`. */
export const SCOPES = [
  {
    step: 'corefeatures',
    object_type: featureGroupsEnum.CORE_FEATURES_MANAGER,
    title: 'REPORTS.OF_CORE',
    tab: 'CORE_FEATURES_MANAGER',
  },
  { step: 'projects', object_type: pageEnum.PROJECTS_PLUGIN, title: 'REPORTS.OF_PROJECTS', tab: 'PROJECTS' },
  { step: 'omberly', object_type: featureGroupsEnum.OMBERLY, title: 'REPORTS.OF_OMBERLY', tab: 'OMBERLY' },
  { step: 'alumni', object_type: featureGroupsEnum.ALUMNI_MANAGER, title: 'REPORTS.OF_ALUMNI', tab: 'ALUMNI_FEATURES' },
];

/**
 * A route whose data matches no entry gives undefined, which stands for the list of all
 * applications.
 */
const scopeOf = ({ route }: Pick<PageContext<Report>, 'route'>) =>
  SCOPES.find(({ object_type }) => object_type === route.snapshot.data['object_type']);
/**
 * Used by each tab: a scoped route has already fixed the application, so tabs for choosing another
 * would contradict its query.
 */
const isUnscoped = (context: PageContext<Report>) => !scopeOf(context);

/** The finished run that a row tells of, as far as its file is the person's own. */
const ownFile: RecordAction<Report> = {
  label: 'COMMON_BUTTONS.BUTTON_DOWNLOAD',
  icon: 'file-arrow-down',
  right: true,
  // An absent or empty file name hides the download, both as `FILE` and as the tap action `OPEN`,
  // which is spread from this one.
  when: ({ report_dump_name }) => !!report_dump_name,
  run: saveWorkbook,
};

/**
 * Must agree with the list path that the submissions declare, with the report's id in place of
 * `:parentId`: id 12 gives `/reports/12/submissions/list`.
 */
const submissionsOf = ({ _id }: Report) => `/reports/${_id}/submissions/list`;

/**
 * `GENERATE` appears on the sheet for a report with no status yet or with a completed one, so a
 * report with another status does not offer it there. `FILE` and `OPEN` do the same thing, the
 * second for a tap alone.
 */
export const reports = kind(report, {
  title: 'COMMON_PAGE_TITLES.REPORTS',
  module: 'reports',
  base: '/reports/list',
  fields: { report_group: { label: 'REPORTS.REPORT_GROUP' } },
  actions: {
    FILE: ownFile,
    OPEN: { ...ownFile, only: 'tap' },
    GENERATE: {
      right: 'CREATE',
      // The address is the `create` path of the submissions with the id filled in; a change to one
      // needs the other.
      go: ({ _id }) => `/reports/${_id}/reportsubmission-create`,
      sheet: { when: ({ status }) => !status || status.lookup_name === 'COMPLETED' },
    },
    SUBMISSIONS: {
      label: 'COMMON_PAGE_TITLES.SUBMISSIONS',
      icon: 'clock-rotate-left',
      right: true,
      only: 'tap',
      go: submissionsOf,
    },
  },
  list: {
    title: (context) => scopeOf(context)?.title,
    // On the unscoped list the value is undefined, and the chosen tab supplies the application
    // instead, or none for the tab of all.
    query: (context) => [['application', scopeOf(context)?.object_type]],
    tabs: [
      { label: 'COMMON_FIELDS.ALL', query: [], when: isUnscoped },
      ...SCOPES.map(({ tab, object_type }) => ({
        label: `COMMON_PAGE_TITLES.${tab}`,
        query: [['application', object_type]] as const,
        when: isUnscoped,
      })),
    ],
    columns: 'getReportsColumnHeaders',
    cells: {
      // Enterprises call their reports alike.
      report_name: ({ report_name, enterprise: owner }, { enterprise }) =>
        enterprise.enterprise_id === 0 ? `${report_name} (${owner.short_name})` : report_name,
      run_by: ({ run_by }) => fullName(run_by),
    },
    lines: ['report_name', 'description', ['status', 'submittedAt']],
    track: 'REPORTS_LIST',
    empty: 'REPORTS.NO_REPORTS',
    live: whileAnyRow<Report>(({ status, submissionData }) => isUnderWay(status, submissionData.due_at)),
  },
});
