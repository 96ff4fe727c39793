import type { ObjectReference } from '../../notifications/object-reference.ts';
import { lastDays } from '../../records/criteria.ts';
import { datetime, lookup, object, person, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, StoredRecord, TenantRecord } from '../../records/references.ts';

/** A note about a call, a meeting or a required action, kept against one record of any kind. */
export interface ActivityMemo extends TenantRecord {
  object: ObjectReference;
  description: string;
  type?: LookupRef;
  call_type: LookupRef;
  script: LookupRef;
  action?: LookupRef;
  required_date?: string;
  assigned_to: { user_profile_id: number; f_name: string; l_name: string };
  status?: LookupRef;
  /** Replies repeat `createdAt` under this name. */
  CREATION_DATE?: string;
  createdBy?: { FULL_NAME: string };
}

/** The record that a page of activities is about. */
export interface ActivitySubject extends StoredRecord {
  object: ObjectReference;
}

export const activity = core<ActivityMemo>({
  path: 'activities',
  page: 'ACTIVITIES',
  display: 'description',
  search: ['description', 'object.object_name'],
  fields: {
    object: object({ required: true }),
    description: text({ required: true, max: 2000 }),
    type: lookup('ACTIVITY_TYPES'),
    call_type: lookup('ACTIVITY_CALL_TYPES', { required: true }),
    script: lookup('ACTIVITY_SCRIPT_TYPES', { required: true }),
    action: lookup('ACTIVITY_ACTIONS'),
    required_date: datetime(),
    assigned_to: person({ required: true }),
    status: lookup('ACTIVITY_STATUSES'),
  },
  indexed: [
    'object.object_id',
    'object.object_type.page_name',
    'object.object_name',
    'required_date',
    'type.lookup_name',
    'status.lookup_name',
  ],
  tiles: {
    TOTAL_ACTIVITIES: {},
    ...Object.fromEntries(
      [7, 30, 60, 120, 365].map((days) => [`TOTAL_ACTIVITIES_IN_LAST_${days}_DAYS`, { createdAt: lastDays(days) }]),
    ),
  },
  period: { start: 'createdAt', end: 'required_date' },
});
