import { expect, test } from 'vitest';
import { displayStatusOf, isFree, isSeatLimitExceeded, keepsSeats, listOrderOf, plainFee } from './event-rules.ts';
import type { Event } from './event.ts';
import type { EventRegistration } from './event-registration.ts';
import { feeFor } from './member-rules.ts';
import { occurrenceStarts } from './recurrence.ts';

const times = { start_datetime: '2027-03-01T10:00:00.000Z', end_datetime: '2027-03-01T12:00:00.000Z' };

test.each([
  ['09:59:59', false, 'YET_TO_START'],
  ['10:00:00', false, 'IN_PROGRESS'],
  ['11:59:59', false, 'IN_PROGRESS'],
  ['12:00:00', false, 'CLOSED'],
  ['13:00:00', true, 'CANCELED'],
])('at %s (cancelled: %s) an event from ten to twelve is %s', (time, is_canceled, status) =>
  expect(displayStatusOf({ ...times, is_canceled }, new Date(`2027-03-01T${time}Z`))).toBe(status),
);

test.each([
  [{ seat_limit: 10, seat_limit_buffer_percentage: 15, count_active_registrations: 11 }, false],
  [{ seat_limit: 10, seat_limit_buffer_percentage: 15, count_invited_registrations: 12 }, true],
  [{ seat_limit: 2, count_cancelled_registrations: 1, count_rejected_registrations: 1 }, true],
  [{ seat_limit: 0 }, true],
])('seats %j are all taken: %s', (seats, isFull) => expect(isSeatLimitExceeded(seats)).toBe(isFull));

test.each([
  [10, true],
  [9, true],
  [8, false],
])('an event with 9 people can be cut from 12 seats to %i: %s', (seat_limit, isTaken) => {
  const before = { seat_limit: 12, count_active_registrations: 5, count_invited_registrations: 4 } as Event;
  const write = { now: new Date(), before, changes: () => true };
  expect(!keepsSeats({ ...before, seat_limit }, write)).toBe(isTaken);
});

test('a fee is stored without separators, and is free when it rounds to nothing', () => {
  expect(['1,250.00', '1,000,000.00', '12.50', '', '450,75'].map(plainFee)).toEqual([
    '1250',
    '1000000',
    '12.50',
    '0',
    '450,75',
  ]);
  expect(['0.0', '0.004', '0.01'].map((registration_fee) => isFree({ registration_fee }))).toEqual([true, true, false]);
});

test.each([
  ['CASH', 'PENDING', 'is_requested', '500', 'INR', '350 INR'],
  ['CASH', 'PENDING', 'is_requested', '300', 'INR', '300 INR'],
  ['CASH', 'PENDING', 'is_requested', '500', 'USD', '500 USD'],
  ['CASH', 'PENDING', 'is_requested', '0', 'USD', '0 USD'],
  ['CASH', 'PENDING', 'is_invited', '500', 'INR', '500 INR'],
  ['CASH', 'PAID', 'is_active', '0', 'INR', '350 INR'],
  ['PAYMENT', 'PENDING', 'is_requested', '500', 'INR', '500 INR'],
] as const)('of 350 INR (%s, %s, %s), once the fee is %s %s, %s is owed or paid', (...row) => {
  const [type, status, registration_status_field, registration_fee, currency, owed] = row;
  const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });
  const payment = { transaction_type: code(type), status, amount: 350, currency: code('INR') };
  const own = { registration_status_field, payment } as EventRegistration;
  const fee = feeFor({ registration_fee, currency: code(currency) } as Event, own);
  expect(`${fee.amount} ${fee.currency?.lookup_name}`).toBe(owed);
});

test('lists show the next event first, and after those to come the latest that is over', () => {
  const on = (day: string) => ({ start_datetime: `${day}T10:00:00.000Z`, end_datetime: `${day}T12:00:00.000Z` });
  const order = (day: string) => listOrderOf(on(day), new Date('2027-03-01'));
  const days = ['2027-03-02', '2027-05-01', '2027-02-20', '2026-01-01'];
  expect(days.toReversed().sort((a, b) => order(a).localeCompare(order(b)))).toEqual(days);
});

test.each([
  // Monday 01:00 in India is Sunday evening in UTC.
  ['WEEKLY', '2027-02-28T19:30', { utc_offset: 330, weekdays: [1, 3] }, '2027-03-08', ['02-28', '03-02', '03-07']],
  ['WEEKLY', '2027-03-02T02:00', { utc_offset: -300 }, '2027-03-08', ['03-02', '03-09']],
  ['DAILY', '2027-03-05T10:00', { weekdays: [1, 2] }, '2027-03-09', ['03-08', '03-09']],
  ['MONTHLY', '2027-01-31T10:00', {}, '2027-03-31', ['01-31', '02-28', '03-31']],
  ['YEARLY', '2028-02-29T10:00', {}, '2029-12-31', ['02-29', '02-28']],
  ['DAILY', '2027-03-05T10:00', {}, '2027-03-04', []],
])('%s from %s with %j until %s', (lookup_name, start, more, repeat_until, days) => {
  const period = { lookup_id: 1, lookup_name };
  const starts = occurrenceStarts({ start_datetime: `${start}:00.000Z`, period, repeat_until, ...more });
  expect(starts.map((one) => one.slice(5, 16))).toEqual(days.map((day) => day + start.slice(10)));
});
