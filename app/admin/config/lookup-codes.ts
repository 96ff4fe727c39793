import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { lookupCode, type LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { LookupType } from '../../../domain/admin/config/lookup-type.ts';
import { LookupTypeService } from '../../core/configuration/lookup-type-service.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { Option } from '../../framework/controls/option.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { translationTable } from '../../framework/lines/translations.ts';
import { allSwitched, enterpriseSwitches, mayChange, onPhone, unlessSwitched } from './enterprise-switches.ts';

const typeOf = (option: object) => {
  const { ID, lookup_type_name, lookup_type_display_name } = option as { ID: number } & LookupCode['lookupType'];
  return { lookup_type_id: ID, lookup_type_name, lookup_type_display_name };
};

/** An enterprise adds codes to its own types, and where the platform lets it. */
async function typesForNewCodes() {
  const lookups = inject(RecordLookups);
  const { enterprise_id } = lookups.getSelcetedEnterpriseObj();
  const types = await lookups.getObjectName<(LookupType & Option)[]>('lookuptypes', '', '', enterprise_id);
  return types.filter(
    ({ enterprise, non_zero_enterprise_settings: may }) =>
      enterprise.enterprise_id === enterprise_id || may.can_create_lookup_names,
  );
}

const SWITCHES = {
  can_edit_display_name: 'NEW_VARIABLES.CAN_EDIT_DISPLAY_NAMES',
  can_edit_description: 'NEW_VARIABLES.CAN_EDIT_DESCRIPTION',
  can_disable: 'NEW_VARIABLES.CAN_DISABLE',
};

export const lookupCodes = kind(lookupCode, {
  title: 'COMMON_PAGE_TITLES.LOOKUP_CODES',
  base: '/admin/lookupcodes',
  fields: {
    lookupType: {
      label: 'COMMON_PAGE_TITLES.LOOKUP_TYPE',
      control: 'search',
      store: typeOf,
      options: typesForNewCodes,
    },
    lookup_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME', locked: unlessSwitched('can_edit_display_name') },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', locked: unlessSwitched('can_edit_description') },
    start_date: { label: 'COMMON_FIELDS.START_DATE' },
    end_date: { label: 'COMMON_FIELDS.END_DATE' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', locked: unlessSwitched('can_disable') },
    ...enterpriseSwitches(SWITCHES),
    language_translations: translationTable('lookupcodes'),
  },
  actions: {
    ACTIVATE: onPhone('INACTIVATE'),
    EDIT: {},
    INACTIVATE: onPhone('ACTIVATE'),
    VIEW: {},
    CHECKBOX: { only: 'table', when: mayChange('can_disable') },
  },
  list: {
    columns: 'getLookupCodeHeaders',
    track: 'LOOKUPCODE_LIST',
    tiles: true,
    lines: ['lookup_display_name', ['lookupType.lookup_type_display_name', 'lookup_name']],
    sortAs: { lookup_display_name: 'enterprises.lookup_display_name', is_enabled: 'enterprises.is_enabled' },
  },
  create: {
    order: ['lookupType', 'lookup_display_name', 'description'],
    start: () => allSwitched(SWITCHES, false),
    exit: 'list',
  },
  edit: { track: 'LOOKUPCODE_EDIT', order: ['lookup_display_name', 'description'] },
  view: {
    track: 'LOOKUPCODE_VIEW',
    title: async ({ lookupType: { lookup_type_id } }, { enterprise }) => {
      const type = await firstValueFrom(inject(LookupTypeService).get(lookup_type_id, enterprise.enterprise_id));
      return type.enterpriseObj.lookup_type_display_name;
    },
  },
});
