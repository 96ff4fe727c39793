/*
 * Runs the plug-in wrapper against a fake bridge that logs every call as service, action and
 * arguments, then compares the log and the callbacks' answers with what is expected.
 */
import { expect, test, vi } from 'vitest';

const calls: unknown[] = [];
vi.mock('@capacitor/core', () => ({
  registerPlugin: (service: string) =>
    new Proxy(
      {},
      {
        get: (_plugin, action) => async (call: { args: unknown[] }) => {
          calls.push([service, action, ...call.args]);
          // One action rejects, so that the failure callback is exercised too.
          if (action === 'getBLEBP') throw new Error('No cuff');
          return { value: 72 };
        },
      },
    ),
}));
const { heartbeat } = await import('./heartbeat.ts');

test('what is missing, zero or empty goes over the bridge as its default', async () => {
  const answers: unknown[] = [];
  const [done, failed] = [(value: unknown) => answers.push(value), (error: unknown) => answers.push(String(error))];
  heartbeat.take({}, done, failed);
  // Zero seconds count as missing and become 10, while the given 15 stays.
  heartbeat.take({ seconds: 0, fps: 15 }, done, failed);
  heartbeat.connBLE({}, done, failed);
  heartbeat.disconnBLE({ address: 'AA' }, done, failed);
  heartbeat.getBLEBP({ address: 'AA' }, done, failed);
  // Answers arrive in promise callbacks, after the calls above have returned.
  await vi.waitFor(() => expect(answers).toEqual([72, 72, 72, 72, 'Error: No cuff']));
  expect(calls).toEqual([
    ['HeartBeat', 'take', 10, 30],
    ['HeartBeat', 'take', 10, 15],
    ['HeartBeatBLE', 'connBLE', 'NA'],
    ['HeartBeatBLE', 'disconnBLE', 'AA'],
    ['HeartBeatBLE', 'getBLEBP'],
  ]);
});
