import { expect, test } from 'vitest';
import type { Event } from '../../../../domain/events/event.ts';
import { eventTile, type TileContext } from './event-tile.ts';

const wide: TileContext = {
  isPhone: false,
  assets: 'https://files/',
  enterpriseImage: 'logo.svg',
  location: 'Location',
  shown: (date) => `<${date}>`,
};
const fair = { _id: 7, event_name: 'Fair', start_datetime: 'a', end_datetime: 'b' } as Event;

test.for<[string, Partial<Event>, Partial<TileContext>, object]>([
  [
    'without a place and a picture',
    {},
    {},
    { title: 'Fair', image: 'logo.svg', start: '<a>', end: '<b>', url: 'events/events/7/view' },
  ],
  [
    'with both',
    { facility: { facility_id: 3, facility_name: 'Hall' }, event_image_path: 'e', event_image_name: 'f.svg' },
    {},
    { title: 'Fair (Location: Hall)', image: 'https://files/e/f.svg' },
  ],
  ['with half a picture', { event_image_path: 'e' }, {}, { image: 'logo.svg' }],
  ['on a phone', {}, { isPhone: true }, { url: 'events/events/7/mobileview' }],
])('a tile %s', ([, more, context, expected]) => {
  expect(eventTile({ ...fair, ...more }, { ...wide, ...context })).toMatchObject(expected);
});
