/*
 * Declares the facility types with their name, icon, color, uses and attributes, and mounts them
 * once on their own and once below an enterprise. The uses set here are what the facility form
 * later consults to decide whether a facility can be reserved or hold events. Attributes can be
 * filled in only while a type is being created; a new type also starts with a preset color.
 */
import { facilityType, FIRST_TYPE_COLOR } from '../../../domain/facilities/sites/facility-type.ts';
import { storedAttributes } from '../../framework/blocks/attributes-part.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { getFacilityTypeIcons } from './icon-options.ts';
import { belowEnterprise } from './place-fields.ts';

/**
 * Edit and view have the same routes in both mounts. Create is left out because its parameter
 * differs: `enterpriseId` on its own, `parentId` below an enterprise.
 */
const paths = {
  edit: '/enterprises/facilitytypes/:id/facilitytype-edit',
  view: '/facilitytypes/facilitytypes/:id/view',
};

/**
 * For editing, the attributes need both overrides: `viewonly` stops input, and `sendAs` returns an
 * empty object, so the form contributes no attribute values when it is sent.
 */
export const facilityTypes = kind(facilityType, {
  title: 'COMMON_PAGE_TITLES.FACILITY_TYPES',
  recordTitle: 'FACILITIES.FACILITY_TYPE',
  base: '/facilitytypes/facilitytypes',
  paths: {
    ...paths,
    list: '/facilitytypes/facilitytypes/list',
    create: '/enterprises/:enterpriseId/facilitytypes/facilitytype-create',
  },
  fields: {
    facility_type_name: { label: 'FACILITIES.TYPE_NAME' },
    facility_type_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    facility_type_icon: {
      label: 'FACILITIES.ICON',
      control: 'search',
      options: getFacilityTypeIcons,
      view: { text: ({ values }) => values.facility_type_icon_name ?? '' },
    },
    facility_type_background_color: { label: 'FACILITIES.BACKGROUND_COLOR' },
    is_special: { label: 'FACILITIES.SPECIAL', section: 'FACILITIES.USES' },
    is_events_enabled: { label: 'FACILITIES.EVENT_ENABLED', section: 'FACILITIES.USES' },
    is_transactable: { label: 'FACILITIES.TRANSACTABLE', section: 'FACILITIES.USES' },
    can_child_be_reserved: { label: 'FACILITIES.CHILD_RESERVED', section: 'FACILITIES.USES' },
    facilityTypeAttributes: storedAttributes('FACILITY_TYPES'),
  },
  actions: { DELETE: { declined: 'reload' }, EDIT: {}, VIEW: {} },
  list: {
    columns: 'getFacilityTypesColumnHeaders',
    track: 'FACILITY_TYPES_LIST',
    links: ['facility_type_name'],
    lines: ['facility_type_display_name', 'facility_type_name'],
  },
  create: { track: 'LOOKUPTYPE_CREATE', start: () => ({ facility_type_background_color: FIRST_TYPE_COLOR }) },
  edit: {
    track: 'FACILITY_EDIT',
    title: ({ facility_type_name }) => facility_type_name,
    // They are fixed when the type is made.
    fields: { facilityTypeAttributes: { inputs: { page: 'FACILITY_TYPES', viewonly: true }, sendAs: () => ({}) } },
  },
  view: { track: 'FACILITY_VIEW' },
});

/**
 * Takes over fields, list and actions, so a change above shows in both places. Rights go by
 * FACILITY_TYPES, although the page is named differently.
 */
export const facilityTypesOfEnterprise = mount(facilityTypes, {
  base: '/enterprises/:parentId/facilitytypes',
  paths: { ...paths, create: '/enterprises/:parentId/facilitytypes/facilitytype-create' },
  page: 'ENTERPRISE_FACILITY_TYPES',
  rightsPage: 'FACILITY_TYPES',
  parent: belowEnterprise,
});
