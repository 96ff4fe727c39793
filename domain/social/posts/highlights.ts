import { isPlainDay, moved } from '../../dates/utc-offset.ts';
import { datetime, flag, lines, number } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import type { SettingsCore } from '../../records/record-core.ts';
import type { LookupRef } from '../../records/references.ts';

/** A record that administrators bring forward above the feed for a period. */
export interface HighlightEntry {
  object_type_obj: { page_name: string; _id: number };
  object_name_obj: { ID: number; _id: number };
  start_datetime: string;
  close_datetime: string;
  enabled: boolean;
}

/** An entry as its editor stores it. Several members repeat a value, because readers know it by different names. */
export interface ConfigHighlightEntry extends HighlightEntry {
  object_type: number;
  objectTypeName: string;
  object_type_Name: string;
  object_type_obj: HighlightEntry['object_type_obj'] & { page_id: number; page_display_name: string };
  object_name: number;
  object_Name: string;
  object_name_obj: HighlightEntry['object_name_obj'] & { NAME: string };
  /** The period as texts, in the editor's time zone. */
  start_date?: string;
  start_date_formate?: string;
  end_date?: string;
  end_date_formate?: string;
  Enabled: 'Yes' | 'No';
}

export const highlightsCore: SettingsCore<{ entries: ConfigHighlightEntry[] }> = {
  fields: {
    entries: lines<ConfigHighlightEntry>({
      withoutIds: true,
      fields: {
        object_type: number({ required: true }),
        object_name: number({ required: true }),
        start_datetime: datetime({ required: true }),
        close_datetime: datetime({ required: true }),
        enabled: flag(true),
      },
      unique: ['object_type', 'object_name'],
      rules: [endsAfter('start_datetime', 'close_datetime')],
    }),
  },
};

type Status = Pick<LookupRef, 'lookup_name'>;

export interface HighlightedEvent {
  _id: number;
  event_name: string;
  status?: Status;
  privacy_type?: Status;
  eventRegistrations?: { registration_status?: Status }[];
  count_active_registrations?: number;
  start_datetime: string;
  registration_close_datetime?: string;
  event_image_path?: string;
  event_image_name?: string;
}

/** What polls and surveys have in common. */
export interface Scheduled {
  is_enabled?: boolean;
  is_canceled?: boolean;
  start_datetime: string;
  end_datetime: string;
}

export interface HighlightedSurvey extends Scheduled {
  survey_name: string;
  organizer?: { user_id?: number; user_profile_id?: { _id: number } };
  status?: Status;
  survey_image_path?: string;
  survey_image_name?: string;
}

/** The first and the last day count. `offset` is the reader's, in minutes. */
export function isHighlightedToday(entry: HighlightEntry, now: Date, offset: number): boolean {
  const dayOf = (date: Date, minutes: number) => Math.floor(moved(date, minutes).getTime() / 86_400_000);
  const [first, last] = [entry.start_datetime, entry.close_datetime]
    .map((text) => new Date(text))
    .map((date) => dayOf(date, isPlainDay(date) ? 0 : offset)) as [number, number];
  return entry.enabled === true && first <= dayOf(now, offset) && dayOf(now, offset) <= last;
}

/** What an event's card offers the reader; nothing when the event is passed over. */
export function eventOffer(event: HighlightedEvent): 'accept' | 'register' | 'view' | undefined {
  if (['CLOSED', 'CANCELLED'].includes(event.status?.lookup_name ?? '')) return undefined;
  const [own] = event.eventRegistrations ?? [];
  if (!own) return event.privacy_type?.lookup_name === 'PUBLIC' ? 'register' : 'view';
  const status = own.registration_status?.lookup_name;
  return status === 'INVITED' ? 'accept' : status === 'ACTIVE' ? 'view' : undefined;
}

export const isActive = (status: Status | undefined): boolean => status?.lookup_name.toUpperCase() === 'ACTIVE';

/** A poll or survey qualifies only while it can be answered. */
export const isRunning = (one: Scheduled, now: Date): boolean =>
  one.is_enabled !== false &&
  !one.is_canceled &&
  new Date(one.start_datetime) <= now &&
  now < new Date(one.end_datetime);

/** The organizer isn't asked whether they have responded already. */
export const organizes = ({ organizer }: HighlightedSurvey, reader: { userId: number; profileId: number }): boolean =>
  organizer?.user_id === reader.userId || organizer?.user_profile_id?._id === reader.profileId;
