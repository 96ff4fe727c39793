import { expect, test } from 'vitest';
import { errorText, GENERAL_WARNING } from './error-text.ts';

test.for([
  [
    'a rule with a value',
    { status: 409, error: { code: '2023', message: 'The name &&Alpha&& is too short' } },
    { line: 'VALIDATION_MESSAGES.2023', value: 'Alpha' },
  ],
  [
    'a rule without one',
    { status: 409, error: { code: '2023', message: 'Too short' } },
    { line: 'VALIDATION_MESSAGES.2023', value: '0' },
  ],
  ['a double', { status: 409, error: {} }, { line: 'COMMON_STATUS_CODES.409' }],
  ['a record in use', { status: 412 }, { line: 'COMMON_STATUS_CODES.412' }],
  ['too large a file', { status: 413 }, { line: 'COMMON_STATUS_CODES.413' }],
  ['a lost record', { status: 404 }, { warning: 'COMMON_STATUS_CODES.404' }],
  ['a fault of the server', { status: 500 }, {}],
  ['no connection', { status: 0 }, { line: 'COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED' }],
  ['anything else', { status: 403 }, { warning: GENERAL_WARNING }],
] as const)('%s is told in its own way', ([, refusal, expected]) => expect(errorText(refusal)).toEqual(expected));
