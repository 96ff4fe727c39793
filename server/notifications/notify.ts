import { translationsOf } from '../../domain/admin/config/languages.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { notification } from '../../domain/notifications/notification.ts';
import { fullName } from '../../domain/records/person.ts';
import type { EnterpriseRef, PersonRef } from '../../domain/records/references.ts';
import { lookupRef } from '../admin/config/lookup-ref.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Work } from '../engine/work.ts';
import { deliver, type Reach, signal } from './deliver.ts';
import { objectTypeOf } from './object-references.ts';

export interface Notice extends Reach {
  /** Profile ids. The caller, guests and people who are no longer active are left out. */
  readonly to: readonly number[];
  /** Named as the sender in e-mails. */
  readonly enterprise?: EnterpriseRef;
  /** The page decides which row of people's notification settings applies. */
  readonly about: { readonly page: PageKind; readonly id: number; readonly name: string };
  readonly type:
    | 'INVITATION'
    | 'REQUEST'
    | 'UPDATE'
    | 'CANCELLATION'
    | 'REMINDER'
    | 'MENTION'
    | 'COMMENT'
    | 'LIKE'
    | 'CALL'
    | 'PAYMENT'
    | 'ANNOUNCEMENT'
    | 'INFORMATION'
    | 'WARNING';
  /** Who has done it, where that isn't the caller. */
  readonly actor?: Pick<PersonRef, 'f_name' | 'l_name'>;
  /** Plain text. `{actor}` stands for that person's name and `{name}` for `about.name`. */
  readonly text: { readonly en: string; readonly hd: string; readonly sp: string; readonly te?: string };
  /** What a tap opens, where that is not the record's own page. */
  readonly route?: string;
  /** Replaces a reader's earlier notification with this key. */
  readonly once?: string;
}

function messageOf(text: Notice['text'], values: { readonly actor: string; readonly name: string }) {
  const filled = (pattern: string) => pattern.replace(/\{(actor|name)\}/g, (_, key: 'actor' | 'name') => values[key]);
  return {
    notification_message: filled(text.en),
    language_translations: translationsOf(
      Object.fromEntries(Object.entries(text).map(([language, pattern]) => [language, filled(pattern)])),
      'notification_message',
    ),
  };
}

/** Tells people what has happened to a record, as their settings say. Nothing is sent unless the write commits. */
export async function notify(work: Work, notice: Notice): Promise<void> {
  const { to, enterprise, about, type, text, route, once } = notice;
  if (!to.some((id) => id !== work.caller.profileId)) return;
  const actor = fullName(notice.actor ?? work.caller.person) || (enterprise?.short_name ?? '');
  const content = {
    object: { object_type: objectTypeOf(work, about.page), object_id: about.id, object_name: about.name },
    notification_type: await lookupRef(work, 'NOTIFICATION_TYPES', type),
    ...messageOf(text, { actor, name: about.name }),
    route,
    once,
  };
  await deliver(work, to, content, enterprise?.short_name, notice);
}

export async function removeNotifications(work: Work, which: Condition): Promise<void> {
  for (const { user_profile_id } of await work.records.removeAll(notification, which)) signal(work, user_profile_id);
}

/** Which notifications about a record are meant: all of them, or those with one key or to certain people. */
export interface About {
  readonly page: PageKind | readonly PageKind[];
  readonly id: number;
  readonly once?: string;
  readonly to?: readonly number[];
}

export const isAbout = ({ page, id, once, to }: About): Condition => ({
  all: [
    { path: 'object.object_id', is: id },
    { path: 'object.object_type.page_name', is: page },
    ...(once === undefined ? [] : [{ path: 'once', is: once }]),
    ...(to ? [{ path: 'user_profile_id', is: to }] : []),
  ],
});

/** Takes notifications back. Deleting the record by a request does this by itself. */
export const withdraw = (work: Work, about: About): Promise<void> => removeNotifications(work, isAbout(about));

/** Notifications that quote a record say what it says now. */
export async function quoteAnew(work: Work, { name, ...about }: About & { readonly name: string }): Promise<void> {
  const changed = await work.records.changeAll(notification, isAbout(about), ({ object }) =>
    object.object_name === name ? undefined : { object: { ...object, object_name: name } },
  );
  for (const [{ user_profile_id }] of changed) signal(work, user_profile_id);
}

/** Notifications that tell of several people's doings by naming the last one name somebody else, and stay read or unread. */
export async function nameAnew(work: Work, about: About, actor: PersonRef, text: Notice['text']): Promise<void> {
  const changed = await work.records.changeAll(notification, isAbout(about), ({ object, notification_message }) => {
    const message = messageOf(text, { actor: fullName(actor), name: object.object_name });
    return message.notification_message === notification_message ? undefined : message;
  });
  for (const [{ user_profile_id }] of changed) signal(work, user_profile_id);
}
