import { expect, test } from 'vitest';
import { errorText, GENERAL_WARNING } from './error-text.ts';

const reason = (text: string) => ({ line: 'COMMON_STATUS_CODES.REASON', values: { reason: text } });

test.for([
  [
    'a rule with a value',
    { status: 409, error: { code: '2023', message: 'The name &&Alpha&& is too short' } },
    {
      line: 'VALIDATION_MESSAGES.2023',
      value: 'Alpha',
      otherwise: reason('The name Alpha is too short.'),
    },
  ],
  ['a rule without one', { status: 409, error: { code: '2023' } }, { line: 'VALIDATION_MESSAGES.2023', value: '0' }],
  ['a double', { status: 409, error: { message: 'The record exists already' } }, { line: 'COMMON_STATUS_CODES.409' }],
  [
    'a fault of a field',
    { status: 400, error: { message: 'Missing: name', text: 'NEEDED', field: 'name' } },
    { line: 'NEEDED', field: 'name' },
  ],
  [
    'a reason of the server',
    { status: 400, error: { message: 'The facility takes no events' } },
    reason('The facility takes no events.'),
  ],
  ['a record in use', { status: 412 }, { line: 'COMMON_STATUS_CODES.412' }],
  ['too large a file', { status: 413 }, { line: 'COMMON_STATUS_CODES.413' }],
  ['a lost record', { status: 404, error: { message: 'Not found' } }, { warning: 'COMMON_STATUS_CODES.404' }],
  ['a fault of the server', { status: 500 }, { line: 'COMMON_STATUS_CODES.500' }],
  ['a server that is away behind its proxy', { status: 503, error: null }, { line: 'COMMON_STATUS_CODES.500' }],
  ['a server that waits', { status: 503, error: { message: 'Try again soon' } }, reason('Try again soon.')],
  ['an ended session', { status: 401 }, {}],
  ['no connection', { status: 0 }, { line: 'COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED' }],
  ['anything else', { status: 403, error: { message: 'Not allowed' } }, { line: GENERAL_WARNING }],
] as const)('%s is told in its own way', ([, refusal, expected]) => expect(errorText(refusal)).toEqual(expected));
