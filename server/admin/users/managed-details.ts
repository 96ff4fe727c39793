import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { mayGiveRole, maySetExpiry } from '../../../domain/admin/users/managing-people.ts';
import { LONGEST_SCRIPT, type ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { NOT_VALID } from '../../../domain/records/rules.ts';
import { notAllowed, notValid, Refusal } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import type { Draft } from '../../engine/records/collection.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import { membershipIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { knownSports } from './own-details.ts';
import { checkGivenStanding } from './rights/rights-limits.ts';
import { typeIdsOf } from './user-type-history.ts';

export type Sent = Draft<ManagedProfile>;

/** What administrators write as it comes, once its kind is checked. */
const PLAIN: readonly (keyof Sent)[] = [
  'f_name',
  'l_name',
  'display_name',
  'alternative_phone',
  'alternative_email',
  'alternative_user_image_path',
  'alternative_user_image_name',
  'preferences',
  'default_view',
  'sync_calendar',
  'country',
  'address',
  'height',
  'weight',
  'activity_goals',
];
const MOST_SCRIPTS = 30;

/** The stored code of the id that was sent: rights hang on these names, so a body's own name counts for nothing. */
async function storedRole(work: Work, id: unknown): Promise<LookupRef> {
  const code = Number.isSafeInteger(Number(id)) ? await work.records.get(lookupCode, Number(id)) : undefined;
  if (code?.lookupType.lookup_type_name !== 'USER_ROLES') throw notValid('user_role');
  return { lookup_id: code._id, lookup_name: code.lookup_name };
}

export const sentAttributes = (sent: Sent): unknown[] =>
  [sent.userAttributes, sent.newUserAttributes, sent.userTypeAttributes, sent.newUserTypeAttributes].flatMap(
    (list) => list ?? [],
  );

/** Puts the checked fields in the place of all that was sent. */
export function replaceDraft(draft: Sent, checked: Sent): void {
  for (const name of Object.keys(draft) as (keyof Sent)[]) delete draft[name];
  Object.assign(draft, checked);
}

/** A type that the person holds may stay after it was disabled. */
async function typesOf(sent: readonly unknown[], role: string, enterpriseId: number, work: Work, before?: Sent) {
  const offered = await sharedRecords(work.records, userType, enterpriseId, [
    { path: 'user_role.lookup_name', is: role },
  ]);
  const kept = before?.user_role?.lookup_name === role ? (before.user_types ?? []) : [];
  const ids = new Set(sent.map((entry) => (isObject(entry) ? Number(entry['user_type_id'] ?? entry['_id']) : NaN)));
  return [...ids].map((id) => {
    const type = offered.find(({ _id }) => _id === id) ?? kept.find(({ user_type_id }) => user_type_id === id);
    if (!type) throw new Refusal(400, `Not a user type of the role ${role}`, { text: NOT_VALID, field: 'user_types' });
    const { user_type_name, user_type_display_name } = type;
    return { user_type_id: id, user_type_name, user_type_display_name };
  });
}

function scriptsOf(sent: object): Record<string, string> {
  const scripts = Object.entries(sent).filter(([, script]) => script);
  const isScript = ([name, script]: [string, unknown]) =>
    name.length <= 80 && typeof script === 'string' && script.length <= LONGEST_SCRIPT;
  if (scripts.length > MOST_SCRIPTS || !scripts.every(isScript)) throw notValid('social_medias');
  return Object.fromEntries(scripts);
}

/** The profile's own fields out of what an administrator has sent, for a new profile or for `before`. */
export async function managedDetails(sent: Sent, enterpriseId: number, work: Work, before?: ManagedProfile) {
  const { role } = membershipIn(work.caller, enterpriseId);
  const details: Sent = Object.fromEntries(PLAIN.filter((name) => name in sent).map((name) => [name, sent[name]]));
  if (sent.expiry_date && maySetExpiry(role)) details.expiry_date = sent.expiry_date;
  if ('sports' in sent) details.sports = await knownSports(sent.sports || [], work);
  if ('social_medias' in sent) details.social_medias = scriptsOf(sent.social_medias || {});

  const roleId = sent.user_role?.lookup_id ?? sent.user_roles?.role_type;
  if (roleId !== undefined && Number(roleId) !== before?.user_role.lookup_id) {
    details.user_role = await storedRole(work, roleId);
    if (!mayGiveRole(role, details.user_role.lookup_name)) throw notAllowed('This role cannot be given');
  }
  const held = (details.user_role ?? before?.user_role)!;
  // Types belong to a role, and end with it.
  if (details.user_role || 'user_types' in sent) {
    details.user_types = await typesOf(sent.user_types || [], held.lookup_name, enterpriseId, work, before);
    await checkGivenStanding(work, enterpriseId, { user_role: held, user_types: details.user_types }, before);
  }
  return details;
}

export const changesTypes = (details: Sent, before: ManagedProfile): boolean =>
  'user_types' in details && typeIdsOf(details).toSorted().join() !== typeIdsOf(before).toSorted().join();
