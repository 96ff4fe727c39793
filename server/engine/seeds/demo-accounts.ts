import { randomBytes } from 'node:crypto';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { Server } from '../server.ts';
import { hashPassword } from '../session/secrets.ts';

export interface DemoAccounts {
  readonly password: string;
  readonly names: readonly string[];
}

/**
 * All demo accounts share one password: the configured one, else one made at random at the first start. Only its hash
 * is kept, so it can be told only now; a start with a configured password sets it anew. Accounts that a newer version
 * brings get the password that most others have.
 */
export async function setDemoPassword(server: Server): Promise<DemoAccounts | undefined> {
  const accounts = await server.read(server.itself, (work) =>
    work.records.find(userAccount, { path: 'is_demo', is: true }),
  );
  const known = await server.database.query<{ user_id: number; password_hash: string }>(
    'select user_id::int as user_id, password_hash from credentials',
  );
  const hashes = new Map(known.map((row) => [row.user_id, row.password_hash]));
  const missing = accounts.filter((account) => !hashes.has(account._id));
  const { demoPassword } = server.settings;
  if (!accounts.length || (!demoPassword && !missing.length)) return undefined;

  const inUse = accounts.flatMap((account) => hashes.get(account._id) ?? []);
  const [shared] = [...Map.groupBy(inUse, (hash) => hash).values()].sort((a, b) => b.length - a.length)[0] ?? [];
  const kept = demoPassword ? undefined : shared;
  const password = demoPassword ?? randomBytes(6).toString('base64url');
  const hash = kept ?? (await hashPassword(password));
  await server.database.transaction(async (tx) => {
    for (const account of kept ? missing : accounts)
      await tx.query(
        'insert into credentials values ($1, $2) on conflict (user_id) do update set password_hash = excluded.password_hash',
        [account._id, hash],
      );
  });
  return kept ? undefined : { password, names: accounts.map((account) => account.user_account) };
}
