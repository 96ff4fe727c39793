import type { EventMemberStatus } from '../../domain/events/event-registration.ts';
import type { Scene } from '../admin/tenants/scenes.ts';

export interface EventStory {
  readonly name: string;
  readonly about: string;
  /** Counted from the first start. Without an hour (UTC) the event has just begun. */
  readonly days: number;
  readonly hour?: number;
  readonly hours: number;
  /** A facility, a venue with its street, or the end of an online address. */
  readonly place?: string;
  readonly venue?: string;
  readonly street?: string;
  readonly online?: string;
  readonly scene?: Scene;
  /** The accounts of the owner and the coordinators, who all take part. */
  readonly by: string;
  readonly with?: readonly string[];
  readonly groups?: readonly string[];
  readonly isPrivate?: true;
  readonly seats: number;
  readonly fee?: string;
  readonly canceled?: string;
  readonly bring?: string;
  readonly people: { readonly [status in EventMemberStatus]?: readonly string[] };
}

const RIDGE: readonly EventStory[] = [
  {
    name: 'Book week',
    about: 'Swap shelves, lunchtime readings and a quiz on the last day. Check in at the desk.',
    days: 0,
    hours: 46,
    place: 'Library',
    scene: 'books',
    by: 'ridge.admin',
    with: ['miriam.adler'],
    seats: 40,
    people: { is_active: ['ridge.member', 'hana.sato', 'isla.murray', 'chloe.dubois'] },
  },
  {
    name: 'Open evening',
    about: 'Parents meet teachers, with tea. The Science Club shows its weather station.',
    days: 6,
    hour: 13,
    hours: 2,
    place: 'Main hall',
    scene: 'people',
    by: 'ridge.admin',
    with: ['grace.liu'],
    seats: 120,
    people: {
      is_active: ['paula.fernandes', 'daniel.reyes', 'ridge.coach', 'aisha.khan'],
      is_requested: ['vikram.nair', 'ben.okafor'],
      is_invited: ['ridge.member', 'leo.martins'],
      is_rejected: ['wes.carter'],
      is_canceled: ['mateo.silva'],
    },
  },
  {
    name: 'Study evening: chemistry',
    about: 'We go through last year’s paper together. Bring your questions.',
    days: 3,
    hour: 13,
    hours: 1.5,
    online: 'ridge-chemistry',
    by: 'ridge.member',
    groups: ['Class of 2027'],
    isPrivate: true,
    seats: 8,
    people: { is_active: ['aisha.khan'], is_invited: ['ridge.athlete'] },
  },
  {
    name: 'Trip to the planetarium',
    about: 'The bus leaves from the main gate. The fee covers the ride and the show.',
    days: 12,
    hour: 3,
    hours: 6,
    venue: 'City planetarium',
    street: '30 Observatory Road',
    scene: 'map',
    by: 'grace.liu',
    with: ['ridge.admin'],
    seats: 24,
    fee: '350',
    bring: 'A packed lunch and a notebook',
    people: { is_active: ['aisha.khan', 'ben.okafor'], is_requested: ['hana.sato'], is_invited: ['ridge.athlete'] },
  },
  {
    name: 'Shooting clinic',
    about: 'A small group, an hour and a half, and three hundred free throws.',
    days: 9,
    hour: 11,
    hours: 1.5,
    place: 'Gymnasium',
    scene: 'match',
    by: 'ridge.coach',
    groups: ['Basketball'],
    seats: 4,
    people: { is_active: ['ridge.athlete', 'leo.martins', 'noor.haddad'] },
  },
  {
    name: 'Sports day',
    about: 'Running, jumping and a tug of war.',
    days: 20,
    hour: 4,
    hours: 6,
    place: 'Running track',
    scene: 'track',
    by: 'ridge.coach',
    with: ['ridge.admin'],
    seats: 200,
    bring: 'Trainers, a cap and a water bottle',
    people: {
      is_active: ['ridge.athlete', 'leo.martins', 'noor.haddad', 'mateo.silva', 'ridge.fan'],
      is_requested: ['ridge.member'],
    },
  },
  {
    name: 'Summer fair',
    about: 'Music, food and games for all ages.',
    days: 48,
    hour: 5,
    hours: 8,
    venue: 'Ridge Park',
    street: '2 Ridge Road',
    scene: 'fair',
    by: 'ridge.admin',
    with: ['paula.fernandes'],
    seats: 400,
    people: { is_active: ['jonas.weber', 'amara.diallo', 'chloe.dubois'] },
  },
  {
    name: 'Stargazing on the sports field',
    about: 'Two telescopes and hot chocolate.',
    days: 2,
    hour: 14,
    hours: 2,
    place: 'Running track',
    by: 'grace.liu',
    groups: ['Science Club'],
    seats: 20,
    canceled: 'BAD_WEATHER',
    people: { is_active: ['ridge.member', 'ben.okafor'] },
  },
  {
    name: 'Reading night',
    about: 'Bring a sleeping bag and your favourite book.',
    days: -14,
    hour: 14,
    hours: 12,
    place: 'Library',
    scene: 'books',
    by: 'ridge.admin',
    with: ['ridge.member'],
    seats: 30,
    people: { is_active: ['hana.sato', 'isla.murray', 'mateo.silva'] },
  },
];

const HARBOUR: readonly EventStory[] = [
  {
    name: 'First-aid course',
    about: 'Refresh what you know. Places for twelve people.',
    days: 8,
    hour: 8,
    hours: 4,
    place: 'Training room',
    scene: 'people',
    by: 'harbour.admin',
    with: ['ingrid.solberg'],
    seats: 12,
    people: {
      is_active: ['marco.bianchi', 'yusuf.demir'],
      is_invited: ['harbour.employee'],
      is_requested: ['kofi.mensah'],
    },
  },
  {
    name: 'Guided tour of the yard',
    about: 'For families and friends.',
    days: 24,
    hour: 13,
    hours: 2,
    place: 'Main gate',
    scene: 'quay',
    by: 'lena.hoffmann',
    seats: 30,
    people: { is_active: ['harbour.employee'] },
  },
  {
    name: 'Summer party',
    about: 'With a live band and the big grill.',
    days: 52,
    hour: 15,
    hours: 7,
    venue: 'Beach club at the old pier',
    street: 'Am Kai 21',
    scene: 'fair',
    by: 'harbour.admin',
    seats: 150,
    fee: '12.50',
    people: { is_active: ['lena.hoffmann', 'marco.bianchi'] },
  },
];

/** By the id of the demo enterprise. */
export const EVENT_STORIES: Readonly<Record<number, readonly EventStory[]>> = {
  0: [
    {
      name: 'Questions and answers for administrators',
      about: 'Bring what you always wanted to ask.',
      days: 10,
      hour: 14,
      hours: 1,
      online: 'administrators',
      scene: 'people',
      by: 'super.admin',
      seats: 50,
      people: { is_active: ['tech.help'] },
    },
    {
      name: 'What comes next',
      about: 'A look at the plans for the coming months.',
      days: 40,
      hour: 14,
      hours: 1,
      online: 'plans',
      scene: 'calendar',
      by: 'sub.admin',
      seats: 50,
      people: { is_invited: ['super.admin'] },
    },
  ],
  1: RIDGE,
  2: [
    {
      name: 'Open evening',
      about: 'Parents meet teachers, with tea.',
      days: 7,
      hour: 13,
      hours: 2,
      place: 'Main hall',
      scene: 'people',
      by: 'demo.admin',
      seats: 80,
      people: { is_active: ['priya.raman'], is_invited: ['demo.user'] },
    },
    {
      name: 'Planting day',
      about: 'Forty saplings for the lake shore. Bring gloves.',
      days: 18,
      hour: 4,
      hours: 4,
      venue: 'School garden',
      scene: 'fair',
      by: 'ella.novak',
      seats: 25,
      people: { is_active: ['sam.whitaker'] },
    },
  ],
  3: HARBOUR,
  4: [
    {
      name: 'Welcome morning',
      about: 'Coffee, a walk through the school, and time for questions.',
      days: 5,
      hour: 14,
      hours: 2,
      place: 'Main hall',
      scene: 'people',
      by: 'demo.admin',
      seats: 60,
      people: { is_active: ['theo.grant'], is_invited: ['demo.user'] },
    },
    {
      name: 'Book swap',
      about: 'Bring three, take three.',
      days: 21,
      hour: 20,
      hours: 2,
      place: 'Library',
      scene: 'books',
      by: 'ruth.ellison',
      seats: 30,
      people: {},
    },
  ],
};
