import { expect, test } from 'vitest';
import { callTokenExpiry } from './call-token-expiry.ts';

test.for<[hours: string | undefined, expiry: string]>([
  [undefined, '20-Dec-2026 16:45'],
  ['', '20-Dec-2026 16:45'],
  ['soon', '20-Dec-2026 16:45'],
  ['0', '20-Dec-2026 16:45'],
  ['11', '19-Dec-2026 16:45'],
  ['12', '20-Dec-2026 16:45'],
  ['36', '21-Dec-2026 16:45'],
  ['35.9 hours', '20-Dec-2026 16:45'],
  ['336', '02-Jan-2027 16:45'],
])('with a cool-off period of %s hours a call token is old at %s', ([hours, expiry]) => {
  expect(callTokenExpiry(new Date(2026, 11, 19, 16, 45), hours)).toBe(expiry);
});
