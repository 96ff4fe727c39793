/*
 * Declares the project pages and mounts the same kind below clients and below people. The leader
 * and status tables come from functions taking a date pattern, so the general fields can use the
 * person's own format while create and edit pass theirs. `underClient` and `underResource` are
 * exported because tasks and tickets hang below the same owners. A project begun from a person's
 * list opens on the shared create page, where `newProject` turns the person named in the query
 * into the first leader.
 */
import { inject } from '@angular/core';
import { workClient } from '../../../domain/crm/clients/work-client.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { NO_FIGURES } from '../../../domain/work/projects/work-figures.ts';
import {
  leadersBefore,
  type ProjectLeader,
  type ProjectStatusEntry,
  workProject,
  type WorkProject,
} from '../../../domain/work/projects/work-project.ts';
import { refOf, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { attachments } from '../../framework/files/attachments.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { namedInQuery } from '../../framework/kinds/named-in-query.ts';
import { stateCell } from '../../framework/table/record-state.ts';
import { figureFields, lastChangeFields } from './work-fields.ts';

const BASE = '/workprojects/workprojects';
/**
 * Serves both tables of the edit form. The create form passes a day-first pattern of its own, so a
 * change here does not reach it.
 */
const EDIT_PATTERN = 'YYYY-MMM-DD';

/** Without a pattern, days are written in the person's own. */
const leaders = (pattern?: string) =>
  lineTable<ProjectLeader, WorkProject>({
    label: 'WORK_PROJECTS.LEADERS',
    name: 'WORK_PROJECTS.LEADER',
    fields: {
      work_resource_id: { label: 'WORK_PROJECTS.WORK_RESOURCE', fixed: ['edit'], wide: true },
      start_date: { label: 'COMMON_FIELDS.START_DATE', view: { pattern } },
      end_date: { label: 'COMMON_FIELDS.END_DATE', view: { pattern } },
      ...lastChangeFields,
    },
    columns: ['work_resource_id', 'start_date', 'end_date'],
    // Read in a callback because inject has no injection context while this module loads.
    start: () => ({ start_date: inject(DatesService).today() }),
    // Receives the leaders already present and the new one, and returns what the earlier ones
    // become. Today is passed along, so the outcome can depend on the day of adding.
    onAdd: (others, added) => leadersBefore(others, added, inject(DatesService).today()),
    ids: {
      ADD: { dialog: 'projectLeaderAddPopUp' },
      EDIT: { dialog: 'projectLeaderEditPopUp' },
      VIEW: { dialog: 'projectLeaderViewPopUp' },
    },
  });

/**
 * Null, undefined and 0 all give an empty name without a lookup. With an id, the caller has to be
 * inside an injection context.
 */
const statusName = (id?: number | null) => (id ? inject(LookupNames).lookupLanguageTranslations(id) : '');

/**
 * Has neither `start` nor `onAdd`, and a dialog for viewing only: the history is there to be read,
 * while the status itself is picked in `current_status`. The name shown is worked out from
 * `lookup_id`.
 */
const statusHistory = (pattern?: string) =>
  lineTable<ProjectStatusEntry, WorkProject>({
    label: 'WORK_PROJECTS.STATUS_HISTORY',
    name: 'COMMON_FIELDS.STATUS',
    fields: {
      $status: shown<ProjectStatusEntry>('WORK_PROJECTS.WORK_PROJECT_STATUS', ({ values }) =>
        statusName(values.lookup_id),
      ),
      start_date: { label: 'COMMON_FIELDS.START_DATE', view: { pattern } },
      end_date: { label: 'COMMON_FIELDS.END_DATE', view: { pattern } },
      ...lastChangeFields,
    },
    columns: ['$status', 'start_date', 'end_date'],
    ids: { VIEW: { dialog: 'projectStatusViewPopUp' } },
  });

/** Opened from a person's list, the form starts with that person as the leader. */
async function newProject(): Promise<Partial<WorkProject>> {
  // Has to come before the await, after which inject would no longer find its context.
  const start_date = inject(DatesService).today();
  const person = await namedInQuery(workResource, 'work_resource_id');
  // Spreads the person's reference flat into the line and adds today as its start. Without a
  // person this is falsy, and the result gets no `project_leaders` key.
  const leader = person && ({ ...refOf(person), start_date } as ProjectLeader);
  return { ...NO_FIGURES, ...(leader && { project_leaders: [leader] }) };
}

export const workProjects = kind(workProject, {
  title: 'WORK_PROJECTS.PROJECTS',
  recordTitle: 'COMMON_PAGE_TITLES.WORK_PROJECT',
  base: BASE,
  fields: {
    project_name: { label: 'WORK_PROJECTS.WORK_PROJECT_NAME' },
    project_short_name: { label: 'WORK_PROJECTS.WORK_PROJECT_SHORT_NAME' },
    project_number: { label: 'WORK_PROJECTS.WORK_PROJECT_NUMBER' },
    parent_project: {
      label: 'WORK_PROJECTS.PARENT_PROJECT',
      // A new project is always offered the field. Afterwards it appears only when a parent is
      // set, so a project without one shows no empty entry.
      when: ({ mode, values }) => mode === 'create' || !!values.parent_project,
      // Limits the choice to projects of the client the form was opened below. Without a parent
      // record the value in the filter is undefined.
      query: ({ parent }) => [['client.client_id', parent?._id]],
      changed: ({ chosen }) => {
        const client = chosen<WorkProject>('parent_project')?.client;
        // A subproject takes over the client of its parent project. When no project is chosen this
        // gives undefined, so no client is written.
        return client && { client };
      },
    },
    client: { label: 'COMMON_PAGE_TITLES.WORK_CLIENT', locked: ({ mode, parent }) => mode === 'edit' || !!parent },
    department: { label: 'COMMON_FIELDS.DEPARTMENT', pick: 0 },
    project_description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...inSection<WorkProject>('WORK_PROJECTS.CLASSIFICATION', {
      project_type: { label: 'WORK_PROJECTS.WORK_PROJECT_TYPE', pick: 1 },
      project_category: { label: 'WORK_PROJECTS.CATEGORY', pick: 3 },
      project_priority: { label: 'WORK_PROJECTS.WORK_PROJECT_PRIORITY', pick: 3 },
      project_severity: { label: 'WORK_PROJECTS.SEVERITY', pick: 0 },
    }),
    ...inSection<WorkProject>('WORK_PROJECTS.PROGRESS', {
      current_status: { label: 'COMMON_FIELDS.STATUS', pick: 6 },
      project_on_track_status: { label: 'WORK_PROJECTS.WORK_PROJECT_ON_TRACK_STATUS', pick: 0 },
      percentage_completed: { label: 'WORK_PROJECTS.PERCENTAGE_COMPLETED' },
      actual_delivery_date: { label: 'WORK_PROJECTS.ACTUAL_DELIVERY', in: ['edit', 'view'] },
    }),
    ...figureFields<WorkProject>(),
    project_leaders: leaders(),
    project_status: { ...statusHistory(), in: ['edit', 'view'], fixed: ['edit'] },
    $attachments: attachments({ objectType: 'WORK_PROJECTS' }),
  },
  actions: { EDIT: { right: ['WORK_PROJECT', 'EDIT'], sheet: { right: 'EDIT' } }, VIEW: { sheet: false } },
  list: {
    columns: 'getWorkProjectsColumnHeaders',
    cells: {
      'project_status.lookup_id': ({ current_status: { lookup_id, lookup_name } }) =>
        stateCell(statusName(lookup_id), lookup_name),
    },
    lines: ['project_short_name', 'client.client_name', ['current_status', 'project_on_track_status']],
    links: ['project_short_name'],
    header: { IMPORT: importing('workProjects', { hint: 'WORK_PROJECTS.IMPORT_PROJECTS' }) },
  },
  create: {
    start: newProject,
    fields: { project_leaders: leaders('DD-MMM-YYYY') },
    codes: { 409: 'WORK_PROJECTS.NUMBER_TAKEN' },
  },
  edit: {
    title: ({ project_short_name }) => project_short_name,
    fields: { project_leaders: leaders(EDIT_PATTERN), project_status: statusHistory(EDIT_PATTERN) },
  },
  view: {},
});

/**
 * Ties records to a client by the nested client id and fills that client into new ones. Tasks and
 * tickets use it too, so a change here reaches their lists.
 */
export const underClient = under(workClient, {
  key: 'client.client_id',
  // Hands over the declaration of the project's own `client` field, so the prefilled reference is
  // shaped by the same declaration as the field it goes into.
  values: (client) => ({ client: referenceTo(workProject.fields?.client, client) }),
});
/**
 * Has no `values`, because a person does not fit into one field: they become a leader or an
 * assignment line, which `newProject` and `newItem` build.
 */
export const underResource = under(workResource, { key: 'work_resource_id' });

/**
 * Edit and view lead to the project's own addresses. Create is not listed in `paths`, as it has a
 * page below the client, where `underClient` supplies the client.
 */
export const projectsOfClient = mount(workProjects, {
  page: 'CLIENT_PROJECTS',
  rightsPage: 'WORK_PROJECTS',
  base: '/workclients/:parentId/workprojects',
  paths: { edit: `${BASE}/:id/edit`, view: `${BASE}/:id/view` },
  parent: underClient,
  list: { title: ({ kind }) => kind.title },
});

/**
 * Create leads to the shared page, and `work_resource_id` has to match the name `newProject` looks
 * up. View has an address of its own below people, which needs a route besides those of the plain
 * project pages.
 */
export const projectsOfResource = mount(workProjects, {
  page: 'WORK_RESOURCE_PROJECTS',
  rightsPage: 'WORK_PROJECTS',
  base: '/workresources/:parentId/workprojects',
  paths: {
    create: `${BASE}/create?work_resource_id=:parentId`,
    edit: `${BASE}/:id/edit`,
    view: '/workresources/:id/workproject/view',
  },
  parent: underResource,
  list: { title: ({ kind }) => kind.title, columns: 'getEmployeeWorkProjectsColumnHeaders' },
});
