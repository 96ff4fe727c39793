/*
 * Declares the pages for appraisal templates: the form fields, the tables of lines within them,
 * the list and what each page starts from. Adjustments, weightages and elements are line tables
 * that share the `level` column and get their dialog ids from `idsOf`. The assigned resources are
 * different: the edit page first asks the score records for them, and keeps the template's own
 * lines if that fails. The committee is declared twice, once for the forms and once as names for
 * the view.
 */
import { inject } from '@angular/core';
import type { WorkAppraisalElement } from '../../../domain/work/appraisals/appraisal-element.ts';
import {
  appraisalScore,
  appraisalTemplate,
  type AppraisalTemplateElement,
  type AppraisalTemplateResource,
  byElementOrder,
  type RatingAdjustmentEntry,
  type RatingWeightageEntry,
  type WorkAppraisalTemplate,
} from '../../../domain/work/appraisals/appraisal-template.ts';
import { LoggerService } from '../../core/logger.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { committeeNames } from './committee-field.ts';
import {
  assignedResourceFields,
  assignedResourceTable,
  dialogIds,
  labelled,
  lastUpdatedAt,
  templateFields,
  thisYearsPeriod,
} from './template-fields.ts';

type T = WorkAppraisalTemplate;

const BASE = '/admin/workappraisaltemplates';
/**
 * Shared by three line tables, so a change here reaches them all. The level can be chosen for a
 * new line and is fixed once the line is edited.
 */
const level = { label: 'WORK_APPRAISALS.WORK_LEVEL', pick: 0, fixed: ['edit'] } as const;
/**
 * Builds the ids of a table's three dialogs from one name: `idsOf('assignedresources')` passes on
 * `addassignedresources`, `editassignedresources` and `removeassignedresources`.
 */
const idsOf = (name: string) => dialogIds(`add${name}`, `edit${name}`, `remove${name}`);

/**
 * A key with a dot reads a value from within the chosen element. `as const` keeps the exact keys,
 * which `PHONE_LINES` relies on to look up the labels.
 */
const elementFields = {
  appraisal_element: {
    label: 'COMMON_PAGE_TITLES.ELEMENT_NAME',
    fixed: ['edit'],
    // Choosing an element also sets the line's group, which is only shown and cannot be typed.
    // With no element chosen the group becomes null, so that none is left over from an earlier
    // choice.
    changed: ({ chosen }: FormContext<AppraisalTemplateElement>) => ({
      element_group: chosen<WorkAppraisalElement>('appraisal_element')?.element_group ?? null,
    }),
  },
  'appraisal_element.element_num': shown<AppraisalTemplateElement>('WORK_SKILLS_TEMPLATES.WORK_ELEMENT_NUMBER'),
  element_group: shown<AppraisalTemplateElement>('WORK_SKILLS_TEMPLATES.WORK_ELEMENT_GROUP'),
  level,
  rating_type: { label: 'WORK_APPRAISALS.WORK_RATING_TYPE', pick: 0, fixed: ['edit'] },
  sequence: { label: 'COMMON_FIELDS.SEQUENCE' },
  is_mandatory: { label: 'COMMON_FIELDS.MANDATORY' },
} as const;

/**
 * Each inner list is one line on a phone. The names must be keys of `elementFields`, as the label
 * is taken from there.
 */
const PHONE_LINES = [
  ['appraisal_element.element_num', 'appraisal_element'],
  ['element_group'],
  ['level'],
  ['rating_type'],
  ['sequence', 'is_mandatory'],
] as const;

/** The score records say who last changed an assignment. Without them the template's own lines do. */
async function getAssignedResourcesList({ record }: FormContext<T>): Promise<Partial<T>> {
  // Both are injected before the first `await`, after which the injection context is gone. The
  // record has to exist, which holds for the edit page that starts with this function.
  const [scores, logger] = [inject(Collections).of(appraisalScore), inject(LoggerService)];
  // Both conditions are needed: the template's id picks the scores, and the enterprise's id keeps
  // them to the enterprise that owns the template.
  const query = [
    ['appraisal_template_name.template_id', record!._id],
    ['enterprise.enterprise_id', record!.enterprise.enterprise_id],
  ] as const;
  try {
    const { rows } = await scores.list(query, true);
    // Lifts the resource's own fields up onto the line, where the table's columns look for them.
    // The resource is spread last, so its value wins wherever both have a field of the same name.
    return { assigned_resources: rows.map((score) => ({ ...score, ...score.work_resource })) };
  } catch (error) {
    // A failure is logged and not passed on. The empty object overrides nothing, so the edit page
    // still opens with the lines of the record.
    logger.setLoggerError('WorkAppraisalTemplateEditComponent', 'getAssignedResourcesList', error);
    return {};
  }
}

export const appraisalTemplates = kind(appraisalTemplate, {
  title: 'COMMON_PAGE_TITLES.WORK_APPRAISAL_TEMPLATES',
  recordTitle: 'WORK_APPRAISALS.TEMPLATE',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    ...templateFields,
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    apparaisal_committee: { label: committeeNames.label, in: ['create', 'edit'] },
    $committee: { ...committeeNames, in: ['view'] },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    rating_adjustment_factors: lineTable<RatingAdjustmentEntry, T>({
      label: 'WORK_APPRAISALS.ADJUSTMENTS',
      name: 'WORK_APPRAISALS.WORK_ADJSUTMENT_FACTOR',
      fields: { level, adjustment_factor: { label: 'WORK_APPRAISALS.WORK_ADJSUTMENT_FACTOR' } },
      // A new line starts with a factor of 0, so the field holds a number from the beginning.
      start: () => ({ adjustment_factor: 0 }),
      ids: idsOf('ratingadjustment'),
    }),
    rating_weightage_factors: lineTable<RatingWeightageEntry, T>({
      label: 'WORK_APPRAISALS.WEIGHTAGES',
      name: 'WORK_APPRAISALS.WORK_WEIGHTAGE_FACTOR',
      fields: { level, weightage_factor: { label: 'WORK_APPRAISALS.WORK_WEIGHTAGE_FACTOR' } },
      start: () => ({ weightage_factor: 0 }),
      ids: idsOf('ratingweightagefactor'),
    }),
    appraisal_elements: lineTable<AppraisalTemplateElement, T>({
      label: 'COMMON_PAGE_TITLES.WORK_APPRAISAL_ELEMENTS',
      name: 'WORK_APPRAISALS.ELEMENT',
      fields: elementFields,
      // Turns `PHONE_LINES` into labelled text: the last entry puts the sequence and the mandatory
      // flag on one line, each behind its own label. `text` gives the displayed value of a field
      // by its name.
      phone: (text) =>
        PHONE_LINES.map((names) => labelled(...names.map((name) => [elementFields[name].label, text(name)] as const))),
      // Only a default: every new element is offered sequence 1, whatever the sequences already in
      // the table.
      start: () => ({ sequence: 1 }),
      sortBy: byElementOrder,
      ids: idsOf('appraisalelement'),
    }),
    assigned_resources: lineTable<AppraisalTemplateResource, T>({
      ...assignedResourceTable,
      fields: {
        ...assignedResourceFields,
        last_updated_by: {
          ...shown('WORK_PROJECTS.LAST_UPDATED_BY', ({ values: { last_updated_by: by } }) =>
            by ? `${by.f_name} ${by.l_name}` : '',
          ),
          when: lastUpdatedAt.when,
        },
        last_updatedAt: lastUpdatedAt,
      },
      ids: idsOf('assignedresources'),
    }),
  },
  actions: { EDIT: {}, VIEW: { only: 'tap' } },
  list: {
    columns: 'getAppraisalTemplatesColumnHeaders',
    lines: ['template_name', ['template_num', 'applicable_year'], ['effective_start_date', 'effective_end_date']],
    links: ['template_name'],
  },
  create: { start: thisYearsPeriod },
  edit: { start: getAssignedResourcesList },
  view: {},
});
