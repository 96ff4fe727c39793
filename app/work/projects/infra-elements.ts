import { inject } from '@angular/core';
import { infraElement, type WorkInfraElement } from '../../../domain/work/projects/infra-element.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { infraLines } from './infra-lines.ts';

const inForms = infraLines();

export const infraElements = kind(infraElement, {
  title: 'WORK_INFRA_ELEMENTS.DEVICES',
  recordTitle: 'WORK_INFRA_ELEMENTS.DEVICE',
  base: '/admin/workinfraelements',
  paths: { list: '/admin/workinfraelements/list' },
  module: 'infraelements',
  fields: {
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    device_number: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_DEVICE_NUMBER' },
    device_name: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_DEVICE_NAME' },
    device_type: { label: 'COMMON_FIELDS.DEVICE_TYPE', pick: 0 },
    ...inSection<WorkInfraElement>('WORK_INFRA_ELEMENTS.HARDWARE', {
      make: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_MAKE', pick: 0 },
      model: { label: 'WORK_INFRA_ELEMENTS.MODEL' },
      processor: { label: 'WORK_INFRA_ELEMENTS.PROCESSOR' },
      serial_number: { label: 'WORK_INFRA_ELEMENTS.SERIAL_NUMBER' },
      hdd_gb: { label: 'WORK_INFRA_ELEMENTS.HDD_GB' },
      build1: { label: 'WORK_INFRA_ELEMENTS.BUILD_1', pick: 0 },
      build2: { label: 'WORK_INFRA_ELEMENTS.BUILD_2', pick: 0 },
    }),
    ...inSection<WorkInfraElement>('WORK_INFRA_ELEMENTS.USE', {
      location: { label: 'COMMON_FIELDS.LOCATION', pick: 0 },
      acquired_date: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_ACQUIRED_DATE' },
      description: { label: 'COMMON_FIELDS.DESCRIPTION' },
      in_use: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_IN_USE' },
      shared: { label: 'WORK_INFRA_ELEMENTS.WORK_INFRA_SHARED' },
    }),
    ...infraLines('DD-MMM-YYYY'),
  },
  actions: { EDIT: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getinfraElementsColumnHeaders',
    cells: { status: ({ status }) => (status ? inject(LookupNames).lookupLanguageTranslations(status.lookup_id) : '') },
    lines: ['device_name', ['device_number', 'make', 'model'], ['status', 'location']],
    links: ['device_name'],
    header: {
      IMPORT: importing('infraElements', { updates: ['infra_assignments'], hint: 'WORK_INFRA_ELEMENTS.IMPORT_HINT' }),
    },
  },
  create: {
    order: [
      'business_entity_name',
      'device_number',
      'device_name',
      'device_type',
      'make',
      'model',
      'processor',
      'serial_number',
      'hdd_gb',
      'build1',
      'build2',
      'location',
      'description',
    ],
    fields: { ...inForms, infra_assignments: { when: () => false } },
    codes: { 409: 'WORK_PROJECTS.NUMBER_TAKEN' },
  },
  edit: {
    title: ({ device_name }) => device_name,
    order: ['processor', 'serial_number', 'hdd_gb', 'build1', 'build2', 'location', 'description'],
    fields: inForms,
  },
  view: {},
});
