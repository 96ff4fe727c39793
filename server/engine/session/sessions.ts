import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { administers } from '../../../domain/admin/users/administrators.ts';
import { defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { enterprise, isInactive } from '../../../domain/admin/tenants/enterprise.ts';
import { takesGuests } from '../../../domain/admin/tenants/guest-entry.ts';
import type { EnterpriseRef, PersonRef } from '../../../domain/records/references.ts';
import { preferencesInEffect } from '../../../domain/admin/users/preferences.ts';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import { sampleIn } from '../../../domain/records/written-number.ts';
import type { Queryable } from '../database/database.ts';
import { Records, type Stored, type WriteListener } from '../records/records.ts';
import type { Work } from '../work.ts';
import { GUEST_ROLE, PLATFORM_ROLES, type Caller, type Membership } from './caller.ts';
import { fingerprint, newToken } from './secrets.ts';

const DAY = 86_400_000;
const IDLE_DAYS = { member: 30, guest: 1 };
/** How exactly the last use of a session, and with it a person's last activity, is kept. */
const USE_MS = 5 * 60_000;

export const accountIdOf = (profile: Pick<UserProfile, 'user_id'>): number =>
  Number(typeof profile.user_id === 'object' ? profile.user_id._id : profile.user_id);

export const personOf = (profile: Stored<UserProfile>, account: UserAccount | undefined): PersonRef => ({
  _id: profile._id,
  user_profile_id: profile._id,
  user_id: accountIdOf(profile),
  f_name: profile.f_name,
  l_name: profile.l_name,
  user_image_path: profile.alternative_user_image_path || account?.user_image_path,
  user_image_name: profile.alternative_user_image_name || account?.user_image_name,
});

/** Only who is active may sign in and stay signed in: until their last day has ended everywhere on earth. */
export const isActive = (profile: UserProfile) =>
  profile.is_enabled !== false &&
  profile.status?.lookup_name === 'ACTIVE' &&
  !(profile.expiry_date && Date.parse(profile.expiry_date) + 1.5 * DAY <= Date.now());

const membershipOf = (profile: UserProfile): Membership => ({
  role: profile.user_role.lookup_name,
  userTypes: profile.user_types?.map((type) => Number(type.user_type_id)) ?? [],
});

export const enterpriseRefOf = (record: {
  _id: number;
  enterprise_name: string;
  short_name: string;
}): EnterpriseRef => ({
  enterprise_id: record._id,
  enterprise_name: record.enterprise_name,
  short_name: record.short_name,
});

interface Session {
  readonly profile_id: number;
  readonly enterprise_id: number;
  readonly login_id: number | null;
  readonly idle_days: number;
}

/** What is kept in memory of an open session. */
interface OpenSession {
  /** How long it lasts after each use, in milliseconds. */
  lasts?: number;
  /** Shared by the parallel requests of a page. */
  caller?: Promise<Caller | undefined>;
  /** When it runs out, as last written. */
  expires: number;
}

const isUsedAgain = ({ expires, lasts = 0 }: OpenSession, now: Date) => now.getTime() + lasts - expires > USE_MS;

/** What ends sessions: a transaction, after whose commit nobody may be known any more. */
type Ending = Pick<Work, 'tx' | 'afterCommit'>;

/** Who is signed in. A session belongs to one profile, that is to one person in one enterprise. */
export class Sessions {
  readonly #written: WriteListener;
  #open = new Map<string, OpenSession>();

  constructor(written: WriteListener = () => undefined) {
    this.#written = written;
  }

  /** `enterpriseId` may differ from the profile's own: administrators also work in the enterprises below theirs. */
  async open(
    tx: Queryable,
    profileId: number,
    enterpriseId: number,
    now: Date,
    guest = false,
    loginId?: number,
  ): Promise<string> {
    const idle_days = guest ? IDLE_DAYS.guest : IDLE_DAYS.member;
    return this.#add(
      tx,
      { profile_id: profileId, enterprise_id: enterpriseId, login_id: loginId ?? null, idle_days },
      now,
    );
  }

  /** A new token in place of one that is valid or has run out since the given time. */
  async renew({ tx, afterCommit }: Ending, token: string, since: Date, now: Date): Promise<string | undefined> {
    const [session] = await tx.query<Session>(
      `delete from sessions where token_hash = $1 and expires_at > $2
       returning profile_id::int as profile_id, enterprise_id::int as enterprise_id, login_id::int as login_id, idle_days`,
      [fingerprint(token), since],
    );
    afterCommit(() => void this.#open.delete(fingerprint(token)));
    if (!session || !(await this.#load(tx, '', session.profile_id, session.enterprise_id, now))) return undefined;
    return this.#add(tx, session, now);
  }

  async #add(tx: Queryable, { profile_id, enterprise_id, login_id, idle_days }: Session, now: Date): Promise<string> {
    const token = newToken();
    const until = new Date(now.getTime() + idle_days * DAY);
    await tx.query('insert into sessions values ($1, $2, $3, $4, $5, $6)', [
      fingerprint(token),
      profile_id,
      enterprise_id,
      login_id,
      until,
      idle_days,
    ]);
    return token;
  }

  caller(db: Queryable, token: string, now: Date): Promise<Caller | undefined> {
    return this.callerOf(db, fingerprint(token), now);
  }

  /** By a session's id, which proves nothing: the request must have shown otherwise that it is the session's. */
  async callerOf(db: Queryable, id: string, now: Date): Promise<Caller | undefined> {
    // Entered before anything is read: once it has been dropped, what was read meanwhile goes nowhere.
    const all = this.#open;
    const known = all.get(id);
    // Whatever ends a session or changes its person drops it here. The database is asked when a use must be written.
    if (known?.caller && known.lasts && known.expires > now.getTime() && !isUsedAgain(known, now)) return known.caller;
    const open: OpenSession = all.get(id) ?? { expires: 0 };
    all.set(id, open);
    let caller: Caller | undefined;
    try {
      caller = await this.#use(db, id, open, now);
    } finally {
      if (!caller && all.get(id) === open) all.delete(id);
    }
    return caller;
  }

  async #use(db: Queryable, id: string, open: OpenSession, now: Date): Promise<Caller | undefined> {
    const [session] = await db.query<{
      profile_id: number;
      enterprise_id: number;
      expires_at: Date;
      idle_days: number;
    }>(
      'select profile_id::int as profile_id, enterprise_id::int as enterprise_id, expires_at, idle_days from sessions where token_hash = $1',
      [id],
    );
    const expires = new Date(session?.expires_at ?? 0).getTime();
    if (!session || expires <= now.getTime()) return undefined;
    open.lasts = session.idle_days * DAY;
    open.expires = Math.max(open.expires, expires);
    const isWorthNoting = isUsedAgain(open, now);
    if (isWorthNoting) {
      open.expires = now.getTime() + open.lasts;
      // A membership can run out without a write.
      open.caller = undefined;
      await db.query('update sessions set expires_at = $2 where token_hash = $1', [id, new Date(open.expires)]);
    }
    open.caller ??= this.#load(db, id, session.profile_id, session.enterprise_id, now);
    const caller = await open.caller;
    if (isWorthNoting && caller && caller.role !== GUEST_ROLE) {
      const [account] = await db.query<{ enterprise_id: number }>(
        `update records set data = data || jsonb_build_object('last_active', $2::text)
         where collection = '${userAccount.path}' and id = $1 returning enterprise_id::int as enterprise_id`,
        [caller.userId, now.toISOString()],
      );
      if (account) this.#written(userAccount.path, account.enterprise_id, true);
    }
    return caller;
  }

  /** For work that goes on after a person's request, with the rights that they have now. Nothing once they are inactive. */
  actingAs(db: Queryable, profileId: number, enterpriseId: number, now: Date): Promise<Caller | undefined> {
    return this.#load(db, '', profileId, enterpriseId, now);
  }

  /** For open connections: checks again only when sessions, people or roles have changed. */
  async connected(db: Queryable, token: string, now: Date): Promise<Caller | undefined> {
    return (await this.#open.get(fingerprint(token))?.caller) ?? this.caller(db, token, now);
  }

  /** Gives what the session was, or nothing when somebody else has ended it. */
  async close({ tx, afterCommit }: Ending, sessionId: string): Promise<Pick<Session, 'login_id'> | undefined> {
    const [ended] = await tx.query<Pick<Session, 'login_id'>>(
      'delete from sessions where token_hash = $1 returning login_id::int as login_id',
      [sessionId],
    );
    afterCommit(() => void this.#open.delete(sessionId));
    return ended;
  }

  /** `staying` is a session to keep. */
  async closeAllOf({ tx, afterCommit }: Ending, profileIds: readonly number[], staying = ''): Promise<void> {
    await tx.query('delete from sessions where profile_id = any($1::bigint[]) and token_hash <> $2', [
      profileIds,
      staying,
    ]);
    afterCommit(() => this.forget());
  }

  /** Called whenever people, their roles or enterprises have changed. */
  forget(): void {
    this.#open = new Map();
  }

  async #load(
    db: Queryable,
    sessionId: string,
    profileId: number,
    enterpriseId: number,
    now: Date,
  ): Promise<Caller | undefined> {
    const records = new Records(db, now, undefined, () => undefined);
    const profile = await records.get(userProfile, profileId);
    if (!profile || !isActive(profile)) return undefined;
    const [home, account, memberships, children] = await Promise.all([
      records.get(enterprise, enterpriseId),
      records.get(userAccount, accountIdOf(profile)),
      records.find(userProfile, { path: 'user_id', is: accountIdOf(profile) }),
      records.find(enterprise, { path: 'parent_enterprise_id._id', is: enterpriseId }),
    ]);
    if (!home || isInactive(home)) return undefined;
    const own = profile.enterprise.enterprise_id;
    const role = profile.user_role.lookup_name;
    const ownHome = own === home._id ? home : ((await records.get(enterprise, own)) ?? home);
    if (own !== home._id) {
      // Who administers a child through its parent does so only while they administer that, and while it is active.
      const isFromAbove = administers(role) && home.parent_enterprise_id?._id === own;
      if (!isFromAbove && !PLATFORM_ROLES.includes(role)) return undefined;
      if (isInactive(ownHome)) return undefined;
    }
    const uiSettings = { path: 'enterprise.enterprise_id', is: home._id };
    if (role === GUEST_ROLE && !takesGuests(await records.first(defaultUiSettings, uiSettings))) return undefined;
    const below = new Set(children.map((child) => child._id));
    const elsewhere = new Map(
      memberships
        .filter(isActive)
        .filter((other) => other.enterprise.enterprise_id !== home._id)
        // Who administers an enterprise does so in those below it, too.
        .filter((other) => !(administers(role) && below.has(other.enterprise.enterprise_id)))
        .map((other) => [other.enterprise.enterprise_id, membershipOf(other)]),
    );
    const { default_timezone, default_date_format, default_currency_format } = preferencesInEffect(
      profile,
      account,
      ownHome,
    );
    const zoneId = Number(default_timezone?.lookup_id);
    const zone = Number.isSafeInteger(zoneId) ? await records.get(lookupCode, zoneId) : undefined;
    return {
      sessionId,
      profileId,
      ownProfileIds: role === GUEST_ROLE ? [profileId] : memberships.map(({ _id }) => _id),
      userId: accountIdOf(profile),
      person: personOf(profile, account),
      enterprise: enterpriseRefOf(home),
      ...membershipOf(profile),
      enterprises: new Set([
        home._id,
        ...(role === GUEST_ROLE ? [] : [...elsewhere.keys(), ...(administers(role) ? below : [])]),
      ]),
      utcOffset: offsetMinutes(offsetText(zone?.description)),
      dateFormat: default_date_format?.lookup_name,
      amountSample: sampleIn(default_currency_format),
      children: below,
      elsewhere,
    };
  }
}
