import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { startTestServer } from '../testing/test-server.ts';
import type { Answer } from '../testing/visitor.ts';

const server = await startTestServer();
const [admin, bystander] = await Promise.all([server.signIn('ridge.admin'), server.signIn('harbour.employee')]);
const { _id: facility } = (await admin.list('facilities?limit=1')).rows[0]!;

/** Generous, for busy machines: without their limits, these requests take far longer. */
const LONGEST_WAIT = 2000;
const NESTED = '<div id=x>'.repeat(2000);
const languages = Array.from({ length: 12 }, (_, i) => ({
  language: { language_id: i, language_code: `l${i}`, language_name: `${i}` },
  display_name: `${i}`,
  notes: `${i}${NESTED}`,
}));

const cases: readonly [name: string, status: number, ask: () => Promise<Answer>][] = [
  [
    'nested markup in each of twelve languages',
    413,
    () => admin.ask('PUT', `facilities/${facility}`, { notes: NESTED, language_translations: languages }),
  ],
];

test.each(cases)('%s is answered with %i, and others are served meanwhile', async (_name, status, ask) => {
  let answered = false;
  const answer = ask().finally(() => (answered = true));
  let longest = 0;
  while (!answered) {
    const start = performance.now();
    await bystander.get('boats?limit=1');
    longest = Math.max(longest, performance.now() - start);
    await pause(20);
  }
  expect((await answer).status).toBe(status);
  expect(longest).toBeLessThan(LONGEST_WAIT);
});
