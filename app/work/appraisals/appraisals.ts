import { inject } from '@angular/core';
import { type WorkAppraisal, workAppraisal } from '../../../domain/work/appraisals/appraisal.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import type { HeaderAction } from '../../framework/lists/list-declaration.ts';
import { ownRecords, underEmployee } from '../workforce/time-record-fields.ts';
import { WorkAppraisalsService } from './appraisals-service.ts';
import { committeeNames } from './committee-field.ts';

const BASE = '/workresourcetransactions/workappraisals';
const OF_EMPLOYEE = '/workresources/:parentId/workappraisals';

const presentSheet: HeaderAction<WorkAppraisal>['run'] = ({ query }) => {
  const service = inject(WorkAppraisalsService);
  return inject(ActionSheet).present([
    {
      text: 'COMMON_BUTTONS.BUTTON_TRACKER',
      icon: 'list-check',
      handler: () => service.downloadClick('TRACKER', query),
    },
    { text: 'COMMON_BUTTONS.BUTTON_RATE', icon: 'star', handler: () => service.downloadClick('PLTLBURatings', query) },
  ]);
};

export const appraisals = kind(workAppraisal, {
  title: 'COMMON_PAGE_TITLES.WORK_APPRAISALS',
  recordTitle: 'WORK_APPRAISALS.APPRAISAL',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    appraisal_template_name: shown('WORK_SKILLS_TEMPLATES.WORK_TEMPLATE_NAME'),
    status: shown('COMMON_FIELDS.STATUS'),
    coverage_start_date: shown('WORK_APPRAISALS.WORK_COVERAGE_START_DATE'),
    coverage_end_date: shown('WORK_APPRAISALS.WORK_COVERAGE_END_DATE'),
    coverage_days: shown('WORK_APPRAISALS.COVERAGE_DAYS'),
    assigned_date: { ...shown('COMMON_FIELDS.ASSIGNED_DATE'), view: { format: 'date' } },
    business_entity_name: shown('COMMON_FIELDS.BUSINESS_ENTITY'),
    $committee: committeeNames,
    is_enabled: { ...shown('COMMON_FIELDS.ENABLED'), when: ({ values }) => values.is_enabled === false },
    $summaries: {
      block: () => import('./appraisal-summaries.component.ts').then((file) => file.AppraisalSummariesComponent),
    },
    $blocks: {
      block: () => import('./appraisal-blocks.component.ts').then((file) => file.AppraisalBlocksComponent),
      inputs: { list: `${BASE}/list` },
    },
  },
  actions: { EDIT: {}, VIEW: { only: 'tap' } },
  list: {
    columns: 'getAppraisalsColumnHeaders',
    own: ownRecords,
    picture: () => undefined,
    lines: [
      'work_resource.work_resource_name',
      ['appraisal_template_name.template_name', 'appraisal_template_name.applicable_year'],
      'status',
    ],
    links: ['work_resource.work_resource_name'],
    empty: 'WORK_APPRAISALS.NONE_YET',
    tiles: true,
    header: { REPORT: { label: 'WORK_APPRAISALS.REPORTS', icon: 'file-arrow-down', right: 'VIEW', run: presentSheet } },
  },
  // Each block has its own button.
  edit: { reads: true, buttons: [], title: (appraisal) => appraisal.work_resource.work_resource_name },
  view: {},
});

export const appraisalsOfEmployee = mount(appraisals, {
  page: 'WORK_RESOURCE_APPRAISALS',
  rightsPage: 'WORK_APPRAISALS',
  base: OF_EMPLOYEE,
  parent: underEmployee,
  paths: { list: `${OF_EMPLOYEE}/list`, edit: `${BASE}/:id/edit` },
});
