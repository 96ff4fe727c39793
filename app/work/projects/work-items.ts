/*
 * Builds the pages of tasks and of tickets from one declaration, `itemPages`, as both share a
 * record type and differ in field names, columns, first type and import. The two kinds are then
 * mounted as lists below clients, people and projects, so they have to exist before `below` reads
 * their paths. Forms opened from those lists are filled by `newItem`, which takes the owner from
 * the context or from the query.
 */
import { inject, Injector, runInInjectionContext } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { NO_FIGURES } from '../../../domain/work/projects/work-figures.ts';
import { itemCores, itemField, type ItemWord, type WorkTask } from '../../../domain/work/projects/work-item.ts';
import { projectRef, workProject, type WorkProject } from '../../../domain/work/projects/work-project.ts';
import { workResource, type WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { attachments } from '../../framework/files/attachments.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { type Kind, kind, type PageContext } from '../../framework/kinds/kind.ts';
import { mount, type Parent, under } from '../../framework/kinds/mount.ts';
import { pathOf } from '../../framework/kinds/paths.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import type { HeaderAction } from '../../framework/lists/list-declaration.ts';
import { linkCell } from '../../framework/table/link-cell.ts';
import { assignmentTable, firstLines } from './assignment-lines.ts';
import { namedInQuery } from '../../framework/kinds/named-in-query.ts';
import { figureFields } from './work-fields.ts';
import { underClient, underResource, workProjects } from './work-projects.ts';

/**
 * Gives undefined to someone who may not view projects, so no link to such a page is built. The
 * item's `_id` goes into the name handed to linkCell, because several rows can belong to one
 * project and would otherwise share that name.
 */
function projectLink({ _id, project }: WorkTask, { can, menuQuery }: PageContext<WorkTask>) {
  const [text, address] = [project.project_short_name, pathOf(workProjects, 'view', project.project_id)];
  return can(['WORK_PROJECTS', 'VIEW'])
    ? { text, markup: linkCell(text, `project.project_short_name${_id}`, address, menuQuery) }
    : undefined;
}

/** Opened from a project's or a person's list, the form starts with that project, or with that person's line. */
async function newItem(core: AnyCore, { parent, enterprise }: FormContext<WorkTask>): Promise<Partial<WorkTask>> {
  // Kept before the first await, since the injection context is gone once the function resumes.
  // `firstLines` is later run inside it again.
  const injector = inject(Injector);
  // The parent may be a client or a person, and `employment_profile` tells them apart. With a
  // client or no parent at all, the person is looked up in the query instead.
  const isPerson = parent && 'employment_profile' in parent;
  // Both lookups are called before anything is awaited, so both run inside the injection context.
  // Awaiting the first before calling the second would put the second outside it.
  const [project, person] = await Promise.all([
    namedInQuery(workProject, 'project_id'),
    isPerson ? (parent as WorkResource) : namedInQuery(workResource, 'work_resource_id'),
  ]);
  // Without a person this stays falsy and the result gets no `resource_assignments` key. Otherwise
  // it is a promise, awaited below.
  const lines = person && runInInjectionContext(injector, () => firstLines(core, person, { enterprise }));
  // Later spreads win, so a project's currency replaces one from `NO_FIGURES`. With neither
  // project nor person, the form starts from `NO_FIGURES` alone.
  return {
    ...NO_FIGURES,
    ...(project && {
      project: referenceTo(projectRef(), project),
      client: project.client,
      department: project.department,
      currency: project.currency,
    }),
    ...(lines && { resource_assignments: await lines }),
  };
}

interface Differences {
  readonly columns: 'getWorkTasksColumnHeaders' | 'getWorkTicketsColumnHeaders';
  /** The place of the type that a new one starts with. */
  readonly firstType: number;
  readonly imports: HeaderAction<WorkTask>;
}

/** The pages of tasks, or of tickets. */
function itemPages(word: ItemWord, { columns, firstType, imports }: Differences): Kind<WorkTask> {
  const core = itemCores[word];
  // The stem of the translation keys: 'task' leads to WORK_PROJECTS.WORK_TASKS as title and
  // WORK_PROJECTS.WORK_TASK_NAME as a label. A new label built this way needs a key for both
  // words.
  const WORK = word === 'task' ? 'WORK_TASK' : 'WORK_TICKET';
  // Field names depend on the word. These three are kept because the list needs them again as well
  // as the field declarations, and the short name also serves as the edit title.
  const [shortName, number, status] = [
    itemField(word, 'short_name'),
    itemField(word, 'number'),
    itemField(word, 'status'),
  ];
  const role = `WORK_PROJECTS.${WORK}_ROLE`;
  // Shared by create and edit. Its table is built with a third argument of `true`, which the one
  // among the general fields leaves out, so a change to one call does not reach the other.
  const form = { fields: { resource_assignments: assignmentTable(core, role, true) } };
  // Edit and view put the id before the core's path and so do not follow `base`. Lists below an
  // owner copy these paths and lead to the same pages.
  return kind(core, {
    title: `WORK_PROJECTS.${WORK}S`,
    recordTitle: `COMMON_PAGE_TITLES.${WORK}`,
    base: `/workprojects/${core.path}`,
    paths: { edit: `/workprojects/:id/${core.path}/edit`, view: `/workprojects/:id/${core.path}/view` },
    fields: {
      [itemField(word, 'name')]: { label: `WORK_PROJECTS.${WORK}_NAME` },
      [shortName]: { label: `WORK_PROJECTS.${WORK}_SHORT_NAME` },
      [number]: { label: `WORK_PROJECTS.${WORK}_NUMBER` },
      project: {
        label: 'COMMON_PAGE_TITLES.WORK_PROJECT',
        // Below a client, the choice is narrowed to that client's projects, with `client_name`
        // marking the parent as a client. Other parents leave it unfiltered.
        query: ({ parent }) => (parent && 'client_name' in parent ? [['client.client_id', parent._id]] : []),
        // The client follows the chosen project. If no project is found, the present client is
        // kept, so clearing the project does not blank it.
        changed: ({ chosen, values }) => ({ client: chosen<WorkProject>('project')?.client ?? values.client }),
      },
      client: {
        label: 'COMMON_PAGE_TITLES.WORK_CLIENT',
        control: 'shown',
        options: [],
        // The client is shown but not entered here, as it comes with the project, so the field
        // stays hidden until there is one.
        when: ({ values }) => !!values.client,
      },
      department: { label: 'COMMON_FIELDS.DEPARTMENT', pick: 0 },
      [itemField(word, 'description')]: { label: 'COMMON_FIELDS.DESCRIPTION' },
      ...inSection<WorkTask>('WORK_PROJECTS.CLASSIFICATION', {
        [itemField(word, 'type')]: { label: 'COMMON_FIELDS.TYPE', pick: firstType },
        [itemField(word, 'category')]: { label: 'WORK_PROJECTS.CATEGORY', pick: 0 },
        [itemField(word, 'priority')]: { label: 'WORK_PROJECTS.WORK_PROJECT_PRIORITY', pick: 0 },
        [itemField(word, 'severity')]: { label: 'WORK_PROJECTS.SEVERITY', pick: 0 },
      }),
      ...inSection<WorkTask>('WORK_PROJECTS.PROGRESS', {
        [status]: { label: 'COMMON_FIELDS.STATUS', pick: 6 },
        [itemField(word, 'on_track_status')]: { label: 'WORK_PROJECTS.WORK_PROJECT_ON_TRACK_STATUS', pick: 0 },
        percentage_completed: { label: 'WORK_PROJECTS.PERCENTAGE_COMPLETED' },
        target_start_date: { label: 'WORK_PROJECTS.TARGET_START' },
        target_delivery_date: { label: 'WORK_PROJECTS.TARGET_DELIVERY' },
        last_worked_date: { label: 'WORK_PROJECTS.LAST_WORKED', in: ['view'] },
        actual_start_date: { label: 'WORK_PROJECTS.ACTUAL_START', in: ['edit', 'view'] },
        actual_delivery_date: { label: 'WORK_PROJECTS.ACTUAL_DELIVERY', in: ['edit', 'view'] },
      }),
      ...figureFields<WorkTask>(),
      resource_assignments: assignmentTable(core, role),
      $attachments: attachments({ objectType: core.page! }),
    },
    actions: { EDIT: {}, VIEW: { sheet: false } },
    list: {
      columns,
      cells: { 'project.project_short_name': projectLink },
      lines: [shortName, [number, 'project.project_short_name'], [status, itemField(word, 'priority')]],
      links: [shortName],
      header: { IMPORT: imports },
    },
    create: { ...form, start: (context) => newItem(core, context), codes: { 409: 'WORK_PROJECTS.NUMBER_TAKEN' } },
    edit: { ...form, title: (item) => item[shortName] },
    view: {},
  });
}

export const workTasks = itemPages('task', {
  columns: 'getWorkTasksColumnHeaders',
  firstType: 1,
  imports: importing('workTasks', {
    ids: { dialog: 'importDataModal', input: 'excelfile', name: 'excelfile_name' },
    updates: ['resource_assignments'],
    hint: 'WORK_PROJECTS.IMPORT_ASSIGNMENTS',
  }),
});

export const workTickets = itemPages('ticket', {
  columns: 'getWorkTicketsColumnHeaders',
  firstType: 0,
  imports: importing('workTickets', { hint: 'WORK_PROJECTS.IMPORT_TICKETS' }),
});

/**
 * Has no `values`, unlike `underClient`: a new item gets its project through the query, by way of
 * `createFor`.
 */
const underProject = under(workProject, { key: 'project.project_id' });

/** A list below another record; its records keep their own addresses. `create` replaces the page below the list. */
const below = (items: Kind<WorkTask>, page: PageKind, area: string, parent: Parent, create?: string) =>
  mount(items, {
    page,
    rightsPage: items.page,
    base: `/${area}/:parentId/${items.core.path}`,
    paths: { ...items.paths, create },
    parent,
    list: { title: () => items.title },
  });
/**
 * `:parentId` stays in the result as a placeholder for the owner's id. The key has to be a name
 * that `newItem` looks up: 'project_id' ends the address in `?project_id=:parentId`, which fills
 * in the project.
 */
const createFor = (items: Kind<WorkTask>, key: string) => `${pathOf(items, 'create')}?${key}=:parentId`;

/** Those with a create page of their own. */
export const itemsBelowOwners = [
  below(workTasks, 'CLIENT_TASKS', 'workclients', underClient),
  below(workTickets, 'CLIENT_TICKETS', 'workclients', underClient),
  below(workTasks, 'WORK_RESOURCE_TASKS', 'workresources', underResource),
];

/**
 * These lists send creation to the kind's own page, so a list route is enough for them. A person's
 * tasks are not among them, as they have a create page below the person, while a person's tickets
 * do not.
 */
export const itemLists = [
  below(workTasks, 'WORK_PROJECT_TASKS', 'workprojects', underProject, createFor(workTasks, 'project_id')),
  below(workTickets, 'WORK_PROJECT_TICKETS', 'workprojects', underProject, createFor(workTickets, 'project_id')),
  below(
    workTickets,
    'WORK_RESOURCE_TICKETS',
    'workresources',
    underResource,
    createFor(workTickets, 'work_resource_id'),
  ),
];
