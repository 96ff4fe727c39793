import { moduleSettings, type ModuleSettings } from '../../domain/admin/config/module-settings.ts';
import {
  type EnterpriseRegistration,
  enterpriseRegistration,
} from '../../domain/admin/tenants/enterprise-registration.ts';
import { type RoleRights, roleRights, roleRightsByPage } from '../../domain/admin/users/role-rights.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import { type UserTypeRegistration, userTypeRegistration } from '../../domain/admin/users/user-type-registration.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import type { AnyCore } from '../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../domain/records/references.ts';
import { stateOf } from '../../domain/records/workflow.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { OtherRemoved, OtherWritten } from '../engine/records/hooks.ts';
import { isSame } from '../engine/records/is-same.ts';
import { enterpriseIdOf, type Stored } from '../engine/records/records.ts';
import type { Work } from '../engine/work.ts';
import { decidersOn, opens } from './deciders.ts';
import { followAccess, readersOf } from './follow-access.ts';
import { isAbout, notify, withdraw, type Notice } from './notify.ts';

const ASKED = {
  en: '{actor} asks to belong to “{name}”',
  hd: '{actor} “{name}” में शामिल होना चाहते हैं',
  sp: '{actor} pide formar parte de «{name}»',
  te: '{actor} “{name}”లో చేరాలని కోరుతున్నారు',
};
const APPLIED = {
  en: '“{name}” asks to be an enterprise here',
  hd: '“{name}” यहाँ एक संस्था बनना चाहता है',
  sp: '«{name}» pide ser una entidad aquí',
  te: '“{name}” ఇక్కడ ఒక సంస్థగా చేరాలని కోరుతోంది',
};
const WORDS = {
  APPROVED: {
    en: 'Your request was approved: you now belong to “{name}”',
    hd: 'आपका अनुरोध स्वीकृत हुआ: अब आप “{name}” में शामिल हैं',
    sp: 'Tu solicitud se ha aprobado: ya formas parte de «{name}»',
    te: 'మీ అభ్యర్థన ఆమోదించబడింది: ఇప్పుడు మీరు “{name}”లో ఉన్నారు',
  },
  REJECTED: {
    en: 'Your request to belong to “{name}” was rejected',
    hd: '“{name}” में शामिल होने का आपका अनुरोध अस्वीकार हुआ',
    sp: 'Tu solicitud para formar parte de «{name}» se ha rechazado',
    te: '“{name}”లో చేరాలన్న మీ అభ్యర్థన తిరస్కరించబడింది',
  },
  REQUESTED: {
    en: 'Your request to belong to “{name}” was deleted. You can ask again.',
    hd: '“{name}” में शामिल होने का आपका अनुरोध हटा दिया गया। आप फिर से अनुरोध कर सकते हैं।',
    sp: 'Tu solicitud para formar parte de «{name}» se ha eliminado. Puedes volver a pedirlo.',
    te: '“{name}”లో చేరాలన్న మీ అభ్యర్థన తొలగించబడింది. మీరు మళ్లీ అడగవచ్చు.',
  },
};

type Person = Stored<UserProfile>;

/** What people ask for, and how those who decide about it hear of it. */
interface RequestKind {
  readonly core: AnyCore;
  readonly page: PageKind;
  readonly text: Notice['text'];
  nameOf(record: StoredRecord): string;
  actorOf?(record: StoredRecord): Notice['actor'];
  routeOf(id: number): string;
}

const KINDS: readonly RequestKind[] = [
  {
    core: userTypeRegistration,
    page: 'USERTYPE_REGISTRATION_APPROVALS',
    text: ASKED,
    nameOf: (record) => (record as UserTypeRegistration).user_type_display_name,
    actorOf: (record) => ({
      f_name: (record as UserTypeRegistration).fname,
      l_name: (record as UserTypeRegistration).lname,
    }),
    routeOf: (id) => `/usertyperegistrationapprovals/usertyperegistrationapprovals/${id}/view`,
  },
  {
    core: enterpriseRegistration,
    page: 'ENTERPRISE_REGISTRATION_APPROVALS',
    text: APPLIED,
    nameOf: (record) => (record as EnterpriseRegistration).enterprise_name,
    // From this page the way leads on to the enterprise.
    routeOf: (id) => `/enterprises/registrations/${id}/approve`,
  },
];

/** A request waits for those who may decide about it now, and no longer for those who could. */
async function followDeciders(
  work: Work,
  { page, text, nameOf, actorOf, routeOf }: RequestKind,
  record: StoredRecord,
  { added = [], gone = [] }: { readonly added?: readonly Person[]; readonly gone?: readonly number[] },
): Promise<void> {
  const id = record._id;
  if (gone.length) await withdraw(work, { page, id, to: gone });
  await notify(work, {
    to: added.map(({ _id }) => _id),
    about: { page, id, name: nameOf(record) },
    type: 'REQUEST',
    actor: actorOf?.(record),
    text,
    route: routeOf(id),
  });
}

/** Older ones still stand in the list. */
const MOST_FOLLOWED = 100;

const inside = (is: number | readonly number[]): Condition => ({ path: 'enterprise.enterprise_id', is });

/** What nobody has decided about yet. */
function openRequests({ records }: Work, { core }: RequestKind, there: Condition): Promise<StoredRecord[]> {
  const { field, flags = {}, start } = core.workflow!;
  const open: Condition[] = field
    ? [{ path: field, is: start }]
    : Object.values(flags).map((flag) => ({ not: { path: flag!, is: true } }));
  return records.find<StoredRecord>(core, { all: [there, ...open] }, { sort: '_id$-1', limit: MOST_FOLLOWED });
}

/** Another role or user type lets a person decide about other things, and see others. */
async function followStanding(work: Work, now: Person, before?: Person): Promise<void> {
  const standings = [now, ...(before ? [before] : [])];
  for (const kind of KINDS) {
    const opened = await Promise.all(standings.map((one) => opens(work, kind.page, one)));
    if (!opened.includes(true)) continue;
    for (const record of await openRequests(work, kind, inside(enterpriseIdOf(now)))) {
      const deciding = await decidersOn(work, kind.core, record, standings);
      const [is, was] = [deciding.includes(now), !!before && deciding.includes(before)];
      await followDeciders(work, kind, record, { added: is && !was ? [now] : [], gone: was && !is ? [now._id] : [] });
    }
  }
  if (before) await followAccess(work, { to: [now._id] });
}

/** The collections that hold the rights of roles and user types, and what an enterprise uses of each page. */
const RIGHTS: readonly string[] = [roleRights.path, roleRightsByPage.path, moduleSettings.path];

type Settings = Partial<Pick<RoleRights, 'role_rights' | 'is_enabled'> & Pick<ModuleSettings, 'actions'>>;
type RightsRecord = StoredRecord & Settings & { readonly enterprises?: readonly { enterprise: EnterpriseRef }[] };
const settingsIn = ({ role_rights, actions, is_enabled }: Settings) => [role_rights, actions, is_enabled];

/** Where a change of rights counts: an enterprise's own lie in the platform's record, which counts for all others. */
function whereChanged(now: RightsRecord, before?: RightsRecord): Condition {
  const everywhere: Condition = { all: [] };
  if (enterpriseIdOf(now)) return inside(enterpriseIdOf(now));
  if (!before || !isSame(settingsIn(now), settingsIn(before))) return everywhere;
  const own = (now.enterprises ?? []).filter((one) => !before.enterprises?.some((earlier) => isSame(one, earlier)));
  return inside(own.map(enterpriseIdOf));
}

/**
 * Who can't open what they were asked to decide any more loses the notice, and gets it back with the right. Who may decide about
 * requests from now on hears of the open ones.
 */
function followRights(work: Work, there: Condition): void {
  const { caller, server } = work;
  const those = { all: [there, { path: 'notification_type.lookup_name', is: 'REQUEST' }] };
  // Rights are in force once they are stored.
  work.afterCommit(() =>
    server.write(caller, async (more) => {
      await followAccess(more, { those });
      for (const kind of KINDS)
        for (const record of await openRequests(more, kind, there)) {
          const aware = await readersOf(more, isAbout({ page: kind.page, id: record._id }));
          const deciders = await decidersOn(more, kind.core, record);
          await followDeciders(more, kind, record, { added: deciders.filter(({ _id }) => !aware.includes(_id)) });
        }
    }),
  );
}

/** Tells whoever has asked for a user type. Their app reads its types and rights again when this arrives. */
async function tellApplicant(work: Work, request: UserTypeRegistration): Promise<void> {
  const { _id, user_profile_id, enterprise, user_type_display_name, status } = request;
  await notify(work, {
    to: [user_profile_id],
    enterprise,
    about: { page: 'USERTYPE_REGISTRATION_APPROVALS', id: _id, name: user_type_display_name },
    type: 'UPDATE',
    text: WORDS[status],
    route: `/myprofile/${user_profile_id}/view`,
  });
}

/** What decides which pages somebody opens. */
export const standingOf = ({ user_role, user_types, status, is_enabled }: Partial<UserProfile>) => [
  user_role?.lookup_name,
  (user_types ?? []).map((type) => Number(type.user_type_id)),
  status?.lookup_name,
  is_enabled !== false,
];

export async function tellOfRegistration({ record, core, work, before }: OtherWritten): Promise<void> {
  if (RIGHTS.includes(core.path))
    return followRights(work, whereChanged(record as RightsRecord, before as RightsRecord | undefined));
  if (core.path === userProfile.path) {
    const [now, earlier] = [record, before] as [Person, Person | undefined];
    if (!earlier || !isSame(standingOf(now), standingOf(earlier))) await followStanding(work, now, earlier);
    return;
  }
  const kind = KINDS.find((one) => one.core.path === core.path);
  if (!kind) return;
  const [now, earlier] = [record, before].map((one) => one && stateOf(core.workflow!, one));
  if (now === earlier) return;
  if (now === core.workflow!.start)
    return followDeciders(work, kind, record, { added: await decidersOn(work, core, record) });
  await withdraw(work, { page: kind.page, id: record._id });
  if (core.path === userTypeRegistration.path) await tellApplicant(work, record as UserTypeRegistration);
}

/** Called once the notices about the record have been taken back. */
export async function tellOfRemoval({ record, core, work }: OtherRemoved): Promise<void> {
  const request = record as UserTypeRegistration;
  if (core.path === userTypeRegistration.path && request.status === 'REQUESTED') await tellApplicant(work, request);
}
