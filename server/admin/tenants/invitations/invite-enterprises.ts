/*
 * Builds the action by which a record, such as a fair, invites enterprises. A request either lists
 * registered enterprises by id or gives the name and address of one without an account; both
 * become guests of the same shape. For each guest the mails are prepared and queued, then the
 * entries that are new go through the caller's `invited` hook and are appended to the record's
 * list. Everything runs in one transaction, and the mails leave only after its commit, so a
 * refusal at any step leaves neither an entry nor a mail.
 */
import {
  type InvitedEnterprise,
  type Inviting,
  mayInvite,
  OTHER_ENTERPRISE,
  type OtherEnterprise,
} from '../../../../domain/admin/tenants/enterprise-invitation.ts';
import { enterprise, isInactive } from '../../../../domain/admin/tenants/enterprise.ts';
import { userAccount } from '../../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../../domain/admin/users/user-profile.ts';
import type { RightsField } from '../../../../domain/constants/rights.ts';
import { text, list, object } from '../../../../domain/records/fields.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { core, type RecordCore } from '../../../../domain/records/record-core.ts';
import type { EnterpriseRef, TenantRecord } from '../../../../domain/records/references.ts';
import { badRequest, given, notValid } from '../../../engine/http/refusal.ts';
import { cleanBody, isObject } from '../../../engine/records/clean-body.ts';
import { action, type Action } from '../../../engine/records/collection.ts';
import { accountIdOf, enterpriseRefOf } from '../../../engine/session/sessions.ts';
import type { Work } from '../../../engine/work.ts';
import { mayWriteTo } from '../../users/account-mails.ts';
import { languageIn } from '../../users/people-preferences.ts';
import { invitationMail } from './invitation-mail.ts';

/**
 * One week, 10,080 minutes, which the mailer gets with each invitation.
 */
const INVITATION_MINUTES = 7 * 24 * 60;

/** An enterprise to invite, and the addresses that are told. */
interface Guest {
  /**
   * Without an `enterprise_id` the guest counts as not registered; the mail, the rate limit and
   * the stored entry all depend on that.
   */
  readonly enterprise: InvitedEnterprise['enterprise'];
  /**
   * May hold blanks and repeats, as an enterprise can lack an address or share it with an
   * administrator; `sendMails` drops both.
   */
  readonly emails: readonly (string | undefined)[];
  readonly language?: string;
}

export interface InvitationOptions<T> {
  /** EDIT when not given. */
  readonly right?: RightsField;
  /** Runs in the same transaction with the entries that are new, before the record is stored. May refuse. */
  invited?(entries: readonly InvitedEnterprise[], record: T, work: Work): void | Promise<void>;
}

/**
 * Serves here only to check the typed name and address.
 */
const otherEnterprise = core<OtherEnterprise>({
  path: 'invitations',
  display: 'enterpriseName',
  fields: {
    enterpriseName: text({ required: true, ...OTHER_ENTERPRISE.name }),
    enterpriseEmail: text({ required: true, format: 'email', ...OTHER_ENTERPRISE.email }),
  },
});

async function otherGuest(sent: unknown): Promise<Guest> {
  const { enterpriseName, enterpriseEmail } = await cleanBody(otherEnterprise, sent, [], true);
  // The minimum is checked again after trimming, since blanks around a short name could otherwise
  // make up its length.
  const name = String(enterpriseName).trim();
  if (name.length < OTHER_ENTERPRISE.name.min) throw notValid('enterpriseName');
  return { enterprise: { enterprise_name: name, short_name: name }, emails: [String(enterpriseEmail)] };
}

/**
 * Takes two lookups: the role and status are on the profile, the mail address is on the account
 * behind it. Only active administrators are told.
 */
async function administratorsEmails({ records }: Work, enterpriseId: number): Promise<string[]> {
  const administrators = await records.find(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'user_role.lookup_name', is: 'ENTERPRISE_ADMIN' },
      { path: 'status.lookup_name', is: 'ACTIVE' },
    ],
  });
  const accounts = await records.find(userAccount, { path: '_id', is: administrators.map(accountIdOf) });
  return accounts.map(({ email }) => email);
}

/**
 * One enterprise that can't be invited refuses the whole request, not just its own row.
 */
async function listedGuests(sent: unknown, record: TenantRecord & Inviting, work: Work): Promise<Guest[]> {
  if (!Array.isArray(sent) || !sent.every(isObject)) throw badRequest('Which enterprises?');
  // Only rows marked `newlyInvited` count, so a client may send the whole list back. The set
  // removes repeats: rows for 4 and 4 give one guest.
  const ids = new Set(sent.filter((one) => one['newlyInvited'] === true).map((one) => Number(one['enterprise_id'])));
  // Enterprises that are already invited are skipped without an error or a second mail. Earlier
  // entries without an account have no id, and deleting undefined changes nothing.
  for (const { enterprise_id } of record.invited_enterprises ?? []) ids.delete(enterprise_id!);
  const host = (await work.records.get(enterprise, record.enterprise.enterprise_id))!;
  const guests: Guest[] = [];
  for (const id of ids) {
    // An id that isn't a number has become NaN; it fails here before any lookup and is refused
    // like an unknown enterprise.
    const guest = Number.isSafeInteger(id) && (await work.records.get(enterprise, id));
    if (!guest || isInactive(guest) || !mayInvite(host, guest))
      throw badRequest("This enterprise can't be invited", { text: 'REFUSALS.NOT_INVITABLE' });
    guests.push({
      enterprise: enterpriseRefOf(guest),
      emails: [guest.email, ...(await administratorsEmails(work, id))],
      language: languageIn(guest.preferences),
    });
  }
  return guests;
}

async function sendMails(work: Work, guest: Guest, host: EnterpriseRef, occasion: string): Promise<void> {
  const { enterprise_id, enterprise_name } = guest.enterprise;
  const office = await work.records.get(enterprise, host.enterprise_id);
  const inviter = await work.records.get(userAccount, work.caller.userId);
  // An office with an empty address counts as having none, so answers then go to the inviter. A
  // typed guest has no language of its own and gets that of the host's office.
  const invitation = {
    host: host.enterprise_name,
    occasion,
    guest: enterprise_name,
    isRegistered: enterprise_id !== undefined,
    replyTo: office?.email || inviter?.email,
    language: guest.language ?? languageIn(office?.preferences),
  };
  for (const to of new Set(guest.emails)) {
    if (!to) continue;
    // Only a typed address is rate-limited: it can be anybody's, and can be invited again and again.
    if (!invitation.isRegistered && !(await mayWriteTo(work, to)))
      throw badRequest('Too many mails to this address', { text: 'REFUSALS.TOO_MANY_MAILS' });
    const mail = invitationMail(to, invitation, work.server.settings.publicUrl);
    // The mail is composed now but posted after the commit: a later guest, the hook or the update
    // can still fail, and then nobody may have been told.
    work.afterCommit(() => work.server.mailer.post(mail, work.caller.profileId, INVITATION_MINUTES));
  }
}

/**
 * The action of a collection whose records invite other enterprises; `invited_enterprises` is marked `owned` in their core.
 * Of the request only the new ids, or the typed name and address, are read: links come from the server's own address.
 */
export const inviteEnterprises = <T extends TenantRecord & Inviting>(
  host: RecordCore<T>,
  { right = 'EDIT', invited }: InvitationOptions<T> = {},
): Action<T> =>
  action({
    right,
    bodyFlag: 'isInviteEnterpriseAction',
    takes: { invited_enterprises: list(), invitedOtherEnterprise: object() },
    async run({ work, record, values }) {
      const inviting = given(record);
      const earlier = inviting.invited_enterprises ?? [];
      const guests =
        values.invitedOtherEnterprise === undefined
          ? await listedGuests(values.invited_enterprises, inviting, work)
          : [await otherGuest(values.invitedOtherEnterprise)];
      const entries: InvitedEnterprise[] = [];
      for (const guest of guests) {
        // Comes before the check for a known name, because a repeated invitation must still send
        // its mail.
        await sendMails(work, guest, inviting.enterprise, String(valueAt(inviting, host.display)));
        const { enterprise_id, enterprise_name } = guest.enterprise;
        const is_nonregistered_enterprise = enterprise_id === undefined;
        // Names are compared without regard to case, and addresses not at all: 'hill school'
        // matches an earlier 'Hill School' and adds no entry.
        const isSame = (one: InvitedEnterprise) =>
          one.is_nonregistered_enterprise &&
          one.enterprise.enterprise_name.toLowerCase() === enterprise_name.toLowerCase();
        // Inviting an enterprise without an account again only repeats the mail.
        if (is_nonregistered_enterprise && earlier.some(isSame)) continue;
        const entry = { enterprise_id, enterprise: guest.enterprise, is_nonregistered_enterprise };
        entries.push({ _id: await work.records.nextId(), ...entry, invited_on: work.now.toISOString() });
      }
      // Also runs with an empty list, when all guests were invited before.
      await invited?.(entries, inviting, work);
      // The list is written as a whole, so the earlier entries have to be passed along or they
      // would be lost.
      return work.records.update<T>(host, inviting._id, {
        invited_enterprises: [...earlier, ...entries],
      } as Partial<T>);
    },
  });
