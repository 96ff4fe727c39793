import { flag, text } from '../../domain/records/fields.ts';
import { moduleOf } from '../../domain/notifications/notification-settings.ts';
import { targetOf } from '../../domain/notifications/notification-targets.ts';
import {
  inboxOf,
  MEMBER_KEY,
  memberNames,
  notification,
  type Notification,
} from '../../domain/notifications/notification.ts';
import type { ObjectReference } from '../../domain/notifications/object-reference.ts';
import { badRequest } from '../engine/http/refusal.ts';
import { collection, action } from '../engine/records/collection.ts';
import type { Work } from '../engine/work.ts';
import { deliver, readersAmong, readStatus, signal } from './deliver.ts';
import { removeNotifications, withdraw } from './notify.ts';
import { checkedObject, collectionOf, objectTypeOf, pagesOf } from './object-references.ts';
import { tellOfRegistration, tellOfRemoval } from './registration-notices.ts';

const MOST_MEMBERS = 1000;

/** The author, and those of the named people who belong to the notification's enterprise. */
async function membersAmong(work: Work, named: readonly unknown[], enterpriseId: number) {
  if (named.length > MOST_MEMBERS) throw badRequest('Too many members');
  const ids = named.map((member) => Number((member as Record<string, unknown> | null)?.[MEMBER_KEY]));
  const others = (await readersAmong(work, ids)).filter((one) => one.enterprise.enterprise_id === enterpriseId);
  return {
    notification_members: [work.caller.profileId, ...others.map((one) => one._id)].map((id) => ({ [MEMBER_KEY]: id })),
    member_names: memberNames(others),
  };
}

/**
 * Several pages list the same records, such as "Live events" and "Events". Only under the records' own page does a
 * notification obey people's settings, open its record and go when that is deleted.
 */
function underOwnPage(work: Work, object: ObjectReference): ObjectReference {
  const chosen = object.object_type.page_name;
  const page = work.server.collection(collectionOf(work, chosen)!.core.path)?.core.page;
  if (!page || moduleOf(chosen)) return object;
  const own = { ...object, object_type: objectTypeOf(work, page) };
  return targetOf({ object: own }) ? own : object;
}

async function publish(work: Work, draft: Notification): Promise<Notification> {
  const { _id, object, notification_type, notification_message, notification_members, enterprise } = draft;
  const published = await work.records.update(notification, _id, {
    is_published: true,
    read_status: await readStatus(work, false),
  });
  const members = notification_members.map((member) => member[MEMBER_KEY]);
  await deliver(
    work,
    members,
    { object, notification_type, notification_message, copy_of: _id },
    enterprise.short_name,
  );
  signal(work, draft.user_profile_id);
  return published;
}

export default [
  collection(notification, {
    visible: ({ work: { caller } }) => inboxOf(caller.profileId),
    sort: 'createdAt$-1',
    sortAs: { read_status: 'read_status.lookup_name', notification_status: 'is_published' },
    async beforeWrite({ draft, work, before }) {
      if (before) return;
      const enterpriseId = draft.enterprise!.enterprise_id;
      draft.object = underOwnPage(work, await checkedObject(work, draft.object));
      Object.assign(draft, await membersAmong(work, draft.notification_members ?? [], enterpriseId));
      draft.user_profile_id = work.caller.profileId;
      draft.read_status = await readStatus(work, false);
      draft.is_published = false;
      draft.is_authored = true;
    },
    async afterWrite({ record: { _id, notification_type, notification_message }, work, before }) {
      if (!before) signal(work, work.caller.profileId);
      if (!before?.is_published) return;
      const copies = await work.records.find(notification, { path: 'copy_of', is: _id });
      const changes = { notification_type, notification_message };
      await work.records.updateAll(notification, new Map(copies.map((copy) => [copy._id, changes])));
      for (const copy of copies) signal(work, copy.user_profile_id);
    },
    async beforeRemove({ record: { _id, ...record }, work }) {
      const { user_profile_id, notification_type, is_authored, copy_of } = record;
      const isFollowed = ['REQUEST', 'MENTION'].includes(notification_type?.lookup_name ?? '');
      await removeNotifications(work, { path: 'copy_of', is: _id });
      if (isFollowed && !is_authored && !copy_of)
        await work.records.insert(notification, { ...record, is_withheld: true, is_cleared: true });
      signal(work, user_profile_id);
    },
    otherWritten: tellOfRegistration,
    async otherRemoved(removal) {
      const { record, core, work } = removal;
      const page = pagesOf(work, core);
      if (page.length) await withdraw(work, { page, id: record._id });
      await tellOfRemoval(removal);
    },
    present({ records }) {
      for (const record of records) record.notification_status = record.is_published ? 'PUBLISH' : 'DRAFT';
    },
    actions: {
      read: action({
        openTo: 'own',
        takes: { is_read: flag(true), 'read_status.lookup_name': text() },
        async run({ work, id, record, values }) {
          const is_read = values.is_read && values.read_status?.lookup_name !== 'UNREAD';
          const read_status = await readStatus(work, is_read);
          // Reading is no edit: the record keeps its last editor.
          await work.records.update(notification, id!, { read_status, updated_by: record!.updated_by });
          signal(work, work.caller.profileId);
          return { _id: id, is_read, read_status };
        },
      }),
      publish: {
        async run({ work, record }) {
          const { _id, is_published } = await publish(work, record!);
          return { _id, is_published };
        },
      },
    },
  }),
];
