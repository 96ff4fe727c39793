import { COUNTED_BY_BOARDS } from '../../../domain/health/wellness-element.ts';
import {
  readingOf,
  wellnessTransaction,
  type WellnessTransaction,
} from '../../../domain/health/wellness-transaction.ts';
import { enterpriseLink } from '../../framework/columns/enterprise-link.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { elementFields } from './element-fields.ts';

const ENTERPRISE = 'object.enterprise.short_name';

export const wellnessTransactions = kind(wellnessTransaction, {
  title: 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT_TRANSACTION',
  base: '/iotcore/wellnesstrx',
  paths: { list: '/iotcore/wellnesstrx/list' },
  fields: {
    user_profile_id: { label: 'USERS.USER', required: true, fixed: ['edit'], send: true },
    wellness_element: {
      label: 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT',
      query: () => [['byHand', true]],
      fixed: ['edit'],
      send: true,
    },
    ...elementFields<WellnessTransaction>(),
    value: {
      label: 'WELLNESS_ELEMENTS.VALUE',
      check: ({ values: { value } }) =>
        value && readingOf(value) === undefined ? 'WELLNESS_ELEMENTS.NOT_A_READING' : undefined,
    },
    captured_time: { label: 'WELLNESS_ELEMENTS.CAPTURED_TIME', in: ['edit', 'view'], fixed: ['edit'] },
  },
  actions: {
    EDIT: { when: ({ wellness_element }) => !COUNTED_BY_BOARDS.includes(wellness_element.wellness_element_name) },
    VIEW: {},
  },
  list: {
    columns: 'getWellnessElementsTrxColumnHeaders',
    cells: { [ENTERPRISE]: (reading, context) => enterpriseLink(reading, context, ENTERPRISE) },
    lines: [
      ['wellness_element.wellness_element_name', 'value', 'wellness_element.unit_of_measure'],
      'user_profile_id',
      'captured_time',
    ],
    picture: () => undefined,
  },
  create: {
    order: ['user_profile_id', 'wellness_element', 'value'],
    body: ({ enterprise }) => ({ object: { enterprise } }),
    toast: '',
  },
  edit: {
    order: ['value'],
    title: ({ wellness_element }) => wellness_element.wellness_element_name,
    body: ({ enterprise }) => ({ object: { enterprise } }),
  },
  view: {},
});
