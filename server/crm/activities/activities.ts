import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { activity, type ActivitySubject } from '../../../domain/crm/activities/activity.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { badRequest, notFound, Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import type { Work } from '../../engine/work.ts';
import { aboutOpenRecords, checkedObject } from '../../notifications/index.ts';

async function refuseUnlessEnabled(page: string, enterpriseId: number, { records }: Work): Promise<void> {
  const [settings] = await sharedRecords(records, moduleSettings, enterpriseId, [
    { path: 'module.page_name', is: page },
  ]);
  const isOn = settings?.module_settings.some(({ field, is_enabled }) => field === 'is_activity_enabled' && is_enabled);
  if (!isOn) throw badRequest('The records of this page take no activities');
}

/** The activities about one record, if any page keeps some. */
function aboutRecord({ _id }: StoredRecord, { path }: AnyCore, { server }: Work): Condition | undefined {
  const pages = server.areas.all('page').flatMap(({ page, tables }) => (tables[0] === path ? page : []));
  const all = [
    { path: 'object.object_id', is: _id },
    { path: 'object.object_type.page_name', is: pages },
  ];
  return pages.length ? { all } : undefined;
}

export default collection(activity, {
  // Notes about employees are not for all who keep some about customers.
  visible: (asked) => aboutOpenRecords(asked, activity, 'created_by._id', 'assigned_to.user_profile_id'),
  sort: 'createdAt$-1',
  sortAs: { 'types.lookup_name': 'type.lookup_name', CREATION_DATE: 'createdAt' },
  adapt({ body: { enterpriseData, object, ...body }, before }) {
    // What an activity is about, and whose it is, stay as they were.
    return before ? body : { ...(!!enterpriseData && { enterprise: enterpriseData }), ...body, object };
  },
  async beforeWrite({ draft, work, before }) {
    if (before) return;
    draft.object = await checkedObject(work, draft.object);
    await refuseUnlessEnabled(draft.object.object_type.page_name, draft.enterprise!.enterprise_id, work);
  },
  present({ records: activities }) {
    for (const one of activities)
      Object.assign(one, {
        CREATION_DATE: one.createdAt,
        DESCRIPTION: one.description,
        createdBy: { FULL_NAME: [one.created_by?.f_name, one.created_by?.l_name].filter(Boolean).join(' ') },
        types: { NAME: one.type?.lookup_name ?? '' },
        callTypes: { NAME: one.call_type?.lookup_name ?? '' },
      });
  },
  reads: {
    subject: {
      right: 'VIEW',
      async run({ work, query: { object_type, object_id } }): Promise<ActivitySubject> {
        const object = await checkedObject(work, { object_type: { page_name: object_type }, object_id }).catch(
          (error: unknown) => Promise.reject(error instanceof Refusal ? notFound() : error),
        );
        return { _id: Number(object.object_id), object } as ActivitySubject;
      },
    },
  },
  /** They go by the new name of what they are about. */
  async otherWritten({ record, before, core, work }) {
    const [old, name] = [before, record].map((one) => String(valueAt(one, core.display) ?? '').slice(0, 200));
    const about = before && old !== name && aboutRecord(record, core, work);
    if (!about) return;
    await work.records.changeAll(activity, about, ({ object, updated_by }) => ({
      object: { ...object, object_name: name! },
      updated_by,
    }));
  },
  async otherRemoved({ record, core, work }) {
    const about = aboutRecord(record, core, work);
    if (about) await work.records.removeAll(activity, about);
  },
});
