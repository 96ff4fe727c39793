import { text } from 'node:stream/consumers';
import { expect, test } from 'vitest';
import { listReply } from './list-text.ts';

test.for([
  [],
  [{ _id: 1 }],
  { rows: [], totalCount: 0 },
  { rows: [{ _id: 1 }, undefined, null], pages: 1 },
  { rows: [1] },
])('a list is written as JSON, also without rows: %j', async (reply) => {
  expect(JSON.parse(await text(listReply(reply)!))).toEqual(JSON.parse(JSON.stringify(reply)));
});
