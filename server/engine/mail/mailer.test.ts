import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { FileStore } from '../files/file-store.ts';
import { settingsFrom } from '../settings.ts';
import { emptyDataFolder } from '../testing/first-data.ts';
import { startMailServer } from '../testing/mail-server.ts';
import { Mailer } from './mailer.ts';

const [folder, server] = await Promise.all([emptyDataFolder(), startMailServer(20)]);
afterAll(() => server.close());
const outbox = new FileStore(join(folder, 'outbox'));
const log: string[] = [];
const mailer = (env: NodeJS.ProcessEnv = { SMTP_URL: server.url }) =>
  new Mailer(settingsFrom(env), outbox, (_where, error) => log.push(String(error)));
const mailTo = (name: string | number) => ({ to: `${name}@example.org`, subject: 'Welcome', text: 'Your code' });
const filesIn = (place: string) => readdir(join(outbox.folder, place)).catch(() => []);

test('a hundred mails at once all arrive over a few connections', async () => {
  const sender = mailer();
  for (let i = 0; i < 100; i++) sender.post(mailTo(i), i % 2, 10);
  expect([sender.waitingOf(0), sender.waitingOf(1)]).toEqual([50, 50]);
  await expect.poll(() => sender.waitingOf(0) + sender.waitingOf(1)).toBe(0);
  expect(new Set(server.received).size).toBe(100);
  expect(server.mostConnections()).toBeLessThan(5);
  // Each mail's file goes just after the mail itself.
  await expect.poll(() => filesIn('waiting')).toEqual([]);
  sender.close();
});

test('whoever waits for one mail does not wait for the hundreds of somebody else', async () => {
  const sender = mailer();
  const before = server.received.length;
  for (let i = 0; i < 60; i++) sender.post(mailTo(`imported${i}`), 1, 10);
  sender.post(mailTo('code'), 2, 10);
  sender.post(mailTo('recovery'), 0, 10);
  await expect.poll(() => sender.waitingOf(0) + sender.waitingOf(1) + sender.waitingOf(2)).toBe(0);
  const places = ['code', 'recovery'].map((name) => server.received.indexOf(`${name}@example.org`) - before);
  expect(Math.min(...places)).toBeGreaterThanOrEqual(0);
  expect(Math.max(...places)).toBeLessThan(15);
  sender.close();
});

test('a mail that was not taken is tried again, also after a restart, but not once it is of no more use', async () => {
  server.refusal = '451 Later';
  const taken = server.received.length;
  const first = mailer();
  first.post(mailTo('patient'), 1, 10);
  first.post(mailTo('expired'), 1, 1 / 60_000);
  await expect.poll(() => log.join()).toContain('451 Later');
  await expect.poll(() => first.waitingOf(1)).toBe(1);
  first.close();

  // Nobody has asked for this one to be sent.
  const without = mailer({});
  without.post(mailTo('kept'), 1, 10);
  await expect.poll(async () => (await filesIn('')).filter((name) => name.endsWith('.eml')).length).toBe(2);
  const next = mailer();
  await next.start();
  await expect.poll(() => log.filter((line) => line.includes('451 Later')).length).toBe(2);
  server.refusal = '';
  await expect.poll(() => next.waitingOf(1)).toBe(0);
  expect(server.received.at(-1)).toBe('patient@example.org');
  expect(server.received).toHaveLength(taken + 1);
  next.close();
});

test('without a mail server, only the demo counts a mail as sent', async () => {
  await mailer({}).send(mailTo('visitor'));
  await expect(mailer({ DEMO_CONTENT: 'off' }).send(mailTo('parent'))).rejects.toThrow('SMTP_URL');
});
