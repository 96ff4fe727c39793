import { textIn } from '../../domain/admin/config/languages.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { event } from '../../domain/events/event.ts';
import { piecesOf, plainText } from '../../domain/messaging/chat/message-text.ts';
import { moduleOf } from '../../domain/notifications/notification-settings.ts';
import { callRoomIn, shownNameOf, targetOf } from '../../domain/notifications/notification-targets.ts';
import {
  mayHoldMarkup,
  MEMBER_KEY,
  menuRoomOf,
  notification,
  type MenuSignal,
  type Notification,
} from '../../domain/notifications/notification.ts';
import { lookupRef } from '../admin/config/lookup-ref.ts';
import { languagesOf } from '../admin/users/people-preferences.ts';
import type { Stored } from '../engine/records/records.ts';
import { GUEST_ROLE } from '../engine/session/caller.ts';
import { isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { opens } from './deciders.ts';
import { mailNotification } from './notification-mails.ts';
import { settingsOf } from './notification-settings.ts';

export type Person = Stored<UserProfile>;
export type Content = Pick<
  Notification,
  'object' | 'notification_type' | 'notification_message' | 'language_translations' | 'route' | 'once' | 'copy_of'
>;

/** A notification for those of its readers who share a language. */
export interface Delivery {
  readonly profileIds: readonly number[];
  readonly title: string;
  readonly text: string;
  readonly route: string;
  /** A name of NOTIFICATION_TYPES. */
  readonly type?: string;
}

/** Further channels, such as push. They run inside the transaction, so they send in `work.afterCommit`. */
export const deliveries = new Set<(work: Work, delivery: Delivery) => void | Promise<void>>();

export const readStatus = (work: Work, isRead: boolean) =>
  lookupRef(work, 'NOTIFICATION_READ_STATUSES', isRead ? 'READ' : 'UNREAD');

/** Makes a person's open devices read their counts again, and the pages that show what they may be told of. */
export function signal(work: Work, profileId: number, arrived?: Notification): void {
  const notifyroom = menuRoomOf(profileId);
  const payload: MenuSignal = { msg: { notifyroom, notification: arrived } };
  // Seeds run before the server listens.
  work.afterCommit(() => work.server.sockets?.toProfiles([profileId], notifyroom, payload));
}

/** Those of the named people who can have an inbox, the caller left out. */
export async function readersAmong(work: Work, profileIds: readonly number[]): Promise<Person[]> {
  const others = profileIds.filter((id) => id !== work.caller.profileId);
  const people = others.length ? await work.records.settled.find(userProfile, { path: '_id', is: others }) : [];
  return people.filter((one) => one.user_role.lookup_name !== GUEST_ROLE && isActive(one));
}

/** The events of a tournament have a row of their own in the settings. */
async function rowOf(work: Work, { object_type, object_id }: Content['object']) {
  const module = moduleOf(object_type.page_name);
  const about = module === 'events' ? await work.records.get(event, Number(object_id)) : undefined;
  return about?.tournament ? 'tournamentevents' : module;
}

async function bySettings(work: Work, people: readonly Person[], object: Content['object']) {
  const module = await rowOf(work, object);
  if (!module) return { told: people, mailed: new Set<Person>() };
  const told: Person[] = [];
  const mailed = new Set<Person>();
  for (const enterpriseId of new Set(people.map((one) => one.enterprise.enterprise_id))) {
    const members = people.filter((one) => one.enterprise.enterprise_id === enterpriseId);
    const matrixOf = await settingsOf(
      work,
      enterpriseId,
      members.map((one) => one._id),
    );
    for (const member of members) {
      const { enable, email } = matrixOf(member._id)[module];
      if (enable) told.push(member);
      if (email) mailed.add(member);
    }
  }
  return { told, mailed };
}

export interface Reach {
  /** Readers have had a mail of it before, and get none again. */
  readonly isRepeated?: boolean;
  /** For what goes to whole groups: people who can't open this page are left out, too. */
  readonly openersOf?: PageKind;
}

/** Others wait for a transaction, so a whole school is told in more of them. */
const PEOPLE_AT_ONCE = 200;

/**
 * Puts a notification into the inbox of each of the named people who wants it, once, and sends it by the other channels.
 * The caller, guests and people who are no longer active are left out.
 */
export async function deliver(
  work: Work,
  profileIds: readonly number[],
  content: Content,
  sender?: string,
  reach: Reach = {},
): Promise<void> {
  const ids = [...new Set(profileIds)];
  await deliverTo(work, ids.slice(0, PEOPLE_AT_ONCE), content, sender, reach);
  for (let next = PEOPLE_AT_ONCE; next < ids.length; next += PEOPLE_AT_ONCE) {
    const some = ids.slice(next, next + PEOPLE_AT_ONCE);
    work.afterCommit(() => work.server.write(work.caller, (more) => deliverTo(more, some, content, sender, reach)));
  }
}

async function deliverTo(
  work: Work,
  profileIds: readonly number[],
  content: Content,
  sender: string | undefined,
  { isRepeated, openersOf }: Reach,
): Promise<void> {
  const people: Person[] = [];
  for (const one of await readersAmong(work, profileIds))
    if (!openersOf || (await opens(work, openersOf, one))) people.push(one);
  const { told, mailed } = await bySettings(work, people, content.object);
  if (!told.length) return;
  if (content.once) {
    const theirs = { path: 'user_profile_id', is: told.map((one) => one._id) };
    await work.records.removeAll(notification, { all: [{ path: 'once', is: content.once }, theirs] });
  }
  const read_status = await readStatus(work, false);
  const ids = await work.records.nextIds(told.length);
  const stored = await work.records.insertAll(
    notification,
    told.map(({ _id: user_profile_id, enterprise }, i) => ({
      ...content,
      _id: ids[i]!,
      // The reader's own enterprise: calls and chats reach people of others.
      enterprise,
      user_profile_id,
      notification_members: [{ [MEMBER_KEY]: user_profile_id }],
      is_published: true,
      read_status,
    })),
  );
  for (const one of stored) signal(work, one.user_profile_id, one);

  const room = callRoomIn(content);
  const route = (room ? `/call/${encodeURIComponent(room)}` : targetOf(content)) ?? '/notifications/notifications/list';
  const languageOf = await languagesOf(work, told);
  for (const language of new Set(told.map(languageOf))) {
    const readers = told.filter((one) => languageOf(one) === language);
    const message = textIn(content, 'notification_message', language);
    const delivery: Delivery = {
      profileIds: readers.map((one) => one._id),
      title: shownNameOf(content),
      text: mayHoldMarkup(content) ? plainText(piecesOf(message)) : message,
      route,
      type: content.notification_type?.lookup_name,
    };
    await mailNotification(
      work,
      readers.filter((one) => !isRepeated && mailed.has(one)),
      delivery,
      language,
      sender,
    );
    for (const channel of deliveries) await channel(work, delivery);
  }
}
