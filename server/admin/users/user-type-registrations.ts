/*
 * Lets people ask for a user type and lets others decide on it. `ask` checks a new request and
 * fills it in from the account, the profile and the type; `grant` runs on approval and carries the
 * type, sports and measures over to the profile. Two hooks complete records that are read:
 * `addRoles` supplies the role for the rules, and `expand` replaces bare ids with details of the
 * person. The page for the decisions is declared at the end.
 */
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import {
  userTypeRegistration,
  type ShownUserTypeRegistration,
  type UserTypeRegistration,
} from '../../../domain/admin/users/user-type-registration.ts';
import { badRequest, duplicate, notValid } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import type { BeforeWrite, Present } from '../../engine/records/hooks.ts';
import { changeAndTell } from '../../engine/records/tell-others.ts';
import type { Work } from '../../engine/work.ts';
import { enterpriseOfCode } from '../tenants/referral-codes.ts';
import { checkOffered } from './offered-type.ts';
import { checkGivenStanding } from './rights/rights-limits.ts';
import { requestOf } from './user-type-request.ts';

/**
 * Compares as numbers, since the id on a held type may be stored in another form; `typeId` has to
 * be a number already.
 */
const holds = ({ user_types = [] }: UserProfile, typeId: number) =>
  user_types.some((held) => Number(held.user_type_id) === typeId);

/** People ask for themselves, for one type of their own role at a time. */
async function ask({ draft, work }: BeforeWrite<UserTypeRegistration>): Promise<void> {
  const { profileId, userId, enterprise } = work.caller;
  // Locked, so that of two requests sent at once the second sees the first.
  const profile = (await work.records.hold(userProfile, profileId))!;
  const type = (await work.records.get(userType, draft.user_type_id!))!;
  // A type of another role is refused as an invalid field, before anything is looked up about the
  // offer or the code.
  if (type.user_role.lookup_name !== profile.user_role.lookup_name) throw notValid('user_type_id');
  await checkOffered(work, type, enterprise.enterprise_id);
  // Looks for an open request of any type, not just this one, which keeps it to one at a time.
  const pending = await work.records.first(userTypeRegistration, {
    all: [
      { path: 'user_profile_id', is: profileId },
      { path: 'status', is: 'REQUESTED' },
    ],
  });
  // An open request and a type already held give the same refusal.
  if (pending || holds(profile, type._id)) throw duplicate();
  // The referral code shows that the enterprise invited the request.
  await enterpriseOfCode(
    work,
    { user_type_id: type._id, referral_code: draft.referral_code, enterpriseId: enterprise.enterprise_id },
    `user ${userId}`,
  );
  const account = (await work.records.get(userAccount, userId))!;
  // The fields from `requestOf` replace what the draft brought, and the two named here are laid
  // over both.
  Object.assign(draft, requestOf(account, profile, type), {
    // Pasted codes may bring blanks along.
    referral_code: draft.referral_code!.trim(),
    start_datetime: work.now.toISOString(),
  });
}

/** The person holds the type from now on, and plays the sports that the request names. */
async function grant(request: UserTypeRegistration, work: Work): Promise<void> {
  const { records } = work;
  // Held, because the lists below are built from what is read here: a change in between would be
  // overwritten.
  const profile = await records.hold(userProfile, request.user_profile_id);
  if (!profile) throw badRequest('The person has no profile here', { text: 'REFUSALS.NO_PROFILE_HERE' });
  const { user_type_id, user_type_name, user_type_display_name, sports = [], height, weight } = request;
  const { user_types = [], sports: played = [] } = profile;
  // If the type was given in the meantime, nothing is added and the approval still goes through,
  // so no type appears twice.
  const added = holds(profile, user_type_id) ? [] : [{ user_type_id, user_type_name, user_type_display_name }];
  const given = { ...profile, user_types: [...user_types, ...added] };
  // Compares the profile as it would become with the profile as it is, and has to pass before
  // anything is written.
  await checkGivenStanding(work, profile.enterprise.enterprise_id, given, profile);
  // A measure missing from the request keeps the profile's value. Sports are merged by id: 4 and 7
  // played with 7 and 9 asked for give 4, 7 and 9.
  await changeAndTell(work, userProfile, profile, {
    user_types: given.user_types,
    height: height ?? profile.height,
    weight: weight ?? profile.weight,
    sports: [...played, ...sports.filter(({ sport_id }) => !played.some((one) => Number(one.sport_id) === sport_id))],
  });
}

const profilesOf = (requests: readonly UserTypeRegistration[], { records }: Work) =>
  records.find(userProfile, { path: '_id', is: requests.map((one) => one.user_profile_id) });

/**
 * The request stores no more than the profile's id here, so the role is looked up with one query
 * for all the records. Without a profile it stays undefined.
 */
async function addRoles({ records: requests, work }: Present<UserTypeRegistration>): Promise<void> {
  const roles = new Map((await profilesOf(requests, work)).map(({ _id, user_role }) => [_id, user_role]));
  for (const request of requests) request.user_role = roles.get(request.user_profile_id);
}

/** Only what a decision needs of the profile and the account. */
async function expand({ records: requests, work }: Present<UserTypeRegistration>): Promise<void> {
  const [profiles, { records }] = [await profilesOf(requests, work), work];
  const accounts = await records.find(userAccount, { path: '_id', is: requests.map((one) => one.user_id) });
  const people = new Map(profiles.map((profile) => [profile._id, profile]));
  const births = new Map(accounts.map(({ _id, date_of_birth }) => [_id, date_of_birth]));
  // The ids are read before they are replaced by objects, so this must run once per record. Where
  // the profile or account is not found, the object keeps its id and the other fields are
  // undefined.
  for (const request of requests) {
    const { f_name, l_name, display_name, sports } = people.get(request.user_profile_id) ?? {};
    Object.assign(request, {
      user_profile_id: { _id: request.user_profile_id, f_name, l_name, display_name, sports },
      user_id: { _id: request.user_id, date_of_birth: births.get(request.user_id) },
    } satisfies Partial<ShownUserTypeRegistration>);
  }
}

export default [
  collection(userTypeRegistration, {
    access: {
      read: 'own',
      // Requests can be made in the enterprise that the caller is currently in, and in no other.
      create: ({ work: { caller }, enterpriseId }) => enterpriseId === caller.enterprise.enterprise_id,
      change: 'nobody',
      fields: ['user_type_id', 'referral_code', 'sports', 'height', 'weight'],
    },
    sort: 'start_datetime$-1',
    follows: [userProfile],
    beforeWrite: ask,
    onTransition: { approve: ({ work, before: request }) => grant(request, work) },
    forRules: addRoles,
    present: expand,
  }),
  page('USERTYPE_REGISTRATION_APPROVALS', {
    names: {
      en: 'User type registrations',
      hd: 'उपयोगकर्ता प्रकार के पंजीकरण',
      sp: 'Inscripciones por tipo',
      te: 'వినియోగదారు రకాల నమోదులు',
    },
    application: 'CORE_FEATURES_MANAGER',
    route: '/usertyperegistrationapprovals/usertyperegistrationapprovals',
    tables: ['userrolesandtypeshistory'],
    searchFields: ['user_profile_id', 'email', 'user_type_id', 'sports', 'createdAt'],
    access: { admin: ['VIEW', 'ATHLETE_APPROVE', 'COACH_APPROVE', 'REJECT', 'DELETE', 'FILTERS'] },
    places: [{ menu: 'ADMIN', icon: 'user-check', order: 150 }],
  }),
];
