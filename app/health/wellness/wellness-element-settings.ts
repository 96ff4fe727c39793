/*
 * Declares the pages on which an enterprise's settings for a wellness element are listed, viewed
 * and edited. The enterprise and the details that follow from the element are shown for reading,
 * the latter through the elementFields() shared helper. What remains to set is the element, its
 * sync interval and whether it is enabled.
 */
import {
  wellnessElementSetting,
  type WellnessElementSetting,
} from '../../../domain/health/wellness-element-setting.ts';
import { enterpriseLink } from '../../framework/columns/enterprise-link.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { elementFields } from './element-fields.ts';

/**
 * Gives the edit and view pages an empty name for their title.
 */
const noName = () => '';

export const wellnessElementSettings = kind(wellnessElementSetting, {
  title: 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT_SETTINGS',
  base: '/configoptions/wellnesselementsettings',
  paths: { list: '/configoptions/wellnesselementsettings/list' },
  module: 'wellness-element-settings',
  fields: {
    $enterprise: shown<WellnessElementSetting>(
      'COMMON_PAGE_TITLES.ENTERPRISE',
      ({ enterprise }) => enterprise.short_name,
    ),
    wellness_element: { label: 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT' },
    ...elementFields<WellnessElementSetting>(),
    'settings.data_sync_frequency_in_sec': { label: 'WELLNESS_ELEMENTS.SYNC_SECONDS' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getWellnessElementSettingsColumnHeaders',
    cells: { 'enterprise.short_name': enterpriseLink },
    lines: [
      'wellness_element.wellness_element_name',
      ['wellness_element.wellness_element_type', 'wellness_element.unit_of_measure'],
    ],
    // Answers undefined for each row, so the list gets no picture from a record.
    picture: () => undefined,
    empty: 'WELLNESS_ELEMENTS.NO_SETTINGS',
  },
  create: { track: 'WELLNESS_ELEMENT_SETTINGS', order: ['wellness_element'] },
  edit: { track: 'WELLNESS_ELEMENT_SETTINGS', order: ['wellness_element'], title: noName },
  view: { track: 'WELLNESS_ELEMENT_SETTINGS', title: noName },
});
