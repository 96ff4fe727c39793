import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { ACCESS_CHANGED } from '../../domain/constants/channels.ts';
import { notification } from '../../domain/notifications/notification.ts';
import type { StoredRecord } from '../../domain/records/references.ts';
import { openAmong } from '../engine/records/access.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Work } from '../engine/work.ts';
import { signal } from './deliver.ts';
import { type About, isAbout } from './notify.ts';
import { collectionsOf } from './object-references.ts';

/**
 * All that quotes a record, or asks for something there. What is the reader's own affair stays true, and so does that a record
 * is out of reach: such a notice leads elsewhere. What people write to each other is for whom they chose.
 */
const followsAccess: Condition = {
  all: [
    { not: { path: 'notification_type.lookup_name', is: ['UPDATE', 'PAYMENT', 'WARNING'] } },
    {
      not: {
        all: [
          { path: 'notification_type.lookup_name', is: 'CANCELLATION' },
          { path: 'route', contains: '/' },
        ],
      },
    },
    { not: { path: 'is_authored', is: true } },
    { not: { path: 'copy_of', from: '0' } },
    { not: { path: 'is_cleared', is: true } },
  ],
};

/** Others wait for a transaction, so those of a large group follow in more of them. */
const PEOPLE_AT_ONCE = 5;

export const readersOf = async ({ records }: Work, told: Condition): Promise<number[]> => [
  ...new Set((await records.findValues<[number]>(notification, told, ['user_profile_id'])).flat()),
];

/** All that these people were told, all that anybody was told of one record, or certain notifications. */
type Which = About | { readonly to: readonly number[] } | { readonly those: Condition };

function conditionOf(which: Which): Condition {
  if ('those' in which) return which.those;
  return 'page' in which ? isAbout(which) : { path: 'user_profile_id', is: which.to };
}

/**
 * Called when people may open less than before, or more. Notifications of what their reader can't open leave the inbox, and
 * come back with the access.
 */
export async function followAccess(work: Work, which: Which): Promise<void> {
  const asked = { all: [conditionOf(which), followsAccess] };
  // Their open pages read again, too.
  if (!('page' in which || 'those' in which))
    work.afterCommit(() => work.server.sockets?.toProfiles(which.to, ACCESS_CHANGED, {}));
  const told = await readersOf(work, asked);
  for (const id of told.slice(0, PEOPLE_AT_ONCE)) await followPerson(work, id, asked);
  const { server, caller } = work;
  const followRest = async () => {
    for (let next = PEOPLE_AT_ONCE; next < told.length && !server.isClosing; next += PEOPLE_AT_ONCE)
      await server.write(caller, async (more) => {
        for (const id of told.slice(next, next + PEOPLE_AT_ONCE)) await followPerson(more, id, asked);
      });
  };
  // Whoever has changed a large group needn't wait for them all.
  work.afterCommit(() => void followRest().catch((error: unknown) => server.log('following access', error)));
}

async function followPerson(work: Work, profileId: number, asked: Condition): Promise<void> {
  const { records, server, tx, now } = work;
  const home = (await records.get(userProfile, profileId))?.enterprise.enterprise_id;
  const caller = home === undefined ? undefined : await server.sessions.actingAs(tx, profileId, home, now);
  if (!caller) return;
  const theirs = { all: [{ path: 'user_profile_id', is: profileId }, asked] };
  const notices = await records.findValues<[page: string, about: number]>(notification, theirs, [
    'object.object_type.page_name',
    'object.object_id',
  ]);
  const closed = new Set<number>();
  for (const [page, some] of Map.groupBy(notices, ([name]) => name))
    for (const collection of collectionsOf(work, page)) {
      const found = await records.find<StoredRecord>(collection.core, { path: '_id', is: some.map(([, id]) => id) });
      const open = await openAmong(collection, { ...work, caller }, found);
      for (const { _id } of found) if (!open.has(_id)) closed.add(_id);
    }
  const changed = await records.changeAll(notification, theirs, ({ object, is_withheld }) => {
    const isClosed = closed.has(Number(object.object_id));
    return !!is_withheld === isClosed ? undefined : { is_withheld: isClosed };
  });
  if (changed.length) signal(work, profileId);
}
