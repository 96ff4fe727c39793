import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { accountIdOf } from '../session/sessions.ts';
import type { Visitor } from './visitor.ts';

const FAN = 'ENTERPRISE_EXTERNAL_USER';

/** Takes a demo account into a further enterprise, as a fan unless the role says otherwise. */
export async function admit(visitor: Visitor, account: string, enterprise_id: number, role = FAN): Promise<void> {
  const codes = await visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
  const user_role = codes['USER_ROLES']!.find(({ lookup_name }) => lookup_name === role);
  const [own] = (await (await visitor.signIn(account, 'secret')).list<UserProfile>('userprofiles?type=list')).rows;
  const { f_name, l_name } = own!;
  const person = { user_id: accountIdOf(own!), user_account: account, f_name, l_name, email: 'new@example.org' };
  const platform = await visitor.signIn('super.admin', 'secret');
  await platform.post('userprofiles', { ...person, user_role, enterprise: { enterprise_id } });
}
