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
] as const)('entries of an option keep their own secrets when %s', ([, sent, expected]) => {
  const kept = keepSecrets(
    sent.map(([name, secret]) => ({ name, secret })),
    gateways,
    ['secret'],
    KEY,
  );
  expect(kept.map(({ secret }) => unseal(secret, KEY))).toEqual(expected);
});
