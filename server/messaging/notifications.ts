import { notification, type Notification } from '../../domain/messaging/notification.ts';
import { notAllowed } from '../engine/http/refusal.ts';
import { page } from '../engine/pages/page.ts';
import { publication } from '../engine/publisher/publication.ts';
import { collection } from '../engine/records/collection.ts';
import { reachablePeople } from './reachable-people.ts';

/** Whom it was sent to and who has not read it yet, as profile ids: for the server alone. */
interface Kept extends Notification {
  addressed?: number[];
  unread_by?: number[];
}

const menuRoomOf = (profileId: number) => `${profileId}-menunotification`;

export default [
  page('NOTIFICATIONS', {
    names: { en: 'Notifications', hd: 'सूचनाएँ', sp: 'Notificaciones' },
    application: 'MESSAGING',
    tables: ['notifications'],
    access: { admin: ['CREATE', 'EDIT', 'DELETE', 'PUBLISH'], member: ['VIEW'], external: ['VIEW'] },
  }),

  collection<Kept>(notification, {
    owned: ['addressed', 'unread_by', 'is_read'],
    hidden: () => ['addressed', 'unread_by'],
    visible: ({ caller }) => ({ any: [{ path: 'addressed', is: caller.profileId }, { path: 'created_by._id', is: caller.profileId }] }),
    async beforeWrite(draft, work, before) {
      const named = draft.notification_members?.map((member) => Number(member['user_profile.user_profile_id']));
      const people = named ? (await reachablePeople(work, named.filter(Number.isSafeInteger))).map((person) => person._id) : (before?.addressed ?? []);
      const isOut = draft.is_published ?? before?.is_published ?? false;
      const known = before?.is_published ? (before.addressed ?? []) : [];
      draft.addressed = people;
      draft.unread_by = isOut ? people.filter((id) => !known.includes(id) || before?.unread_by?.includes(id)) : [];
    },
    afterWrite({ unread_by = [] }, work) {
      work.afterCommit(() => {
        for (const id of unread_by) work.server.sockets.toProfiles([id], menuRoomOf(id), { msg: { notifyroom: menuRoomOf(id) } });
      });
    },
    present(records, { caller }) {
      for (const record of records) {
        record.is_read = !record.unread_by?.includes(caller.profileId);
        delete record.addressed;
        delete record.unread_by;
      }
    },
    actions: {
      /** Marks it read or unread for the person who asks. */
      read: {
        async run(work, { id, record, body }) {
          const me = work.caller.profileId;
          if (!record?.addressed?.includes(me)) throw notAllowed();
          const others = (record.unread_by ?? []).filter((one) => one !== me);
          const is_read = body['is_read'] !== false;
          await work.records.update<Kept>(notification, id!, { unread_by: is_read ? others : [...others, me] });
          return { _id: id, is_read };
        },
      },
    },
  }),

  publication('unread_notifications', {
    from: ['notifications', 'enterprises'],
    async files({ tx }, enterpriseId) {
      const rows = await tx.query<{ person: string; unread: number }>(
        `select person, count(*)::int as unread from records, jsonb_array_elements_text(data -> 'unread_by') person
         where collection = '${notification.path}' and enterprise_id = $1 group by person`,
        [enterpriseId],
      );
      return { 'notifications/UnreadCounts.json': Object.fromEntries(rows.map(({ person, unread }) => [person, unread])) };
    },
  }),
];
