import { expect, test } from 'vitest';
import { fingerprint } from '../../engine/session/secrets.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

test('codes that an earlier version has sent still work, and a new recovery code does not end a first one', async () => {
  const settings = await newSettings();
  const earlier = await startServer(settings);
  const { database } = earlier.server;
  await database.query(
    `insert into one_time_codes select 'password code', hash, id, now() + make_interval(mins => minutes)
     from unnest($1::text[], $2::int[], $3::int[]) as sent(hash, id, minutes)`,
    [
      [fingerprint('WELCOME2'), fingerprint('FORGOT22')],
      [1, 2],
      [600, 9],
    ],
  );
  await database.query("delete from sown where name = 'keyed hashes of codes'");
  await earlier.close();

  const { server, address, close } = await startServer(settings);
  const stored = await server.database.query<{ purpose: string; code_hash: string }>(
    'select purpose, code_hash from one_time_codes order by subject_id',
  );
  expect(stored.map(({ purpose }) => purpose)).toEqual(['first code', 'password code']);
  expect(stored.map(({ code_hash }) => code_hash)).not.toContain(fingerprint('WELCOME2'));
  for (const [login_key, _id] of [
    ['WELCOME2', 1],
    ['FORGOT22', 2],
  ] as const)
    expect(await new Visitor(address).ask('PATCH', 'users?action=OtpValidation', { login_key })).toMatchObject({
      status: 200,
      body: { _id },
    });
  await close();
});
