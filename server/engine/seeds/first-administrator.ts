import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { hasPasswordLength } from '../../../domain/admin/users/password-length.ts';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { cleanBody } from '../records/clean-body.ts';
import type { Server } from '../server.ts';
import { hashPassword } from '../session/secrets.ts';
import { accountIdOf } from '../session/sessions.ts';
import { StartRefused } from '../start-refused.ts';
import type { Work } from '../work.ts';

const ROLE = 'SUPER_ADMIN';

async function lookup({ records }: Work, type: string, name: string) {
  const code = await records.first(lookupCode, {
    all: [
      { path: 'lookupType.lookup_type_name', is: type },
      { path: 'lookup_name', is: name },
    ],
  });
  return { lookup_id: code!._id, lookup_name: name };
}

async function hasOwnAdministrator({ records }: Work): Promise<boolean> {
  const profiles = await records.find(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: 0 },
      { path: 'user_role.lookup_name', is: ROLE },
    ],
  });
  const accounts = await records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) });
  return accounts.some((account) => !account.is_demo);
}

/** Makes the platform's first administrator from the settings. Once there is one, these settings change nothing. */
export function addFirstAdministrator(server: Server): Promise<void> {
  const { administrator, demoContent } = server.settings;
  return server.write(server.itself, async (work) => {
    if ((demoContent && !administrator) || (await hasOwnAdministrator(work))) return;
    if (!administrator)
      throw new StartRefused('Nobody could sign in: name the first administrator in ADMIN_EMAIL and ADMIN_PASSWORD.');
    const { account: user_account, email, password } = administrator;
    if (!hasPasswordLength(password)) throw new StartRefused('ADMIN_PASSWORD is too short or too long.');
    const name = { f_name: 'Platform', l_name: 'Administrator' };
    const person = await cleanBody(userAccount, { user_account, email, ...name }, [], true).catch(() => {
      throw new StartRefused('ADMIN_EMAIL is no mail address, or ADMIN_ACCOUNT is too long.');
    });
    const sameName = ['user_account', 'user_alias_name'].map((path) => ({ path, is: user_account }));
    if (await work.records.first(userAccount, { any: sameName }))
      throw new StartRefused(`The account ${user_account} exists already: name another one in ADMIN_ACCOUNT.`);

    const account = await work.records.insert(userAccount, person as Partial<UserAccount>);
    await work.records.insert(userProfile, {
      enterprise: (await server.enterpriseNames()).get(0)!,
      user_id: account._id,
      user_account,
      user_role: await lookup(work, 'USER_ROLES', ROLE),
      user_types: [],
      display_name: `${name.f_name} ${name.l_name}`,
      ...name,
      status: await lookup(work, 'USER_STATUSES', 'ACTIVE'),
      is_enabled: true,
    });
    await work.tx.query('insert into credentials values ($1, $2)', [account._id, await hashPassword(password)]);
  });
}
