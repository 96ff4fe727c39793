import { inject } from '@angular/core';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { kiosk, KIOSK_ID, kioskTypeIdIn } from '../../../domain/facilities/sites/kiosk.ts';
import { placeOf } from '../../../domain/facilities/sites/locating.ts';
import { reasonFields } from '../../framework/field-groups/reason-fields.ts';
import { AttributeDefinitions } from '../../core/records/attribute-definitions.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { Locator } from '../sites/locator.ts';
import { belowEnterprise, coordinateFields, coordinatesAt, placeFields } from '../sites/place-fields.ts';
import { closedCells, placeStatus } from '../sites/place-status.ts';

const paths = {
  edit: '/enterprises/kioskmanagements/:id/kioskmanagement-edit',
  status: '/enterprises/:id/kioskmanagements/kioskmanagement-status',
  view: '/enterprises/:id/kioskmanagements/kioskmanagement-view',
};

const onViewOnly = Object.fromEntries(
  Object.entries(placeFields<Facility>()).map(([name, field]) => [name, { ...field, in: ['view'] as const }]),
);

const inStatus =
  (name: string) =>
  ({ record }: FormContext<Facility>) =>
    record?.status.lookup_name === name;

export const kiosks = kind(kiosk, {
  title: 'NEW_VARIABLES.KIOSK_MANAGEMENTS',
  recordTitle: 'NEW_VARIABLES.KIOSK_MANAGEMENT',
  base: '/kioskmanagements/kioskmanagements/list',
  paths: { ...paths, create: '/enterprises/:enterpriseId/kiosks/kioskmanagement-create' },
  module: 'kioskmanagements',
  fields: {
    facility_name: { label: 'NEW_VARIABLES.KIOSK_NAME' },
    kiosk_id: { label: 'NEW_VARIABLES.KIOSK_ID' },
    facility_type: { label: 'FACILITIES.FACILITY_TYPE', pick: 0, fixed: ['edit'], clears: ['parent_facility'] },
    parent_facility: {
      label: 'COMMON_PAGE_TITLES.FACILITY',
      pick: 0,
      in: ['create', 'view'],
      changed: ({ chosen }) => coordinatesAt(chosen<Facility>('parent_facility')),
    },
    $latitude: { ...coordinateFields.$latitude, required: true },
    $longitude: { ...coordinateFields.$longitude, required: true },
    ...placeStatus({ pick: 0, fixed: ['edit'] }),
    ...reasonFields<Facility>(),
    notes: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...onViewOnly,
    facilityTypeAttributes: {
      ...attributesPart<Facility>('FACILITIES', 'facilityTypeAttributes', 'newFacilityTypeAttributes'),
      inputs: { page: 'FACILITIES', without: KIOSK_ID },
      reference: ({ values }) => (values['$kioskType'] as number | undefined) ?? values.facility_type?.facility_type_id,
    },
  },
  actions: {
    ACTIVATE: {},
    DELETE: { declined: 'reload' },
    EDIT: {},
    INACTIVATE: {},
    LOCATE: { run: (one) => inject(Locator).openMapsApplication(placeOf(one)) },
    VIEW: {},
  },
  list: {
    columns: 'getKioskManagementColumnHeaders',
    track: 'KIOSK_LIST',
    cells: closedCells,
    links: ['facility_name'],
    lines: ['facility_name', ['kiosk_id', 'parent_facility.facility_name', 'status']],
  },
  create: {
    start: async ({ enterprise }) => ({
      $kioskType: kioskTypeIdIn(await inject(AttributeDefinitions).all('FACILITIES', enterprise.enterprise_id)),
    }),
  },
  edit: {
    title: ({ facility_name }) => facility_name,
    fields: { reason_activate: { when: inStatus('ACTIVE') }, reason_inactivate: { when: inStatus('INACTIVE') } },
  },
  view: { track: 'KIOSK_VIEW' },
  status: { statuses: 'FACILITY_STATUSES', reasons: 'REASONS_PLACE' },
});

export const kiosksOfEnterprise = mount(kiosks, {
  base: '/enterprises/:parentId/kiosks',
  paths: { ...paths, create: '/enterprises/:parentId/kiosks/kioskmanagement-create' },
  page: 'ENTERPRISE_KIOSKS',
  rightsPage: 'KIOSK',
  parent: belowEnterprise,
});
