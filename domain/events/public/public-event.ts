import type { Facility } from '../../facilities/sites/facility.ts';
import { core } from '../../records/record-core.ts';
import type { Event } from '../event.ts';

/** Where a public event takes place: its facility, or else its venue. */
export type PublicPlace = Partial<
  Pick<
    Facility,
    | 'facility_name'
    | 'contact_details'
    | 'facility_image_file_path'
    | 'facility_image_file_name'
    | 'facility_icon_file_name'
  > & { name: Record<string, string> }
>;

/** An event as it is published. It names none of its people. */
export interface PublicEvent extends Pick<
  Event,
  | '_id'
  | 'event_name'
  | 'description'
  | 'address'
  | 'event_location_type'
  | 'start_datetime'
  | 'end_datetime'
  | 'registration_close_datetime'
  | 'count_active_registrations'
  | 'is_canceled'
> {
  /** Its name by language. */
  name: Record<string, string>;
  Venue: string;
  /** The facility's id. */
  fleetId?: number;
  facility: { facilityObj: PublicPlace; visuals: NonNullable<Facility['visuals']> };
  visuals: { thumbnailPath?: string }[];
  properties: { fleetTypeDisplayName: string };
}

/** The number on which an enterprise takes calls about its public events. */
export interface EnterprisePhone {
  workNumber: string;
  /** Such as "+91 - India". */
  workNumberCountrycode: string;
}

export const publicEvent = core<Event>({
  path: 'publicevents',
  display: 'event_name',
  page: 'PUBLIC_EVENTS',
  fields: {},
});

export const nameIn = (language: string, names: Record<string, string> | undefined, otherwise = ''): string =>
  names?.[language] || otherwise;

export const countryCodeOf = (phone: EnterprisePhone | undefined): string =>
  phone?.workNumberCountrycode.split(' - ')[0] ?? '';

export type PromotionsRead = 'pending' | 'read' | 'failed' | 'offline';

/** The path of the picture above an event. It depends on the replies, not on their order. */
export function headerImageOf(
  { visuals, facility }: Pick<PublicEvent, 'visuals' | 'facility'>,
  promotions: PromotionsRead,
  isDevice: boolean,
  topImage = '',
): string {
  if (promotions === 'offline' && !isDevice && topImage) return topImage;
  if (visuals.length && promotions === 'pending') return '';
  if (visuals.length && promotions === 'read') return (!isDevice && visuals[0]!.thumbnailPath) || '';
  const [first] = facility.visuals;
  return first?.visual_file_path ? `${first.visual_file_path}/${first.visual_file_name}` : '';
}
