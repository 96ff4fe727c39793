import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { listPageNamesEnum } from '../../../../domain/constants/list-page-names.ts';
import { workClient } from '../../../../domain/crm/clients/work-client.ts';
import { sumOf } from '../../../../domain/records/amounts.ts';
import { lineNameOf } from '../../../../domain/work/projects/efforts/day-sheet.ts';
import {
  type EffortLog,
  effortLog,
  type EffortLogDetail,
} from '../../../../domain/work/projects/efforts/effort-log.ts';
import { workProject } from '../../../../domain/work/projects/work-project.ts';
import { midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import { isSubmission } from '../../../../domain/records/action-history.ts';
import { figureText } from '../../../core/amounts.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { actionBlock, actionHistory } from '../../../framework/history/action-history.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { kind, type PageContext } from '../../../framework/kinds/kind.ts';
import { mount, under } from '../../../framework/kinds/mount.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import type { CalendarDeclaration, ListContext } from '../../../framework/lists/list-declaration.ts';
import type { ListFilters } from '../../../framework/lists/list-filters.ts';
import { ListState } from '../../../framework/lists/list-state.ts';
import { FieldTexts } from '../../../framework/views/field-texts.ts';
import { NotificationService } from '../../../notifications/index.ts';
import {
  closedRun,
  employeeFields,
  employeeFilters,
  enterpriseFilter,
  entityFilter,
  parentEmployeeFilters,
  toneOf,
  underEmployee,
  withZeros,
  ownRecords,
} from '../../workforce/time-record-fields.ts';
import { EffortLogsService } from './effort-logs-service.ts';

const BASE = '/workresourcetransactions/workeffortlogs';
const PROJECT_TAB = 1;

/** Wherever a list stands, a log is edited and answered here. */
const PATHS = {
  edit: `${BASE}/:id/effortlogs/edit`,
  respond: `${BASE}/:id/effortlogs/respond`,
  projectEdit: `${BASE}/:id/effortlogproject-edit`,
  projectView: `${BASE}/:id/effortlogproject-view`,
  projectRespond: `${BASE}/:id/effortlogs/respond`,
};

/** The project table, and the view that it opens, are about one project's part of a day. */
const isProjectView = ({ route }: PageContext<EffortLog>) =>
  inject(ListState, { optional: true })?.question().tab === PROJECT_TAB ||
  route.snapshot.data['isProjectView'] === true;

const opening = (page: string, ofProject: string) => (log: EffortLog, context: PageContext<EffortLog>) =>
  inject(Router).createUrlTree([context.pathTo(isProjectView(context) ? ofProject : page, log)], {
    queryParams: context.menuQuery,
  });

function openDay(day: string, { can, pathTo, values }: ListContext<EffortLog>, log?: EffortLog) {
  inject(EffortLogsService).changeMessage(new Date(midnightOf(day)));
  const router = inject(Router);
  if (log) return router.navigateByUrl(pathTo(can('EDIT') && log.may?.edit ? 'edit' : 'view', log));
  const state = { work_resource_id: (values['work_resource'] as EffortLog['work_resource'] | null)?.work_resource_id };
  return can('CREATE') && router.navigateByUrl(pathTo('create'), { state });
}

const hoursOf = (log: EffortLog): string =>
  inject(TranslateService).instant('WORK_EFFORT_LOGS.HOURS', { hours: figureText(log.project_hours_tot) });

/** Where a calendar holds several people's logs, its entries name the person; else the project. */
const calendarWith = (
  fields: ListFilters<EffortLog>['fields'],
  names: 'project' | 'person',
): CalendarDeclaration<EffortLog> => ({
  filters: { fields },
  title: (log) =>
    [
      hoursOf(log),
      names === 'person' ? log.work_resource.work_resource_name : log.work_project.work_project_short_name,
      inject(LookupNames).lookupLanguageTranslations(log.status.lookup_id),
    ].join(' · '),
  tone: toneOf,
  open: (log, context) => openDay(log.effort_log_date, context, log),
  day: (day, context) => openDay(day, context),
});

const details = lineTable<EffortLogDetail, EffortLog>({
  label: 'WORK_EFFORT_LOGS.LINES',
  fields: {
    $project_name: shown(
      'COMMON_PAGE_TITLES.WORK_PROJECT',
      ({ parent }) => (parent as EffortLog).work_project.work_project_short_name,
    ),
    $name: shown('NEW_VARIABLES.NAME', ({ values }) => lineNameOf(values as EffortLogDetail)),
    hours_b: { label: 'NEW_VARIABLES.WORK_BILLABLE_HOURS' },
    hours_nb: { label: 'NEW_VARIABLES.WORK_NONBILLABLE_HOURS' },
    hours_tot: {
      label: 'NEW_VARIABLES.WORK_TOTAL_HOURS',
      view: { text: ({ values }) => figureText(sumOf([values.hours_b, values.hours_nb])) },
    },
    work_done_comment: { label: 'WORK_EFFORT_LOGS.WORK_PERFORMED' },
    internal_comment: { label: 'WORK_EFFORT_LOGS.WORK_INTERNAL_COMMENT' },
  },
});

const { work_resource, ...employment } = employeeFields<EffortLog>(effortLog);

const nameOf = (log: EffortLog) =>
  `${log.work_resource.work_resource_name}, ${inject(DatesService).dbTimezoneFormat(log.effort_log_date)}`;

export const effortLogs = kind(effortLog, {
  title: 'COMMON_PAGE_TITLES.WORK_EFFORT_LOGS',
  recordTitle: 'WORK_EFFORT_LOGS.LOG',
  module: 'effortlogs',
  base: BASE,
  paths: { ...PATHS, list: `${BASE}/list` },
  fields: {
    work_resource,
    effort_log_date: {
      label: 'COMMON_FIELDS.DATE',
      fixed: ['edit'],
      max: () => inject(DatesService).today(),
    },
    'work_project.work_project_name': { ...shown('COMMON_PAGE_TITLES.WORK_PROJECT'), in: ['view'] },
    status: { label: 'COMMON_FIELDS.STATUS', in: ['view'] },
    project_hours_b: { label: 'WORK_EFFORT_LOGS.P_BHRS', in: ['view'] },
    project_hours_nb: { label: 'WORK_EFFORT_LOGS.P_NBHRS', in: ['view'] },
    project_hours_tot: { label: 'WORK_EFFORT_LOGS.P_TOTAL_HOURS', in: ['view'] },
    'effort_log_status.tot_hours_tot': { label: 'WORK_EFFORT_LOGS.DAY_TOTAL_HRS', in: ['view'] },
    ...closedRun<EffortLog>(),
    $absent: {
      ...shown<EffortLog>(
        'WORK_EFFORT_LOGS.ABSENT',
        ({ record }) => inject(FieldTexts).ofValue(record?.absent, 'lookup').text,
      ),
      in: ['view'],
      when: ({ record }) => !!record?.absent,
    },
    effort_log_details: { ...details, in: ['view'] },
    ...inSection<EffortLog>('TIME_RECORDS.EMPLOYMENT', employment),
    effort_log_actions: {
      ...actionHistory({ label: 'WORK_EFFORT_LOGS.WORK_EFFORT_LOG_ACTION_HISTORY' }),
      in: ['view'],
    },
  },
  actions: {
    EDIT: { go: opening('edit', 'projectEdit') },
    DELETE: { declined: 'reload' },
    REPLY: {
      action: 'respond',
      go: opening('respond', 'projectRespond'),
      sheet: { label: 'COMMON_BUTTONS.BUTTON_REPLY' },
      view: { primary: ({ status }) => isSubmission(status) },
    },
    VIEW: { go: opening('view', 'projectView') },
  },
  list: {
    columns: 'getEffortLogsColumnHeaders',
    own: ownRecords,
    picture: () => undefined,
    lines: [
      ['work_resource.work_resource_name', 'effort_log_date'],
      ['work_project.work_project_short_name', 'project_hours_tot.text', 'status'],
    ],
    cells: {
      'project_hours_tot.text': hoursOf,
      ...withZeros(
        ...['_b', '_nb', '_tot'].flatMap((end) => [`project_hours${end}`, `effort_log_status.tot_hours${end}`]),
      ),
    },
    links: ['work_resource.work_resource_name'],
    rowPage: listPageNamesEnum.EFFORT_LOGS,
    empty: 'WORK_EFFORT_LOGS.NONE_YET',
    tiles: true,
    tabs: [
      { label: 'WORK_EFFORT_LOGS.DAY_HOURS', query: [] },
      { label: 'WORK_EFFORT_LOGS.PROJECT_HOURS', query: [], columns: 'getEffortLogsProjectListColumnHeaders' },
    ],
    calendar: calendarWith(employeeFilters(true), 'project'),
    live: () => inject(NotificationService).changesOf('WORK_EFFORT_LOGS'),
    // A notice of others' hours asks for the list: the calendar is one person's.
    startView: async ({ me, menuQuery }) =>
      !menuQuery['defaultView'] && (await inject(RecordLookups).getUserProfileDetails(me)).default_view === false
        ? 'CALENDAR_VIEW'
        : undefined,
  },
  create: {},
  edit: {},
  view: { title: nameOf },
  variants: {
    respond: {
      saves: 'edit',
      action: 'respond',
      right: 'RESPOND',
      label: 'COMMON_BUTTONS.BUTTON_RESPOND',
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_RESPOND',
      title: nameOf,
      reads: true,
      fields: {
        $answer: actionBlock({
          label: 'WORK_EFFORT_LOGS.ACTION_BLOCK',
          answers: 'WORK_ABSENCE_ACTIONS',
          of: 'effort_log_actions',
        }),
      },
    },
  },
});

const below = (base: string) => ({
  base,
  rightsPage: 'WORK_EFFORT_LOGS' as const,
  paths: { ...PATHS, list: `${base}/list` },
});

export const logsOfEmployee = mount(effortLogs, {
  ...below('/workresources/:parentId/effortlogs'),
  page: 'WORK_RESOURCE_EFFORT_LOGS',
  parent: underEmployee,
  list: { calendar: calendarWith(parentEmployeeFilters, 'project') },
});

const ofProject = below('/workprojects/:parentId/workprojecteffortlogs');

export const logsOfProject = mount(effortLogs, {
  ...ofProject,
  page: 'WORK_PROJECT_EFFORT_LOGS',
  parent: under(workProject, { key: 'work_project.work_project_id' }),
  paths: {
    ...ofProject.paths,
    projectEdit: '/workprojects/:id/workprojecteffortlogs/edit',
    projectView: `${ofProject.base}/:id/view`,
    projectRespond: '/workprojects/:id/workprojecteffortlogs/respond',
  },
  list: { calendar: calendarWith({ ...enterpriseFilter, ...entityFilter }, 'person') },
});

const ofClient = below('/workclients/:parentId/effortlogs');

export const logsOfClient = mount(effortLogs, {
  ...ofClient,
  page: 'WORK_CLIENT_EFFORT_LOGS',
  parent: under(workClient, { key: 'client_id' }),
  paths: { ...ofClient.paths, create: `${BASE}/create` },
  list: {
    columns: 'getClientEffortLogsColumnHeaders',
    calendar: calendarWith({ ...enterpriseFilter, ...entityFilter }, 'person'),
  },
});
