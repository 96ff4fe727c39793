import { expect, test } from 'vitest';
import { files, lines, list, lookup, object, person, text } from '../../../domain/records/fields.ts';
import { joinedValues } from './joined-changes.ts';

const specs = {
  name: text(),
  address: object(),
  'address.street': text(),
  'address.town': text(),
  kind: lookup('KINDS'),
  members: person({ many: true }),
  path: list(),
  photos: files('photos'),
  items: lines({ fields: { product: text(), price: text() } }),
};
const [kim, lee, mia] = [1, 2, 3].map((user_profile_id) => ({ user_profile_id }));
const [plan, map] = ['plan.pdf', 'map.pdf'].map((file_name) => ({ file_path: 'folder', file_name }));
const [oak, elm] = [
  { _id: 1, product: 'Oak', price: '5' },
  { _id: 2, product: 'Elm', price: '7' },
];

test.each([
  ['only one has changed it', 'name', 'A', 'A', 'B', 'B'],
  ['both have made the same of it', 'name', 'A', 'B', 'B', 'B'],
  ['nothing is entered as null', 'name', undefined, null, 'B', 'B'],
  ['both have changed it', 'name', 'A', 'B', 'C', 'B', ['name']],
  [
    'members of an object change by themselves',
    'address',
    { street: 'Elm', town: 'Kiel' },
    { street: 'Oak', town: 'Kiel' },
    { street: 'Elm', town: 'Ulm' },
    { street: 'Oak', town: 'Ulm' },
  ],
  ['a code is one value', 'kind', { lookup_id: 1 }, { lookup_id: 2 }, { lookup_id: 3 }, { lookup_id: 2 }, ['kind']],
  ['each adds a person, and one removes another', 'members', [kim], [lee], [kim, mia], [lee, mia]],
  ['the order of a list means something', 'path', [1, 2], [1, 2, 3], [0, 1, 2], [1, 2, 3], ['path']],
  ['a file that was added stays', 'photos', [plan], [plan, 'new'], [plan, map], [plan, 'new', map]],
  [
    'lines are changed, added and removed by both',
    'items',
    [oak, elm],
    [{ ...oak, price: '6' }, { product: 'Ash' }],
    [{ ...oak, product: 'Old oak' }, elm, { _id: 3, product: 'Fir' }],
    [{ _id: 1, product: 'Old oak', price: '6' }, { product: 'Ash' }, { _id: 3, product: 'Fir' }],
  ],
  [
    'both have changed the same of a line',
    'items',
    [oak],
    [{ ...oak, price: '6' }],
    [{ ...oak, price: '9' }],
    [{ ...oak, price: '6' }],
    ['items'],
  ],
  [
    'a line is gone that was changed here',
    'items',
    [oak],
    [{ ...oak, price: '6' }],
    [],
    [{ ...oak, price: '6' }],
    ['items'],
  ],
  ['a line was changed that is gone here', 'items', [oak], [], [{ ...oak, price: '6' }], [], ['items']],
])('%s', (_, name, before, own, others, joined, clashes = [] as string[]) => {
  const result = joinedValues(specs, { [name]: before }, { [name]: own }, { [name]: others });
  expect(result).toEqual({ value: { [name]: joined }, clashes });
});
