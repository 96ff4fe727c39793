import { datetime, flag, image, lookup, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** Something that takes place at a time and a place, and that people can join. */
export interface Event extends TenantRecord {
  event_name: string;
  description: string;
  /** "PUBLIC" events are open to people who were not invited. */
  privacy_type: LookupRef;
  event_location_type: LookupRef;
  facility?: { facility_id: number | ''; facility_name: string };
  start_datetime: string;
  end_datetime: string;
  event_image_path: string;
  event_image_name: string;
  is_canceled?: boolean;
  is_enabled: boolean;
}

export const event = core<Event>({
  path: 'events',
  display: 'event_name',
  search: ['event_name', 'description'],
  page: 'EVENTS',
  json: 'eventsData',
  fields: {
    event_name: text({ required: true, max: 120 }),
    description: text({ max: 5000 }),
    privacy_type: lookup('EVENT_TYPES'),
    event_location_type: lookup('EVENT_LOCATIONS'),
    start_datetime: datetime({ required: true }),
    end_datetime: datetime({ required: true }),
    event_image_path: image('eventImage', 'event_image_name'),
    is_enabled: flag(true),
  },
  indexed: ['event_name', 'start_datetime', 'end_datetime'],
});
