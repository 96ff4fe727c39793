import { flag, list, lookup, object, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** The page and the record that a message is about. */
export interface ObjectReference {
  object_type: { page_id: number; page_name: string; page_display_name?: string };
  object_id: number | string;
  object_name: string;
}

/** Tells members of an enterprise about one record. */
export interface Notification extends TenantRecord {
  object: ObjectReference;
  notification_type?: LookupRef;
  notification_message: string;
  notification_image_path?: string;
  notification_image_name?: string;
  notification_members: { 'user_profile.user_profile_id': number }[];
  is_published: boolean;
  /** Whether the person who asks has read it. */
  is_read?: boolean;
}

export const notification = core<Notification>({
  path: 'notifications',
  display: 'notification_message',
  search: ['notification_message', 'object.object_name'],
  page: 'NOTIFICATIONS',
  fields: {
    object: object({ required: true }),
    notification_type: lookup('NOTIFICATION_TYPES'),
    notification_message: text({ required: true, max: 2000 }),
    notification_members: list({ required: true }),
    is_published: flag(false),
  },
  indexed: ['is_published', 'notification_type.lookup_name', 'object.object_name'],
});
