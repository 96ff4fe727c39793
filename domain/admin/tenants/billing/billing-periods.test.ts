import { expect, test } from 'vitest';
import { periodsDue } from './billing-periods.ts';

test.each([
  ['MONTHLY', '2031-03-31', {}, ['01-31 02-27', '02-28 03-30', '03-31 04-29']],
  ['MONTHLY', '2031-03-30', { periods_billed: 1 }, ['02-28 03-30']],
  ['MONTHLY', '2031-03-30', { periods_billed: 2 }, []],
  ['MONTHLY', '2031-04-30', { periods_billed: 1, resumed_on: '2031-04-29T15:00:00Z' }, ['03-31 04-29', '04-30 05-30']],
  ['QUARTERLY', '2035-01-01', {}, ['01-31 04-29', '04-30 06-15']],
  ['ONE_TIME', '2031-01-31', {}, ['01-31 06-15']],
  ['YEARLY', '2031-01-30', {}, []],
])('%s terms on %s with %j are due for %j', (lookup_name, today, state, periods) => {
  const contract = {
    start_date: '2031-01-31T00:00:00.000Z',
    end_date: '2031-06-15T00:00:00.000Z',
    payment_terms: { lookup_id: 1, lookup_name },
    ...state,
  };
  const due = periodsDue(contract, new Date(`${today}T23:00:00Z`));
  expect(due.map(({ start, end }) => `${start.slice(5, 10)} ${end.slice(5, 10)}`)).toEqual(periods);
});

test('a contract from long ago catches up in steps, each of which takes a moment', () => {
  const contract = {
    start_date: '-020000-01-01T00:00:00.000Z',
    end_date: '2200-12-31T00:00:00.000Z',
    payment_terms: { lookup_id: 1, lookup_name: 'MONTHLY' },
  };
  const now = new Date('2031-03-31T00:00:00Z');
  const first = periodsDue(contract, now, 60);
  expect([first.length, first.at(-1)]).toMatchObject([60, { number: 60, end: '-019996-12-31T00:00:00.000Z' }]);
  const resumed = periodsDue({ ...contract, resumed_on: '2031-02-10T00:00:00.000Z' }, now, 60);
  expect(resumed.map(({ start }) => start.slice(0, 10))).toEqual(['2031-02-01', '2031-03-01']);
});
