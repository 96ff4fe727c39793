import { afterAll, expect, test } from 'vitest';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { Queryable } from '../database/database.ts';
import { startServer } from '../start-server.ts';
import { newSettings } from '../testing/first-data.ts';
import type { Work } from '../work.ts';
import { fingerprint } from './secrets.ts';
import { isActive } from './sessions.ts';

const running = await startServer(await newSettings());
const { server } = running;
afterAll(() => running.close());
const { sessions, database, itself } = server;
const change = <T>(run: (work: Work) => Promise<T>) => server.write(itself, run);
const member = (await server.read(itself, ({ records }) =>
  records.first(userProfile, { path: 'user_account', is: 'ridge.member' }),
))!;
const signIn = () => change(({ tx, now }) => sessions.open(tx, member._id, 1, now));

/** A slow database: it hands out what it has read when it is told to. */
function slowly() {
  const statements: string[] = [];
  const { promise, resolve: go } = Promise.withResolvers<void>();
  const query: Queryable['query'] = async (sql, values) => {
    statements.push(sql);
    const rows = await database.query(sql, values);
    await promise;
    return rows as never;
  };
  return { db: { query }, statements, go };
}

test('the parallel requests of a page load their caller once', async () => {
  const token = await signIn();
  const { db, statements, go } = slowly();
  const callers = Promise.all(Array.from({ length: 12 }, () => sessions.caller(db, token, new Date())));
  go();
  expect(new Set(await callers).size).toBe(1);
  expect(statements.filter((one) => one.includes("collection = 'userprofiles' and id"))).toHaveLength(1);
});

test.each([
  [
    'whose session has ended meanwhile',
    (work: Work, token: string) => sessions.close(work, fingerprint(token)),
    undefined,
  ],
  ['whose sessions have all ended meanwhile', (work: Work) => sessions.closeAllOf(work, [member._id]), undefined],
  [
    'whose role has changed meanwhile',
    ({ records }: Work) =>
      records.update(userProfile, member._id, { user_role: { ...member.user_role, lookup_name: 'ADMIN' } }),
    'ADMIN',
  ],
])('a caller %s is not known as before', async (_what, end, role) => {
  const token = await signIn();
  const { db, go } = slowly();
  const pending = sessions.caller(db, token, new Date());
  await change((work): Promise<unknown> => end(work, token));
  go();
  await pending;
  expect((await sessions.connected(database, token, new Date()))?.role).toBe(role);
});

test('who works in a child enterprise as an administrator of its parent leaves it with that role', async () => {
  const admin = (await server.read(itself, ({ records }) =>
    records.first(userProfile, { path: 'user_account', is: 'ridge.admin' }),
  ))!;
  const [there, home] = await change(({ tx, now }) =>
    Promise.all([2, 1].map((id) => sessions.open(tx, admin._id, id, now))),
  );
  const roles = () =>
    Promise.all([there!, home!].map(async (token) => (await sessions.caller(database, token, new Date()))?.role));
  expect(await roles()).toEqual(['ENTERPRISE_ADMIN', 'ENTERPRISE_ADMIN']);
  await change(({ records }) => records.update(userProfile, admin._id, { user_role: member.user_role }));
  expect(await roles()).toEqual([undefined, 'ENTERPRISE_END_USER']);
});

test("who only visits an enterprise keeps their own one's time zone", async () => {
  const { _id } = (await server.read(itself, ({ records }) =>
    records.first(userProfile, { path: 'user_account', is: 'super.admin' }),
  ))!;
  const callers = await Promise.all([0, 3].map((id) => sessions.actingAs(database, _id, id, new Date())));
  expect(callers.map((caller) => caller?.utcOffset)).toEqual([0, 0]);
});

test('an account lasts until its last day has ended everywhere on earth', () => {
  const begunAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
  expect([35, 37].map((hours) => isActive({ ...member, expiry_date: begunAgo(hours) }))).toEqual([true, false]);
});
