import { inject } from '@angular/core';
import { lookupType } from '../../../domain/admin/config/lookup-type.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { translationTable } from '../../framework/lines/translations.ts';
import {
  allSwitched,
  enterpriseSwitches,
  isPlatformSelected,
  mayChange,
  unlessSwitched,
} from './enterprise-switches.ts';

const SWITCHES = {
  can_create_lookup_names: 'NEW_VARIABLES.CAN_CREATE_LOOKUP_NAMES',
  can_edit_lookup_display_names: 'NEW_VARIABLES.CAN_EDIT_LOOKUP_DISPLAY_NAMES',
  can_edit_lookup_descriptions: 'NEW_VARIABLES.CAN_EDIT_LOOKUP_DESCRIPTIONS',
  can_disable_lookup_names: 'NEW_VARIABLES.CAN_DISABLE_LOOKUP_NAMES',
};

/** Types name their application by its key. */
const applications = async () => {
  const codes = await inject(ConfigurationService).lookupOptions('APPLICATION_NAMES');
  return codes.map(({ lookup_name, NAME }) => ({ ID: lookup_name, NAME }));
};

export const lookupTypes = kind(lookupType, {
  title: 'COMMON_PAGE_TITLES.LOOKUP_TYPES',
  base: '/admin/lookuptypes',
  fields: {
    lookup_type_name: { label: 'COMMON_PAGE_TITLES.LOOKUP_TYPE' },
    lookup_type_display_name: {
      label: 'COMMON_FIELDS.DISPLAY_NAME',
      locked: unlessSwitched('can_edit_lookup_display_names'),
    },
    application_name: {
      label: 'COMMON_FIELDS.APPLICATION_NAME',
      control: 'search',
      options: applications,
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', locked: unlessSwitched('can_edit_lookup_descriptions') },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['create', 'view'] },
    ...enterpriseSwitches(SWITCHES),
    language_translations: translationTable('lookuptypes'),
  },
  actions: { EDIT: {}, CHECKBOX: { only: 'table', when: mayChange('can_disable_lookup_names') } },
  list: {
    columns: 'getLookupTypeHeaders',
    track: 'LOOKUPTYPE_LIST',
    lines: ['lookup_type_display_name', 'lookup_type_name'],
    async fetch({ query }, force) {
      const [reply, options] = await Promise.all([
        inject(Collections).of(lookupType).list(query, force),
        applications(),
      ]);
      const names = new Map(options.map(({ ID, NAME }) => [ID, NAME]));
      const rows = reply.rows.map((row) => ({
        ...row,
        application_name: names.get(row.application_name) ?? row.application_name,
      }));
      return { ...reply, rows };
    },
  },
  create: {
    track: 'LOOKUPTYPE_CREATE',
    order: ['lookup_type_name', 'lookup_type_display_name', 'application_name', 'description'],
    // An enterprise may do everything with a type of its own.
    start: () => allSwitched(SWITCHES, !isPlatformSelected()),
    exit: 'list',
  },
  edit: { track: 'LOOKUPTYPE_EDIT', order: ['lookup_type_display_name', 'description'] },
  view: { track: 'LOOKUPTYPE_VIEW' },
});
