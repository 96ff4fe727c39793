import {
  effectiveMatrix,
  matrixOf,
  notificationSettings,
  type ModuleMatrix,
  type NotificationSettings,
} from '../../domain/notifications/notification-settings.ts';
import type { EnterpriseRef } from '../../domain/records/references.ts';
import { collection, type Collection } from '../engine/records/collection.ts';
import { enterpriseOf, listRecords } from '../engine/records/read-records.ts';
import { oversees } from '../engine/records/where-caller.ts';
import { mayActIn } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';

/** The record under this profile id holds the enterprise's mandatory flags. */
const EVERYBODY = 0;

const storedFor = (work: Work, enterpriseId: number, profileIds: readonly number[]) =>
  work.records.find(notificationSettings, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'user_profile_id', is: profileIds },
    ],
  });

/** Reads the settings of several people of one enterprise at once. */
export async function settingsOf(
  work: Work,
  enterpriseId: number,
  profileIds: readonly number[],
): Promise<(profileId: number) => ModuleMatrix> {
  const settled = { ...work, records: work.records.settled };
  const stored = await storedFor(settled, enterpriseId, [EVERYBODY, ...profileIds]);
  const byProfile = new Map(stored.map((one) => [one.user_profile_id, one]));
  return (profileId) => effectiveMatrix(byProfile.get(profileId), byProfile.get(EVERYBODY));
}

/** The stored record, which is made when there is none. */
async function recordOf(work: Work, enterprise: EnterpriseRef, user_profile_id: number) {
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`notification settings ${user_profile_id}`]);
  const [stored] = await storedFor(work, enterprise.enterprise_id, [user_profile_id]);
  const notifications_json = { module_names: effectiveMatrix() };
  return stored ?? work.records.insert(notificationSettings, { enterprise, user_profile_id, notifications_json });
}

const settings: Collection<NotificationSettings> = collection(notificationSettings, {
  scope: 'settings',
  access: { create: 'nobody', remove: 'nobody' },
  visible: ({ work: { caller } }) => ({ path: 'user_profile_id', is: caller.profileId }),
  reads: {
    list: {
      right: 'VIEW',
      async run({ work, query }) {
        const { caller, server } = work;
        const enterprise = await enterpriseOf(work, query['enterprise.enterprise_id']);
        const id = enterprise.enterprise_id;
        if (mayActIn(caller, id) && !(await storedFor(work, id, [caller.profileId])).length)
          await server.write(caller, (writing) => recordOf(writing, enterprise, caller.profileId));
        return listRecords(server.collection(notificationSettings.path)!, query, work);
      },
    },
  },
  async beforeWrite({ draft, work, before }) {
    if (!draft.notifications_json) return;
    const notifications_json = (draft.notifications_json = { module_names: matrixOf(draft) });
    const { enterprise } = before!;
    // Everybody has these settings for themself: what others must be told is for those who tell people something.
    if (!(await oversees(work, enterprise.enterprise_id, 'NOTIFICATIONS', 'PUBLISH'))) return;
    const { _id } = await recordOf(work, enterprise, EVERYBODY);
    await work.records.update(notificationSettings, _id, { notifications_json });
  },
  async present({ records, work }) {
    for (const record of records) {
      const [enterprises] = await storedFor(work, record.enterprise.enterprise_id, [EVERYBODY]);
      record.notifications_json = { module_names: effectiveMatrix(record, enterprises) };
    }
  },
});

export default settings;
