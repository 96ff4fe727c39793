import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { sponsor } from '../../../domain/commerce/sponsor.ts';
import { workClient } from '../../../domain/crm/clients/work-client.ts';
import { crmSalesRep } from '../../../domain/crm/sales/crm-sales-rep.ts';
import { eventRegistration } from '../../../domain/events/event-registration.ts';
import { profileIdOf } from '../../../domain/events/event-rules.ts';
import type { ObjectReference } from '../../../domain/notifications/object-reference.ts';
import { valueAt, valuesAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { accountIdOf, isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { collectionOf, opens } from '../../notifications/index.ts';
import { activeMemberIds } from '../../social/index.ts';

export const NOBODY = { text: 'EMAILS.NO_RECIPIENTS' };
/** A record's own address, or else those of its contact persons. Many records have no primary one. */
const CONTACT_PATHS = [
  ['email', 'contact.email', 'address.email'],
  ['contacts.email', 'contact_details.email'],
];

function contactsOf(record: StoredRecord): string[] {
  const found = CONTACT_PATHS.map((paths) => paths.flatMap((path) => valuesAt(record, path)).filter(Boolean));
  return (found.find(({ length }) => length) ?? []).map(String);
}

/** Contracts and bills have no address of their own: they are sent to the other side. */
const OTHER_SIDE = {
  clientcontracts: [workClient, 'client.client_id'],
  clientbillsandpayments: [workClient, 'client_id'],
  sponsorcontracts: [sponsor, 'sponsor_id'],
  sponsorbillsandpayments: [sponsor, 'sponsor_id'],
} as const;

async function customerOf({ records }: Work, path: string, record: StoredRecord): Promise<StoredRecord> {
  const [core, by] = OTHER_SIDE[path as keyof typeof OTHER_SIDE] ?? [];
  return (core && (await records.get<StoredRecord>(core, Number(valueAt(record, by))))) ?? record;
}

/** The people whom a record stands for, by its collection. */
const PEOPLE: Readonly<Record<string, (work: Work, id: number) => Promise<number[]>>> = {
  userprofiles: async (_work, id) => [id],
  groups: (work, id) => activeMemberIds(work, [id]),
  events: async (work, id) => {
    const attending = [
      { path: 'event.event_id', is: id },
      { path: 'registration_status_field', is: 'is_active' },
    ];
    const registrations = await work.records.find(eventRegistration, { all: attending });
    return registrations.map(({ user_profile }) => profileIdOf(user_profile)!);
  },
  workresources: async ({ records }, id) => [(await records.get(workResource, id))!.user_profile.user_profile_id],
  crmsalesreps: async ({ records }, id) => {
    const { user_profile } = (await records.get(crmSalesRep, id))!.work_resourse;
    return user_profile ? [user_profile.user_profile_id] : [];
  },
};

async function addressesOf(work: Work, profileIds: readonly number[]): Promise<string[]> {
  const profiles = await work.records.find(userProfile, { path: '_id', is: profileIds });
  const accountIds = profiles.filter(isActive).map(accountIdOf);
  const accounts = await work.records.find(userAccount, { path: '_id', is: accountIds });
  return accounts.map(({ email }) => email);
}

const recordOf = async (work: Work, { object_type, object_id }: ObjectReference) => {
  const core = collectionOf(work, object_type.page_name)?.core;
  return core && { core, record: await work.records.get<StoredRecord>(core, Number(object_id)) };
};

/** The enterprise whose people a mail about the record reaches. */
export async function ownerOfObject(work: Work, object: ObjectReference): Promise<number> {
  const record = (await recordOf(work, object))?.record;
  if (!record) throw badRequest('The record is gone', NOBODY);
  return enterpriseIdOf(record);
}

/**
 * A report or a reading is its creator's own affair. What is meant for a customer is not: whoever has entered that may have left
 * since, or work elsewhere.
 */
async function creatorOf(work: Work, core: AnyCore, { created_by }: StoredRecord): Promise<number[]> {
  const { path, page, fields = {} } = core;
  const creator = created_by && (await work.records.get(userProfile, created_by._id));
  if (!creator) return [];
  const hasContacts = path in OTHER_SIDE || 'contacts' in fields || 'contact_details' in fields;
  return !hasContacts || (await opens(work, page!, creator)) ? [creator._id] : [];
}

/** A person, a group's members or an event's attendees; for any other record its contacts, or else its creator. */
export async function recipientsOf(work: Work, object: ObjectReference): Promise<string[]> {
  const { core, record } = (await recordOf(work, object)) ?? {};
  if (!core || !record) return [];
  const people = await PEOPLE[core.path]?.(work, record._id);
  const contacts = people ? [] : contactsOf(await customerOf(work, core.path, record));
  const addresses = contacts.length
    ? contacts
    : await addressesOf(work, people ?? (await creatorOf(work, core, record)));
  return [...new Set(addresses.filter(Boolean))];
}
