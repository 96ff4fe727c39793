import type { Event } from '../../../../domain/events/event.ts';

export interface EventTile {
  readonly id: number;
  readonly title: string;
  readonly start: string;
  readonly end: string;
  /** The event's page, on phones the one that is made for them. */
  readonly url: string;
  readonly image: string;
}

export interface TileContext {
  readonly isPhone: boolean;
  /** Where the addresses of pictures begin. */
  readonly assets: string;
  /** Stands for events without a picture. */
  readonly enterpriseImage: string;
  /** What a place is called. */
  readonly location: string;
  /** A stored date as the person reads it. */
  shown(date: string): string;
}

export function eventTile(event: Event, { isPhone, assets, enterpriseImage, location, shown }: TileContext): EventTile {
  const { _id, event_name, facility, event_image_path: folder, event_image_name: file } = event;
  return {
    id: _id,
    title: facility?.facility_name ? `${event_name} (${location}: ${facility.facility_name})` : event_name,
    start: shown(event.start_datetime),
    end: shown(event.end_datetime),
    url: `events/events/${_id}/${isPhone ? 'mobileview' : 'view'}`,
    image: folder && file ? `${assets}${folder}/${file}` : enterpriseImage,
  };
}
