/*
 * Describes how notifications are listed, created, edited, viewed and acted on, as one `kind`
 * built over the domain's `notification`. Many of its callbacks look up their services with
 * `inject` at the moment they run, so they have to be called within an injection context.
 * `NotificationService` gives the message text, the target, the call and the read status, which
 * keeps the table, the view and the actions in agreement. Messages are escaped to markup when sent
 * and stripped back to plain text when an edit starts.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { listPageNamesEnum } from '../../domain/constants/list-page-names.ts';
import { escaped } from '../../domain/messaging/chat/message-text.ts';
import { shownNameOf } from '../../domain/notifications/notification-targets.ts';
import { isRead, MEMBER_KEY, notification, type Notification } from '../../domain/notifications/notification.ts';
import { escapeMarkup } from '../../domain/records/phone-list-lines.ts';
import { LoggerService } from '../core/logger.ts';
import { Collections } from '../core/rest/collections.ts';
import { Screen } from '../core/screen.ts';
import { TextForms } from '../core/texts/text-forms.ts';
import type { RecordAction } from '../framework/actions/record-action.ts';
import type { Option } from '../framework/controls/option.ts';
import { objectReferenceFields } from '../framework/field-groups/object-reference-fields.ts';
import type { FormContext } from '../framework/forms/form-context.ts';
import { shown } from '../framework/forms/form-field.ts';
import { kind } from '../framework/kinds/kind.ts';
import { stateCell } from '../framework/table/record-state.ts';
import { NotificationService } from './notification-service.ts';

/**
 * A function rather than a constant, because `inject` throws while the module is being loaded,
 * when there is no injection context.
 */
const service = () => inject(NotificationService);
const onPhone = () => inject(Screen).phoneWindow();
const LONGEST_TYPED = 2000;
/**
 * Gives a text key, such as `NOTIFICATIONS.PUBLISHED`. Without a record it falls to the draft
 * text.
 */
const statusOf = (record?: Notification) => `NOTIFICATIONS.${record?.is_published ? 'PUBLISHED' : 'DRAFT'}`;

/**
 * Finds people of the enterprise to choose as members. The person who is signed in is dropped
 * after the query, so a full answer of 50 can leave 49 options. `inject` has to stay before the
 * `await`, after which the injection context is gone.
 */
const people = async (search: string, { enterprise, me }: FormContext<Notification>): Promise<Option[]> => {
  const query = [
    ['enterprise.enterprise_id', enterprise.enterprise_id],
    ['search', search],
    ['limit', 50],
  ] as const;
  const found = await inject(Collections).of(userProfile).pick(query, true);
  return found.flatMap(({ ID, NAME }) => (ID === me ? [] : { ID, NAME, foundBy: search }));
};

/**
 * Joins the known names and counts the rest, leaving one member out of the count. With 6 members
 * and 3 names, 6 - 1 - 3 gives "A, B, C +2"; with 4 members and 3 names nothing is added.
 */
function membersText({ record }: FormContext<Notification>): string {
  const { member_names: names = [], notification_members } = record!;
  const unnamed = notification_members.length - 1 - names.length;
  return names.join(', ') + (unnamed > 0 ? ` +${unnamed}` : '');
}

const open: RecordAction<Notification> = {
  label: 'NOTIFICATIONS.OPEN',
  icon: 'arrow-up-right-from-square',
  right: 'VIEW',
  // Only targets whose page name starts with `POST` receive the menu's query; others are opened
  // with an empty one.
  run: (record, { menuQuery }) => {
    const isPost = record.object.object_type.page_name.startsWith('POST');
    return service().getRedirectNotification(record, undefined, isPost ? menuQuery : {});
  },
};

/**
 * Builds the two opposite actions from one flag, so that the status sent, the toast and the name
 * in the log cannot drift apart.
 */
const mark = (is_read: boolean): RecordAction<Notification> => ({
  right: 'VIEW',
  send: (record) => service().getStatusUpdate(record, is_read),
  toast: `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${is_read ? 'READ' : 'UNREAD'}`,
  logAs: is_read ? 'getReadNotifications' : 'getUnReadNotifications',
});

export const notifications = kind(notification, {
  title: 'NOTIFICATIONS.PAGE',
  recordTitle: 'COMMON_PAGE_TITLES.NOTIFICATION',
  base: '/notifications',
  paths: { list: '/notifications/notifications/list', view: '/notifications/notifications/:id/view' },
  fields: {
    ...objectReferenceFields<Notification>({
      fields: { 'object.object_name': { view: { text: ({ record }) => record && shownNameOf(record) } } },
    }),
    notification_type: { label: 'NOTIFICATIONS.TYPE', pick: 0 },
    notification_members: {
      label: 'NOTIFICATIONS.MEMBERS',
      in: ['create'],
      control: 'multi',
      // The list starts as a search for the empty text, and typing then goes through the same
      // function.
      options: (context) => people('', context),
      find: people,
      // Only the ID is stored, under the member key; the name and the search text of the option
      // are left behind.
      store: ({ ID }) => ({ [MEMBER_KEY]: ID }),
    },
    is_published: { label: 'COMMON_FIELDS.STATUS', in: ['view'], view: { text: ({ record }) => statusOf(record) } },
    notification_message: {
      label: 'NOTIFICATIONS.NOTIFICATION_MESSAGE',
      wide: true,
      max: LONGEST_TYPED,
      // Messages are stored as markup, but typed as plain text.
      send: ({ values }) => ({ notification_message: escaped(values.notification_message ?? '') }),
      view: { text: ({ record }) => record && service().messageOf(record) },
    },
    $members: {
      ...shown<Notification>('NOTIFICATIONS.MEMBERS', membersText),
      // `membersText` asserts that there is a record, and this condition keeps the field away when
      // there is none or when no names are known.
      when: ({ record }) => !!record?.member_names?.length,
      wide: true,
    },
  },
  actions: {
    TAP: { ...open, only: 'tap', after: 'reload' },
    OPEN: { ...open, when: (record) => !!service().targetOf(record), view: true },
    JOINCALL: {
      right: 'VIEW',
      when: (record) => !!service().callOf(record),
      // Passes the call as the second argument, where `open` passes undefined, so that the
      // redirect leads to the call.
      run: (record) => service().getRedirectNotification(record, service().callOf(record)),
      view: true,
    },
    READ: mark(true),
    UNREAD: mark(false),
    PUBLISH: {
      action: 'publish',
      confirm: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_PUBLISH',
      declined: 'reload',
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_NOTIFICATION_PUBLISH',
      logAs: 'publishRecord',
    },
    VIEW: {},
    EDIT: {},
    DELETE: { declined: 'reload' },
  },
  list: {
    columns: 'getNotificationHeaders',
    cells: {
      // A missing first or last name leaves no stray space. If both are missing the text is empty,
      // which `||` replaces with the enterprise's short name, where `??` would keep it.
      imageName: ({ created_by: actor, enterprise }) =>
        `${actor?.f_name ?? ''} ${actor?.l_name ?? ''}`.trim() || enterprise.short_name,
      'object.object_name': shownNameOf,
      notification_message: (record) => {
        // Unread messages are shown in bold, which takes markup. The plain text is therefore
        // escaped before it is wrapped, so that characters typed in a message do not act as
        // markup.
        const text = service().messageOf(record);
        return isRead(record) ? text : { text, markup: `<b>${escapeMarkup(text)}</b>` };
      },
      notification_status: (record) =>
        stateCell(inject(TranslateService).instant(statusOf(record)), record.is_published ? 'PUBLISHED' : 'DRAFT'),
    },
    lines: ['notification_message', ['notification_type', 'createdAt']],
    wraps: true,
    // Without an actor or an image name the result is falsy, instead of a path that ends in
    // "undefined".
    picture: ({ created_by: actor }) => actor?.user_image_name && `${actor.user_image_path}/${actor.user_image_name}`,
    empty: 'NOTIFICATIONS.EMPTY',
    track: 'NOTIFICATION_LIST',
    // On phones the tabs have the same counts.
    tiles: () => !onPhone(),
    tabs: [
      { label: 'NOTIFICATIONS.UNREAD', name: 'UNREAD', when: onPhone },
      { label: 'NOTIFICATIONS.READ', name: 'READ', when: onPhone },
    ],
    rowPage: listPageNamesEnum.NOTIFICATIONS,
    sortAs: { read_status: 'read_status.lookup_name' },
    live: () => service().changes(),
  },
  create: { track: 'NOTIFICATION_CREATE', order: ['object.object_type', 'object.object_id', 'notification_message'] },
  edit: {
    track: 'NOTIFICATION_EDIT',
    // Undoes the escaping of `send`. If the stored markup were typed over as it is, saving would
    // escape it again and readers would see its tags.
    start: ({ record }) => ({ notification_message: inject(TextForms).strip(record!.notification_message) }),
    exit: 'list',
  },
  view: {
    track: 'NOTIFICATION_VIEW',
    title: () => '',
    opened: (record) => {
      // Fetched before the request starts, because `inject` would throw in the `catch` callback,
      // which runs later.
      const logger = inject(LoggerService);
      // Opening a notification marks it as read. Nothing waits for this, and a failure is only
      // logged, so the page stays usable without it.
      service()
        .getStatusUpdate(record, true)
        .catch((error: unknown) => logger.setLoggerError('NotificationViewComponent', 'getReadNotifications', error));
    },
  },
});
