import { number, object, text, passedOn, type ValuesOf } from '../../../domain/records/fields.ts';
import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import {
  enterprise,
  isInactive,
  type AddressEntry,
  type Enterprise,
} from '../../../domain/admin/tenants/enterprise.ts';
import { isByInvitation } from '../../../domain/admin/tenants/guest-entry.ts';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { needsCode, userType, type UserType } from '../../../domain/admin/users/user-type.ts';
import { isEmpty } from '../../../domain/records/rules.ts';
import { badRequest, inactive, ruleBroken } from '../../engine/http/refusal.ts';
import { checkRecord } from '../../engine/records/check-record.ts';
import { cleanBody, isObject } from '../../engine/records/clean-body.ts';
import { action, type Action } from '../../engine/records/collection.ts';
import type { Stored } from '../../engine/records/records.ts';
import type { Work } from '../../engine/work.ts';
import { uiSettingsOf } from '../tenants/guest-entry.ts';
import { enterpriseOfCode } from '../tenants/referral-codes.ts';
import { refuseTakenName } from './account-names.ts';
import { mayWriteTo, sendFirstMail } from './account-mails.ts';
import { checkOffered } from './offered-type.ts';
import { addMember } from './members.ts';
import { firstCodes } from './password-recovery.ts';
import { languagesOf } from './people-preferences.ts';
import { Tries } from './tries.ts';

type Fields = Record<string, unknown>;

const ABOUT_THE_PERSON = [
  'user_account',
  'f_name',
  'm_name',
  'l_name',
  'nick_name',
  'email',
  'gender',
  'date_of_birth',
  'mobile_number',
  'mobile_number_country_code',
];
const ABOUT_THE_PROFILE = ['sports', 'height', 'weight'];
const SENT = {
  'registeredAs.user_type_id': number(),
  'enterprise.enterprise_id': number(),
  referral_code: text(),
  addressDetails: object(),
  ...passedOn([...ABOUT_THE_PERSON, ...ABOUT_THE_PROFILE]),
};
type Sent = ValuesOf<typeof SENT>;
const CODE_HOURS = 24;
const registrations = new Tries('registration', 300, 60);

const chosen = (body: Fields, names: readonly string[]) =>
  Object.fromEntries(names.flatMap((name) => (body[name] === undefined ? [] : [[name, body[name]]])));

async function placeFor(work: Work, type: UserType, values: Sent, ip: string): Promise<Stored<Enterprise>> {
  const role = type.user_role.lookup_name;
  const referral = { user_type_id: type._id, referral_code: values.referral_code };
  if (role === 'ENTERPRISE_END_USER' || (role === 'ENTERPRISE_EXTERNAL_USER' && needsCode(type)))
    return enterpriseOfCode(work, referral, ip);
  const named = values.enterprise?.enterprise_id;
  const home =
    role === 'ENTERPRISE_EXTERNAL_USER' && named !== undefined ? await work.records.get(enterprise, named) : undefined;
  if (!home) throw badRequest('Nobody can register like this');
  return isByInvitation(home, await uiSettingsOf(work, home._id))
    ? enterpriseOfCode(work, { ...referral, enterpriseId: named }, ip)
    : home;
}

function addressOf({ addressDetails }: Sent): AddressEntry[] {
  if (!isObject(addressDetails)) return [];
  const lines = chosen(addressDetails, ['address_line1', 'address_line2', 'country', 'state', 'city', 'ZIP']);
  if (Object.values(lines).every(isEmpty)) return [];
  return [{ address_label: 'Home', ...lines, primary: true } as unknown as AddressEntry];
}

/** Makes an account for a visitor, with a first password to be chosen by the code that goes to the person's mailbox. */
export const register: Action<UserAccount> = action({
  openTo: 'visitors',
  takes: SENT,
  async run({ work, values, ip }) {
    if (await registrations.spent(work.tx, ip, work.now))
      throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many registrations');
    // Refusals count too, since they reveal which names are taken.
    work.afterRefusal(() => registrations.add(work.server.database, ip, work.now));
    const type = await work.records.get(userType, values.registeredAs?.user_type_id ?? 0);
    if (!type) throw badRequest('As whom?');
    const home = await placeFor(work, type, values, ip);
    if (isInactive(home)) throw inactive();
    await checkOffered(work, type, home._id);

    const person = (await cleanBody(userAccount, chosen(values, ABOUT_THE_PERSON), [], true)) as Partial<UserAccount>;
    await checkRecord(userAccount, person, work);
    person.user_account = person.user_account!.trim();
    await refuseTakenName(work, person.user_account);
    const account = await work.records.insert(userAccount, person);
    const details = (await cleanBody(
      userProfile,
      chosen(values, ABOUT_THE_PROFILE),
      [],
      false,
    )) as Partial<UserProfile>;
    const profile = await addMember(work, account, home, type, { ...details, address: addressOf(values) }, true);
    if (!(await mayWriteTo(work, account.email, ip)))
      throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many mails');
    await registrations.add(work.tx, ip, work.now);
    const language = (await languagesOf(work, [profile]))(profile);
    const code = await firstCodes.issue(work, account._id, CODE_HOURS * 60);
    sendFirstMail(work, account, 'welcome', home.enterprise_name, language, code, CODE_HOURS);
    return { _id: account._id, enterprise_name: home.enterprise_name };
  },
});
