/*
 * Declares the pages for pay settings, each of which carries a table of pay elements with their
 * formulas. Elements are lines inside the setting's form and may name others of the same setting
 * as related. They refer to each other by element_id, which is given out here when a line is
 * started.
 */
import { valueAt } from '../../../../domain/records/paths.ts';
import {
  type PayElement,
  paySetting,
  relatedTo,
  type WorkPaySetting,
} from '../../../../domain/work/workforce/pay/pay-setting.ts';
import { enterpriseLink } from '../../../framework/columns/enterprise-link.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import { today } from '../today.ts';

const CREATORS = ['SUB_ADMIN', 'ADMIN', 'ENTERPRISE_ADMIN'];
const FIRST_TERM_DAYS = 10;

/**
 * Serves both the setting seen as a line's parent and the values of the setting's own form. A
 * setting without elements gives an empty list.
 */
const elementsOf = (setting: unknown) => (valueAt(setting, 'pay_elements') ?? []) as PayElement[];

/** The number of a removed element is not given again while others still name it. */
const nextElementId = (elements: readonly PayElement[]) =>
  1 + Math.max(0, ...elements.flatMap((one) => [one, ...(one.related_elements ?? [])]).map((one) => one.element_id));

const payElements = lineTable<PayElement, WorkPaySetting>({
  label: 'WORK_PAY_SETTINGS.ELEMENTS',
  name: 'WORK_PAY_SETTINGS.ELEMENT',
  fields: {
    element_name: { label: 'COMMON_PAGE_TITLES.ELEMENT_NAME' },
    element_group: { label: 'WORK_SKILLS_TEMPLATES.WORK_ELEMENT_GROUP', pick: 0 },
    formula: { label: 'CONFIG_OPTIONS.FORMULA', wide: true },
    $syntax: {
      ...shown('WORK_PAY_SETTINGS.SYNTAX', () => 'WORK_PAY_SETTINGS.SYNTAX_HELP'),
      in: ['create', 'edit'],
      wide: true,
    },
    related_elements: {
      label: 'WORK_PAY_SETTINGS.RELATED',
      control: 'multi',
      store: 'whole',
      wide: true,
      // The choices come from the setting's present elements, leaving out the one being edited so
      // that it can't be related to itself.
      options: ({ parent, values }) =>
        elementsOf(parent)
          .filter(({ element_id }) => element_id !== values.element_id)
          .map(relatedTo),
    },
  },
  columns: ['element_name', 'element_group', 'formula'],
  // With elements 1 and 2, where 2 still names a removed 5, the next number is 6. In a setting
  // without elements it is 1. A reused number would make old relations point to the new element.
  start: ({ values }) => ({ element_id: nextElementId(elementsOf(values)), related_elements: [] }),
  ids: { VIEW: { dialog: 'viewPayElementModal' } },
});

export const paySettings = kind(paySetting, {
  title: 'COMMON_PAGE_TITLES.WORK_PAY_SETTINGS',
  base: '/configoptions/workresourcepaysettings',
  fields: {
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    pay_type: { label: 'WORK_PROJECTS.WORK_PAYMENT_BREAKDOWN_TYPE', pick: 0 },
    effective_start_date: { label: 'COMMON_FIELDS.EFFECTIVE_START_DATE' },
    effective_end_date: { label: 'COMMON_FIELDS.EFFECTIVE_END_DATE' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    pay_elements: payElements,
  },
  actions: { CHECKBOX: {}, VIEW: {} },
  list: {
    track: 'TUTORIALCONFIG_LIST',
    columns: 'getWEmployeepaysettings',
    rowPage: 'w-employeepay settings',
    cells: { 'enterprise.short_name': enterpriseLink },
    lines: ['pay_type', 'business_entity_name', ['effective_start_date', 'effective_end_date']],
    // Both are needed: one of the CREATORS roles and the right to create.
    create: ({ role, can }) => CREATORS.includes(role) && can('CREATE'),
  },
  create: {
    // The dates are worked out when the form starts, not when this module loads. The empty list
    // lets the first element be added straight away.
    start: () => ({ effective_start_date: today(), effective_end_date: today(FIRST_TERM_DAYS), pay_elements: [] }),
  },
  view: {},
});
