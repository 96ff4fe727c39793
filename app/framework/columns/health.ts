import { actions, enabled, enterprise, lookup, pair, text } from './column.ts';

export const healthColumns = {
  getWellnessElementsColumnHeaders: pair(
    text('wellness_element_name', 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT'),
    text('wellness_element_short_name', 'WELLNESS_ELEMENTS.WELLNESS_ELEMENT_SHORT_NAME'),
    text('unit_of_measure', 'WELLNESS_ELEMENTS.UNIT_OF_MEASURE'),
    lookup('wellness_element_type', 'WELLNESS_ELEMENTS.WELLNESS_ELEMENT_TYPE', 'wellness_element_type.lookup_id'),
    text('description', 'COMMON_FIELDS.DESCRIPTION'),
    enabled,
    actions('health_elements'),
  ),
  getWellnessElementSettingsColumnHeaders: pair(
    enterprise,
    text('wellness_element.wellness_element_name', 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT'),
    text('wellness_element.wellness_element_short_name', 'WELLNESS_ELEMENTS.WELLNESS_ELEMENT_SHORT_NAME'),
    text('wellness_element.unit_of_measure', 'WELLNESS_ELEMENTS.UNIT_OF_MEASURE'),
    enabled,
    actions('health_elements'),
  ),
  getWellnessElementsTrxColumnHeaders: pair(
    text('object.enterprise.short_name', 'COMMON_PAGE_TITLES.ENTERPRISE'),
    text('wellness_element.wellness_element_name', 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT'),
    text('wellness_element.wellness_element_short_name', 'WELLNESS_ELEMENTS.WELLNESS_ELEMENT_SHORT_NAME'),
    lookup('wellness_element.wellness_element_type', 'COMMON_FIELDS.TYPE'),
    text('value', 'WELLNESS_ELEMENTS.VALUE'),
    actions('health_elements'),
  ),
};
