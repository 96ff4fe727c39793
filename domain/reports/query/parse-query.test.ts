/*
 * Covers a script from its declaration to its faults: which names declaredNames finds, how a
 * report's parameters must match them, and where queryFault places an error. Places are compared
 * by their start only, so most of the wording after them can change freely.
 */
import { expect, test } from 'vitest';
import { faultsIn } from '../../records/rules.ts';
import { nextSequence } from '../parameters.ts';
import { reportDefinition } from '../report-definition.ts';
import { declaredNames } from './declared-names.ts';
import { queryFault } from './parse-query.ts';

// Only single quotes are removed, a trailing comma leaves an empty name, and the opening text must
// match down to its spaces. In the last row the second opening cuts the list off before any
// closing bracket.
test.each([
  [`const dynamicParams = ['a', 'b'];`, ['a', 'b']],
  [`const dynamicParams = ["a", 'b',];`, ['"a"', 'b', '']],
  [`const dynamicParams = [];`, ['']],
  [`const dynamicParams=['a'];`, []],
  [`const dynamicParams = ['a']; const dynamicParams = ['b'];`, ['a']],
  [`const dynamicParams = ['a' const dynamicParams = ['b'];`, ['a']],
])('%s declares %j', (script, names) => expect(declaredNames(script)).toEqual(names));

test('only enabled parameters must be declared, but no two may share a sequence', () => {
  const parameter = (parameter_name: string, param_display_sequence: number, is_enabled: boolean) => ({
    parameter_name,
    parameter_display_name: '',
    parameter_type: { lookup_id: 1, lookup_name: 'DATE' },
    param_display_sequence,
    is_enabled,
  });
  // The script declares only "a", and the first parameter is valid, so each fault comes from
  // `other`. The second part of the message key is enough to tell the faults apart.
  const fault = (other: ReturnType<typeof parameter>) =>
    faultsIn(
      reportDefinition,
      { report_query: `const dynamicParams = ['a'];`, parameters: [parameter('a', 1, true), other] },
      new Date(),
    ).map(({ text }) => text.split('.')[1]);
  expect([parameter('b', 2, false), parameter('b', 2, true), parameter('b', 1, false)].map(fault)).toEqual([
    [],
    ['VALID_PARAMETER_DEFINED_IS_MSSING_IN_QUERY'],
    ['VALID_PARAMETER_SEQUENCE_UNIQUENESS'],
  ]);
  expect([[], [parameter('a', 7, true), parameter('b', 2, true)]].map(nextSequence)).toEqual([1, 8]);
});

/**
 * Valid as it stands; `more` comes last and can replace the columns as well as add keys.
 */
const query = (more: object) => JSON.stringify({ tablename: 'boats', columns: { Name: 'name' }, ...more });

// The line and column count from the start of the whole script, declaration included. Alternatives
// count from 1, so the second one is any[2], and a sort key is named without its minus.
test.each([
  [`const dynamicParams = ['a'];\n{\n  "tablename": "boats"\n  "columns": []\n}`, 'line 4, column 3:'],
  [`const dynamicParams = ['a'];\nprocess.exit()`, 'query: not valid JSON'],
  [query({ where: {} }), 'where:'],
  [query({ columns: { Name: "name'; drop table records" } }), 'columns.Name:'],
  [query({ columns: { Name: 'name', All: { count: true } } }), 'columns.Name: must be a total'],
  [query({ columns: { All: { median: 'places' } } }), 'columns.All:'],
  [query({ sort: ['-Size'] }), 'sort.Size:'],
  [query({ match: { any: [{ name: 'a' }, { places: { over: 3 } }] } }), 'match.any[2].places:'],
  [query({ match: { places: { from: '$least' } } }), 'match.places.from: "least" is not in dynamicParams'],
  [query({ limit: 0 }), 'limit:'],
])('the fault of %s is placed at "%s"', (script, place) =>
  expect(queryFault(script)?.slice(0, place.length)).toBe(place),
);
