import { flag, list, lookup, object, text, number } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../records/references.ts';
import type { ObjectReference } from './object-reference.ts';

export const MEMBER_KEY = 'user_profile.user_profile_id';

/**
 * Tells one person about one record. Everybody has a record of their own, so that an inbox, its order and its counts
 * come from an index; publishing a notification gives each of its members a copy.
 */
export interface Notification extends TenantRecord {
  object: ObjectReference;
  notification_type?: LookupRef;
  notification_message: string;
  notification_image_path?: string;
  notification_image_name?: string;
  notification_members: { [MEMBER_KEY]: number }[];
  /** Of an authored one: the first of its other members, to show whom it is for. */
  member_names?: string[];
  is_published: boolean;
  /** Whose it is. */
  user_profile_id: number;
  read_status: LookupRef;
  /** In replies. */
  notification_status?: 'PUBLISH' | 'DRAFT';
  /** Written with the form, by the person whose it is. */
  is_authored?: boolean;
  /** The authored notification that this one is a copy of. */
  copy_of?: number;
  /** What opens, where that is not the object's own page. */
  route?: string;
  /** A later notification with the same key replaces this one. */
  once?: string;
  /** Not in the inbox while what it tells of is out of reach. */
  is_withheld?: boolean;
  /** Stays behind of a request or a mention that its reader has deleted, so that they aren't told of it again. */
  is_cleared?: boolean;
  language_translations?: LanguageTranslationEntry[];
}

/** What a person's inbox holds. */
export const inboxOf = (profileId: number) =>
  ({ all: [{ path: 'user_profile_id', is: profileId }, { not: { path: 'is_withheld', is: true } }] }) as const;

export const isRead = ({ read_status }: Pick<Notification, 'read_status'>) => read_status?.lookup_name === 'READ';

/** What people write may carry markup. What the server words is plain text, whose names may hold a "<". */
export const mayHoldMarkup = ({ is_authored, copy_of }: Pick<Notification, 'is_authored' | 'copy_of'>) =>
  is_authored === true || copy_of !== undefined;

/** The `member_names` of these people. */
export const memberNames = (people: readonly { f_name: string; l_name: string }[]) =>
  people.slice(0, 12).map(({ f_name, l_name }) => `${f_name} ${l_name}`);

export const notification = core<Notification>({
  path: 'notifications',
  display: 'notification_message',
  search: ['notification_message', 'object.object_name', 'language_translations.notification_message'],
  page: 'NOTIFICATIONS',
  owners: ['user_profile_id'],
  fields: {
    object: object({ required: true, fixed: 'kept' }),
    notification_type: lookup('NOTIFICATION_TYPES'),
    // As markup, in which a character may take five.
    notification_message: text({ required: true, max: 10_000 }),
    notification_members: list({ fixed: 'kept' }),
    is_published: flag(false, { owned: true }),
    user_profile_id: number({ owned: true }),
    read_status: object({ owned: true }),
    notification_status: text({ owned: true }),
    is_authored: flag(false, { owned: true }),
    member_names: list({ owned: true }),
    copy_of: number({ owned: true }),
    route: text({ owned: true }),
    once: text({ owned: true }),
    is_withheld: flag(false, { owned: true }),
    is_cleared: flag(false, { owned: true }),
    language_translations: list({ owned: true }),
  },
  actions: {
    EDIT: { when: ({ is_authored }) => is_authored === true },
    publish: { right: 'PUBLISH', when: ({ is_published }) => !is_published },
  },
  indexed: ['user_profile_id', 'read_status.lookup_name', 'is_published', 'object.object_id', 'copy_of', 'once'],
  tabs: { UNREAD: { 'read_status.lookup_name': 'UNREAD' }, READ: { 'read_status.lookup_name': 'READ' } },
  tiles: {
    TOTAL_NOTIFICATIONS: {},
    TOTAL_NOTIFICATIONS_UNREAD: { 'read_status.lookup_name': 'UNREAD' },
    TOTAL_NOTIFICATIONS_READ: { 'read_status.lookup_name': 'READ' },
  },
});

/** The socket event that tells a person's devices that their counts have changed. */
export const menuRoomOf = (profileId: number | string) => `${profileId}-menunotification`;

/** What that event carries; `notification` when one has just arrived. */
export interface MenuSignal {
  msg: { notifyroom: string; notification?: Notification };
}
