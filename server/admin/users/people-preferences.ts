import { DEFAULT_LANGUAGE, LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { UserPreferences } from '../../../domain/admin/users/preferences.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { type UserProfile, userProfile } from '../../../domain/admin/users/user-profile.ts';
import { offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

type Member = Pick<UserProfile, 'enterprise' | 'preferences' | 'user_id'>;

/** Only a language of the app: preferences may name any. */
export const languageIn = (preferences: UserPreferences | undefined): string | undefined =>
  LANGUAGES.find(({ language_code }) => language_code === preferences?.default_language?.language_code)?.language_code;

/** What each person has chosen in one of the preferences, else what their enterprise has. */
async function preferredBy<T>(
  { records }: Work,
  people: readonly Member[],
  chosenIn: (preferences: UserPreferences | undefined) => T | undefined,
): Promise<(one: Member) => T | undefined> {
  const others = people.filter((one) => chosenIn(one.preferences) === undefined);
  if (!others.length) return (one) => chosenIn(one.preferences);
  const accountIds = [...new Set(others.map(accountIdOf))];
  const enterpriseIds = [...new Set(others.map((one) => one.enterprise.enterprise_id))];
  const accounts = await records.find(userAccount, { path: '_id', is: accountIds });
  const homes = await records.find(enterprise, { path: '_id', is: enterpriseIds });
  const byAccount = new Map(accounts.map((one) => [one._id, chosenIn(one.preferences)]));
  const byEnterprise = new Map(homes.map((one) => [one._id, chosenIn(one.preferences)]));
  return (one) =>
    chosenIn(one.preferences) ?? byAccount.get(accountIdOf(one)) ?? byEnterprise.get(one.enterprise.enterprise_id);
}

/** The language that each person reads the app in. */
export async function languagesOf(work: Work, people: readonly Member[]): Promise<(one: Member) => string> {
  const languageOf = await preferredBy(work, people, languageIn);
  return (one) => languageOf(one) ?? DEFAULT_LANGUAGE;
}

export async function languageOfCaller(work: Work): Promise<string> {
  const caller = await work.records.get(userProfile, work.caller.profileId);
  return caller ? (await languagesOf(work, [caller]))(caller) : DEFAULT_LANGUAGE;
}

/** The minutes that each person's time zone is ahead of UTC, where one has been chosen. */
export async function offsetsOf(work: Work, people: readonly Member[]): Promise<(one: Member) => number | undefined> {
  const zoneOf = await preferredBy(work, people, (preferences) => preferences?.default_timezone?.lookup_id);
  const ids = [...new Set(people.flatMap((one) => zoneOf(one) ?? []))];
  const zones = new Map((await work.records.find(lookupCode, { path: '_id', is: ids })).map((one) => [one._id, one]));
  return (one) => {
    const zone = zones.get(zoneOf(one) ?? NaN);
    return zone && offsetMinutes(offsetText(zone.description));
  };
}
