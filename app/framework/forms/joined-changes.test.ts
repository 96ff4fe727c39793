import { expect, test } from 'vitest';
import { contactList } from '../../../domain/records/contact-specs.ts';
import {
  amount,
  file,
  files,
  lines,
  list,
  lookup,
  number,
  object,
  person,
  text,
} from '../../../domain/records/fields.ts';
import { joinedValues } from './joined-changes.ts';

const specs = {
  name: text(),
  address: object(),
  'address.street': text(),
  'address.town': text(),
  kind: lookup('KINDS'),
  members: person({ many: true }),
  path: list(),
  sports: list({ isChoice: true }),
  tables: list({ isChoice: true }),
  attributes: list(),
  logo: file('logo', 'logo_name'),
  photos: files('photos'),
  items: lines({ fields: { product: text(), price: text() } }),
  contacts: contactList(),
  blocks: lines({ numbered: ['place'], fields: { title: text(), place: number() } }),
};
const [kim, lee, mia] = [1, 2, 3].map((user_profile_id) => ({ user_profile_id }));
const [plan, map] = ['plan.pdf', 'map.pdf'].map((file_name) => ({ file_path: 'folder', file_name }));
const [oak, elm] = [
  { _id: 1, product: 'Oak', price: '5' },
  { _id: 2, product: 'Elm', price: '7' },
];

const contact = (_id: number, primary = false) => ({ _id, fname: `Kim ${_id}`, primary, is_enabled: primary });

const size = { _id: 1, attribute_name: 'size', attribute_values: ['S'] };
const edit = (is_enabled: boolean) => ({ field: 'edit', is_enabled });
const note = (text: string) => ({ attribute_name: 'note', attribute_values: [text] });

test.each([
  ['only one has changed it', 'name', 'A', 'A', 'B', 'B'],
  ['both have made the same of it', 'name', 'A', 'B', 'B', 'B'],
  ['nothing is entered as null', 'name', undefined, null, 'B', 'B'],
  ['both have changed it', 'name', 'A', 'B', 'C', 'B', ['name']],
  [
    'members of an object change by themselves',
    'address',
    { address_id: 7, street: 'Elm', town: 'Kiel' },
    { address_id: 7, street: 'Oak', town: 'Kiel' },
    { address_id: 7, street: 'Elm', town: 'Ulm' },
    { address_id: 7, street: 'Oak', town: 'Ulm' },
  ],
  ['a code is one value', 'kind', { lookup_id: 1 }, { lookup_id: 2 }, { lookup_id: 3 }, { lookup_id: 2 }, ['kind']],
  ['each adds a person, and one removes another', 'members', [kim], [lee], [kim, mia], [lee, mia]],
  ['the order of a list means something', 'path', [1, 2], [1, 2, 3], [0, 1, 2], [1, 2, 3], ['path']],
  ['choices of both stay, and what either has dropped goes', 'sports', [1, 2], [2, 3, 5], [1, 2, 4, 5], [2, 3, 5, 4]],
  ['each has chosen another one at first', 'sports', null, [1], [2], [1, 2]],
  [
    'choices without an id are known by what they hold',
    'tables',
    [{ name: 'posts' }],
    [{ name: 'posts' }, { name: 'groups' }, { name: 'events' }],
    [{ name: 'polls' }, { name: 'groups' }],
    [{ name: 'groups' }, { name: 'events' }, { name: 'polls' }],
  ],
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
    ['items.0.price'],
  ],
  [
    'a line is gone that was changed here',
    'items',
    [oak],
    [{ ...oak, price: '6' }],
    [],
    [{ ...oak, price: '6' }],
    ['items.0'],
  ],
  [
    'each makes another contact the primary one',
    'contacts',
    [contact(1, true), contact(2), contact(3)],
    [contact(1), contact(2, true), contact(3)],
    [contact(1), contact(2), contact(3, true)],
    [contact(1), contact(2, true), contact(3)],
    ['contacts.2.primary'],
  ],
  [
    'a contact is removed that another one has replaced as the primary one',
    'contacts',
    [contact(1, true), contact(2)],
    [contact(2)],
    [contact(1), contact(2, true)],
    [contact(2, true)],
  ],
  [
    'each adds a block with the next number, to blocks that had no ids yet',
    'blocks',
    [
      { title: 'A', place: 1 },
      { title: 'B', place: 2 },
    ],
    [
      { title: 'A', place: 1 },
      { title: 'Bee', place: 2 },
      { title: 'Own', place: 3 },
    ],
    [
      { _id: 1, title: 'A!', place: 1 },
      { _id: 2, title: 'B', place: 2 },
      { _id: 3, title: 'Other', place: 3 },
    ],
    [
      { _id: 1, title: 'A!', place: 1 },
      { _id: 2, title: 'Bee', place: 2 },
      { title: 'Own', place: 4 },
      { _id: 3, title: 'Other', place: 3 },
    ],
  ],
  [
    'what was stored, but not answered, is not added again',
    'items',
    [oak],
    [oak, { product: 'Ash' }],
    [oak, { _id: 4, product: 'Ash', added_by: kim }],
    [oak, { _id: 4, product: 'Ash', added_by: kim }],
  ],
  [
    'attributes are known by their names, as only some have an id',
    'attributes',
    [size, note('')],
    [{ ...size, attribute_values: ['M'] }, note('')],
    [size, { ...note('Fragile'), _id: 2 }],
    [
      { ...size, attribute_values: ['M'] },
      { ...note('Fragile'), _id: 2 },
    ],
  ],
  [
    'an attribute with several values is a choice, another one is not',
    'attributes',
    [size, { attribute_name: 'languages', attribute_values: ['Hindi'] }],
    [
      { ...size, attribute_values: ['M'] },
      { attribute_name: 'languages', attribute_values: ['Hindi', 'Telugu'] },
    ],
    [
      { ...size, attribute_values: ['L'] },
      { attribute_name: 'languages', attribute_values: ['Spanish'] },
    ],
    [
      { ...size, attribute_values: ['M'] },
      { attribute_name: 'languages', attribute_values: ['Telugu', 'Spanish'] },
    ],
    ['attributes.0.attribute_values'],
  ],
  [
    'settings without a declaration are joined by their names',
    'look',
    { a: 1, b: 1 },
    { a: 2, b: 1 },
    { a: 1, b: 2 },
    { a: 2, b: 2 },
  ],
  [
    'what names a record is one value',
    'owner',
    { owner_id: 1, town: 'Ulm' },
    { owner_id: 2, town: 'Ulm' },
    { owner_id: 3, town: 'Kiel' },
    { owner_id: 2, town: 'Ulm' },
    ['owner'],
  ],
  [
    'flags of the same rows are joined one by one',
    'rights',
    [{ page: 'POSTS', actions: [edit(false), edit(false)] }],
    [{ page: 'POSTS', actions: [edit(true), edit(false)] }],
    [{ page: 'POSTS', actions: [edit(false), edit(true)] }],
    [{ page: 'POSTS', actions: [edit(true), edit(true)] }],
  ],
  ['a line was changed that is gone here', 'items', [oak], [], [{ ...oak, price: '6' }], [], ['items']],
])('%s', (_, name, before, own, others, joined, clashes = [] as string[]) => {
  const result = joinedValues(specs, {
    before: { [name]: before },
    own: { [name]: own },
    others: { [name]: others },
  });
  expect(result).toEqual({ value: { [name]: joined }, clashes });
});

test('a total follows the lines that both have added, unless one of the two has overwritten it', () => {
  const priced = { items: specs.items, total: amount({ sums: 'items.price' }) };
  const [fir, ash] = [
    { _id: 3, product: 'Fir', price: '1' },
    { product: 'Ash', price: '1' },
  ];
  const versions = {
    before: { items: [oak], total: 5 },
    own: { items: [oak, ash], total: 6 },
    others: { items: [oak, fir], total: 6 },
  };
  const items = [oak, ash, fir];
  expect(joinedValues(priced, versions)).toEqual({ value: { items, total: 7 }, clashes: [] });
  const discounted = (version: 'own' | 'others') => ({ ...versions, [version]: { ...versions[version], total: 4 } });
  expect(joinedValues(priced, discounted('own'))).toEqual({ value: { items, total: 4 }, clashes: ['total'] });
  expect(joinedValues(priced, discounted('others'))).toEqual({ value: { items, total: 7 }, clashes: ['total'] });
});

test('two files that replace the same one are a clash, although all private files lie in one folder', () => {
  const before = { logo: 'files/7', logo_name: 'a.png' };
  const versions = {
    before,
    own: { ...before, logo: 'new' },
    others: { ...before, logo_name: 'b.png' },
  };
  expect(joinedValues(specs, versions).clashes).toEqual(['logo']);
  expect(joinedValues(specs, { ...versions, own: before })).toEqual({ value: versions.others, clashes: [] });
});

test('the translation of a block follows it to its new number', () => {
  const block = (block_id: number, title: string) => ({ block_id, title });
  const one = { _id: 1, ...block(1, 'A') };
  const versions = {
    before: { screens: [one], words: [] },
    own: { screens: [one, block(2, 'Own')], words: [block(2, 'Propio')] },
    others: { screens: [one, { _id: 2, ...block(2, 'Other') }], words: [{ _id: 3, ...block(2, 'Otro') }] },
  };
  const numbered = { screens: lines({ numbered: ['block_id'], fields: {} }), words: lines({ fields: {} }) };
  expect(joinedValues(numbered, versions).value).toEqual({
    screens: [one, block(3, 'Own'), { _id: 2, ...block(2, 'Other') }],
    words: [block(3, 'Propio'), { _id: 3, ...block(2, 'Otro') }],
  });
});
