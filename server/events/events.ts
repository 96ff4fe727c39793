import { event } from '../../domain/events/event.ts';
import { page } from '../engine/pages/page.ts';
import { collection } from '../engine/records/collection.ts';
import { seed } from '../engine/seeds/seed.ts';
import { DEMO_ENTERPRISES, PLATFORM } from '../tenants/demo-enterprises.ts';
import { keepScene, storyOf, type Scene } from '../tenants/scenes.ts';

interface FirstEvent {
  readonly name: string;
  readonly about: string;
  /** Counted from the first start. */
  readonly days: number;
  readonly hour: number;
  readonly hours: number;
  readonly place?: string;
  /** Without one, lists show the enterprise's own picture. */
  readonly scene?: Scene;
}

const SCHOOL: readonly FirstEvent[] = [
  { name: 'Open evening', about: 'Parents meet teachers, with tea.', days: 6, hour: 13, hours: 2, place: 'Main hall', scene: 'people' },
  { name: 'Sports day', about: 'Running, jumping and a tug of war.', days: 20, hour: 4, hours: 6, place: 'Running track', scene: 'track' },
  { name: 'Summer fair', about: 'Music, food and games for all ages.', days: 48, hour: 5, hours: 8, scene: 'fair' },
  { name: 'Reading night', about: 'Bring a sleeping bag and your favourite book.', days: 75, hour: 14, hours: 12, place: 'Library', scene: 'books' },
];
const COMPANY: readonly FirstEvent[] = [
  { name: 'First-aid course', about: 'Refresh what you know. Places for twelve people.', days: 8, hour: 8, hours: 4, place: 'Training room', scene: 'people' },
  { name: 'Guided tour of the yard', about: 'For families and friends.', days: 24, hour: 13, hours: 2, place: 'Main gate', scene: 'quay' },
  { name: 'Summer party', about: 'With a live band and the big grill.', days: 52, hour: 15, hours: 7, scene: 'fair' },
];
const OFFICE: readonly FirstEvent[] = [
  { name: 'Questions and answers for administrators', about: 'Bring what you always wanted to ask.', days: 10, hour: 14, hours: 1, scene: 'people' },
  { name: 'What comes next', about: 'A look at the plans for the coming months.', days: 40, hour: 14, hours: 1, scene: 'calendar' },
];

export default [
  collection(event, {
    access: { read: 'right' },
    sort: 'start_datetime$1',
    filters: {
      /** Active events are still to come or going on. */
      status: (value, { now }) =>
        value === 'ACTIVE'
          ? { all: [{ path: 'end_datetime', from: now.toISOString() }, { path: 'is_enabled', is: true }, { not: { path: 'is_canceled', is: true } }] }
          : undefined,
    },
  }),
  page('EVENTS', {
    names: { en: 'Events', hd: 'कार्यक्रम', sp: 'Eventos' },
    application: 'EVENTS',
    tables: ['events'],
    access: { guest: ['VIEW'] },
  }),
  seed('events', 31, async ({ work, addAll, enterprise, lookup, daysFromNow }) => {
    for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
      const stories = storyOf(demo, { school: SCHOOL, company: COMPANY, platform: OFFICE });
      const events = stories.map(async ({ name, about, days, hour, hours, place, scene }) => {
        const picture = scene && (await keepScene(work, event.path, demo, scene));
        return {
          enterprise: enterprise(demo.id),
          event_name: name,
          description: about,
          privacy_type: lookup('EVENT_TYPES', 'PUBLIC'),
          event_location_type: lookup('EVENT_LOCATIONS', place ? 'INTERNAL' : 'EXTERNAL'),
          ...(place && { facility: { facility_id: '' as const, facility_name: place } }),
          start_datetime: daysFromNow(days, hour),
          end_datetime: daysFromNow(days, hour + hours),
          event_image_path: picture?.folder ?? '',
          event_image_name: picture?.file ?? '',
          is_enabled: true,
        };
      });
      await addAll(event, await Promise.all(events));
    }
  }),
];
