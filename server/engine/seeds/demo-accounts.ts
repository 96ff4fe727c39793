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
 * is kept, so it can be told only now; a start with a configured password sets it anew.
 */
export async function setDemoPassword(server: Server): Promise<DemoAccounts | undefined> {
  const accounts = await server.read(server.itself, (work) =>
    work.records.find(userAccount, { path: 'is_demo', is: true }),
  );
  const known = await server.database.query<{ user_id: number }>('select user_id::int as user_id from credentials');
  const withPassword = new Set(known.map((row) => row.user_id));
  const missing = accounts.some((account) => !withPassword.has(account._id));
  if (!accounts.length || (!server.settings.demoPassword && !missing)) return undefined;
  const password = server.settings.demoPassword ?? randomBytes(6).toString('base64url');
  const hash = await hashPassword(password);
  await server.database.transaction(async (tx) => {
    for (const account of accounts)
      await tx.query(
        'insert into credentials values ($1, $2) on conflict (user_id) do update set password_hash = excluded.password_hash',
        [account._id, hash],
      );
  });
  return { password, names: accounts.map((account) => account.user_account) };
}
