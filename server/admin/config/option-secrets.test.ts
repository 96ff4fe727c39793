/*
 * Checks which stored secret each entry of a list ends up with when keepSecrets receives a new
 * version of that list. One list is sealed at the start and shared by the tests; each sends back a
 * changed copy and unseals the result, so that plain texts are compared.
 */
import { expect, test } from 'vitest';
import { unseal } from '../../engine/session/secrets.ts';
import { keepSecrets } from './option-secrets.ts';

const KEY = 'a key';
const gateways = keepSecrets(
  [
    { name: 'Till', secret: 'one' },
    { name: 'Bank', secret: 'two' },
  ],
  [],
  ['secret'],
  KEY,
);

test.for([
  [
    'nothing changes',
    [
      ['Till', 'set'],
      ['Bank', 'set'],
    ],
    ['one', 'two'],
  ],
  ['the first is removed', [['Bank', 'set']], ['two']],
  [
    'one is renamed',
    [
      ['Shop', 'set'],
      ['Bank', ''],
    ],
    ['one', 'two'],
  ],
  [
    'one is added and one gets a new secret',
    [
      ['Till', 'set'],
      ['Bank', 'new'],
      ['Post', 'three'],
    ],
    ['one', 'new', 'three'],
  ],
] as const)('entries without ids keep their own secrets when %s', ([, sent, expected]) => {
  // The stored entries are passed without their entry_id, so matching goes by content and then by
  // place. 'Shop' equals no stored content and takes the secret at place 0, which is allowed
  // because the list did not get shorter.
  const kept = keepSecrets(
    sent.map(([name, secret]) => ({ name, secret })),
    gateways.map(({ name, secret }) => ({ name, secret })),
    ['secret'],
    KEY,
  );
  expect(kept.map(({ secret }) => unseal(secret, KEY))).toEqual(expected);
});

test('an entry keeps its secret by its id, and a new one in its place inherits none', () => {
  const sent = [
    { name: 'Post', secret: '' },
    { ...gateways[1]!, name: 'Renamed', secret: 'set' },
  ];
  // Both orders are tried: 'Post' meets a stored entry at its place either way, but that one has
  // an id and so lends nothing.
  const secretsOf = (entries: typeof sent) =>
    keepSecrets(entries, gateways, ['secret'], KEY).map(({ secret }) => unseal(secret, KEY));
  expect([secretsOf(sent), secretsOf(sent.toReversed())]).toEqual([
    ['', 'two'],
    ['two', ''],
  ]);
});
