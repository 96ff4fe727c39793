/*
 * Declares the list and forms of the wellness elements, with rights that depend on who owns a
 * record. isOthers compares the record's enterprise with the current one: when they differ, the
 * descriptive fields are locked and the edit form names the owner, while is_enabled stays open.
 * Without a record it is false, so a new element's fields can be filled in.
 */
import { elementCodeOf, wellnessElement, type WellnessElement } from '../../../domain/health/wellness-element.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { elementText } from './element-fields.ts';

/** The platform's elements are the same for all: an enterprise only switches them on and off. */
const isOthers = ({ record, enterprise }: FormContext<WellnessElement>) =>
  !!record && record.enterprise.enterprise_id !== enterprise.enterprise_id;

/**
 * Both rights are needed, even for switching in one direction.
 */
const maySwitch = ({ can }: PageContext<WellnessElement>) => can('ACTIVATE') && can('INACTIVATE');
/**
 * Shared by INACTIVATE and ACTIVATE, which spread it and add their own labels.
 */
const onPhone: RecordAction<WellnessElement> = { only: 'sheet', right: maySwitch };

export const wellnessElements = kind(wellnessElement, {
  title: 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT',
  base: '/admin/wellnesselements',
  paths: { list: '/admin/wellnesselements/list' },
  fields: {
    wellness_element_name: { label: 'WELLNESS_ELEMENTS.NAME' },
    wellness_element_short_name: { label: 'WELLNESS_ELEMENTS.WELLNESS_ELEMENT_SHORT_NAME', locked: isOthers },
    unit_of_measure: { label: 'WELLNESS_ELEMENTS.UNIT_OF_MEASURE', locked: isOthers },
    wellness_element_type: { label: 'WELLNESS_ELEMENTS.WELLNESS_ELEMENT_TYPE', locked: isOthers },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', locked: isOthers },
    $owner: {
      ...shown<WellnessElement>('WELLNESS_ELEMENTS.KEPT_BY', ({ record }) => record?.enterprise.enterprise_name),
      in: ['edit'],
      when: isOthers,
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  actions: {
    INACTIVATE: { ...onPhone, label: 'COMMON_BUTTONS.BUTTON_DISABLE' },
    EDIT: {},
    ACTIVATE: {
      ...onPhone,
      label: 'COMMON_BUTTONS.BUTTON_ENABLE',
      // Stands after the spread, so it replaces the shared right; enabling asks for ENABLED on top
      // of the two switching rights.
      right: (context) => maySwitch(context) && context.can('ENABLED'),
    },
    CHECKBOX: { only: 'table' },
    VIEW: { only: 'sheet' },
  },
  list: {
    columns: 'getWellnessElementsColumnHeaders',
    links: ['wellness_element_name'],
    lines: ['wellness_element_name', ['wellness_element_type', 'unit_of_measure'], 'description'],
    // Answers undefined for each row, so no picture comes from a record.
    picture: () => undefined,
  },
  create: {
    order: ['wellness_element_name', 'wellness_element_short_name', 'unit_of_measure', 'wellness_element_type'],
    // The code is derived from the entered name on creation; the edit form below has no such step.
    body: ({ values }) => ({ wellness_element_code: elementCodeOf(values.wellness_element_name ?? '') }),
  },
  edit: {
    order: ['wellness_element_short_name', 'unit_of_measure', 'wellness_element_type'],
    // The name goes through elementText to appear in the person's language. That helper calls
    // inject(), so this has to run within an injection context.
    title: ({ wellness_element_name }) => elementText(wellness_element_name),
  },
  view: {},
});
