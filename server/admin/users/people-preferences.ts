import { DEFAULT_LANGUAGE, LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { UserPreferences } from '../../../domain/admin/users/preferences.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

type Member = Pick<UserProfile, 'enterprise' | 'preferences' | 'user_id'>;

/** Only a language of the app: preferences may name any. */
export const languageIn = (preferences: UserPreferences | undefined): string | undefined =>
  LANGUAGES.find(({ language_code }) => language_code === preferences?.default_language?.language_code)?.language_code;

/** The language that each person reads the app in: their own choice, else that of their enterprise. */
export async function languagesOf({ records }: Work, people: readonly Member[]): Promise<(one: Member) => string> {
  const others = people.filter((one) => !languageIn(one.preferences));
  if (!others.length) return (one) => languageIn(one.preferences)!;
  const accountIds = [...new Set(others.map(accountIdOf))];
  const enterpriseIds = [...new Set(others.map((one) => one.enterprise.enterprise_id))];
  const accounts = await records.find(userAccount, { path: '_id', is: accountIds });
  const homes = await records.find(enterprise, { path: '_id', is: enterpriseIds });
  const byAccount = new Map(accounts.map((one) => [one._id, languageIn(one.preferences)]));
  const byEnterprise = new Map(homes.map((one) => [one._id, languageIn(one.preferences)]));
  return (one) =>
    languageIn(one.preferences) ??
    byAccount.get(accountIdOf(one)) ??
    byEnterprise.get(one.enterprise.enterprise_id) ??
    DEFAULT_LANGUAGE;
}
