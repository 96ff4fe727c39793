/*
 * Declares how readings of wellness elements are listed, viewed, created and edited, as one object
 * handed to `kind`. A value makes a round trip: `shownReading` writes it in the person's number
 * format for the list, the view and the start of the edit form, and `typedReading` reads the typed
 * text back before it is sent. Both go by `amountSample()`, so a change to one has to be matched
 * in the other.
 */
import { inject } from '@angular/core';
import { WHISTLES } from '../../../domain/health/wellness-element.ts';
import { wellnessTransaction, type WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { readTypedNumber, shownNumber } from '../../../domain/records/written-number.ts';
import { amountSample } from '../../core/amounts.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { enterpriseLink } from '../../framework/columns/enterprise-link.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { elementFields, elementText } from './element-fields.ts';

/**
 * Serves both as the key of the list cell and as the argument to `enterpriseLink`, so the two
 * cannot drift apart.
 */
const ENTERPRISE = 'object.enterprise.short_name';

/** Whose reading it is and when it was taken stands below its element. */
function elementCell({ wellness_element, f_name, l_name, captured_time }: WellnessTransaction) {
  const text = elementText(wellness_element.wellness_element_name);
  // A missing name is dropped before joining, so "Ann" without a last name gives "Ann" and no
  // trailing space.
  const person = [f_name, l_name].filter(Boolean).join(' ');
  // `inject` works only in an injection context, so whoever draws the cell must call this function
  // within one. Without a name, the time stands alone with no leading comma.
  const about = [person, inject(DatesService).dbTimezoneFormatWithHours(captured_time)].filter(Boolean).join(', ');
  // Names and element texts are data that ends up in HTML, so each is escaped on its way into
  // `markup`; `text` stays as it is.
  return { text, markup: `${escapeMarkup(text)}<span class="fs-11 ellipsis">${escapeMarkup(about)}</span>` };
}

/** In the person's own way, like "7,200". A pair such as "120:80" is written alike by all. */
const shownReading = ({ value }: Partial<WellnessTransaction>): string =>
  Number.isNaN(Number(value)) ? String(value) : shownNumber(String(value), amountSample());
/**
 * Null and undefined are read as empty text. Where `readTypedNumber` gives neither a number nor
 * anything else, the value goes on unchanged instead of being lost.
 */
const typedReading = (value: unknown) => readTypedNumber(String(value ?? ''), amountSample()) ?? value;

export const wellnessTransactions = kind(wellnessTransaction, {
  title: 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT_TRANSACTION',
  base: '/iotcore/wellnesstrx',
  paths: { list: '/iotcore/wellnesstrx/list' },
  fields: {
    user_profile_id: { label: 'USERS.USER', required: true, send: true },
    wellness_element: {
      label: 'COMMON_PAGE_TITLES.WELLNESS_ELEMENT',
      query: () => [['byHand', true]],
      send: true,
    },
    ...elementFields<WellnessTransaction>(),
    value: {
      label: 'WELLNESS_ELEMENTS.VALUE',
      send: ({ values: { value } }) => ({ value: typedReading(value) }),
      view: { text: ({ record }) => shownReading(record!) },
    },
    captured_time: { label: 'WELLNESS_ELEMENTS.CAPTURED_TIME', in: ['edit', 'view'], fixed: ['edit'] },
  },
  actions: {
    EDIT: { when: ({ wellness_element }) => wellness_element.wellness_element_name !== WHISTLES },
    VIEW: {},
  },
  list: {
    columns: 'getWellnessElementsTrxColumnHeaders',
    cells: {
      [ENTERPRISE]: (reading, context) => enterpriseLink(reading, context, ENTERPRISE),
      'wellness_element.wellness_element_name': elementCell,
      value: shownReading,
    },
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
    // Starts from the formatted text, not the stored one, because `typedReading` will read the
    // field by the person's format: a raw "1.5" could be misread where a comma marks decimals.
    start: ({ record }) => ({ value: shownReading(record!) }),
    title: ({ wellness_element }) => elementText(wellness_element.wellness_element_name),
    body: ({ enterprise }) => ({ object: { enterprise } }),
  },
  view: {},
});
