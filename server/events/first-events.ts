import { attributeDefinition } from '../../domain/admin/config/attribute-definition.ts';
import { eventRegistration, type EventMemberStatus } from '../../domain/events/event-registration.ts';
import { listOrderOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import { facility } from '../../domain/facilities/sites/facility.ts';
import { DEMO_ENTERPRISES, mailOf, PLATFORM, type DemoEnterprise } from '../admin/tenants/demo-enterprises.ts';
import { keepScene } from '../admin/tenants/scenes.ts';
import { pageIdOf } from '../engine/pages/page-id.ts';
import { seed, type SeedWork } from '../engine/seeds/seed.ts';
import { demoCommunity } from '../social/index.ts';
import { timesOf } from './event-checks.ts';
import { EVENT_STORIES, type EventStory } from './event-stories.ts';
import { newRegistration } from './own-registrations.ts';

type Cast = Awaited<ReturnType<typeof demoCommunity>>;

const HOUR = 3_600_000;

export async function eventOf(
  story: EventStory,
  demo: DemoEnterprise,
  cast: Cast,
  seeding: SeedWork,
): Promise<Partial<Event>> {
  const { work, enterprise, lookup, daysFromNow } = seeding;
  const { name, days, hour, hours, place, venue, online, scene, canceled } = story;
  const start = daysFromNow(days, hour ?? work.now.getUTCHours() - 1);
  const times = timesOf(start, hours * 60, work.now);
  // Who comes late may still join an event that is under way.
  const closes = days > 0 ? Date.parse(times.start_datetime) - HOUR : Date.parse(times.end_datetime) - HOUR / 2;
  const picture = scene && (await keepScene(work, event, demo, scene));
  const held =
    place &&
    (await work.records.first(facility, {
      all: [
        { path: 'enterprise.enterprise_id', is: demo.id },
        { path: 'facility_name', is: place },
      ],
    }));
  const { line, city, zip, country, dial, phone } = demo.address;
  return {
    enterprise: enterprise(demo.id),
    event_name: name,
    description: story.about,
    organizer: cast.named(story.by),
    coordinators: (story.with ?? []).map(cast.named),
    created_by: cast.author(story.by),
    group: (story.groups ?? ['All']).map(cast.group).map(({ _id, group_name }) => ({ group_id: _id, group_name })),
    invite_all: false,
    privacy_type: lookup('EVENT_TYPES', story.isPrivate ? 'PRIVATE' : 'PUBLIC'),
    event_location_type: lookup('EVENT_LOCATIONS', held ? 'INTERNAL' : online ? 'ONLINE' : 'EXTERNAL'),
    ...(held && { facility: { facility_id: held._id, facility_name: place }, settings: held.settings }),
    event_url: online && `https://meet.example.org/${online}`,
    address: online
      ? {}
      : {
          venue: place ?? venue,
          address_line1: story.street ?? line,
          city,
          ZIP: zip,
          country: lookup('COUNTRIES', country),
        },
    contact: { phone_country_code: lookup('COUNTRY_CODES', dial), phone, email: mailOf(demo) },
    ...times,
    list_order: listOrderOf({ ...times, is_canceled: !!canceled }, work.now),
    registration_close_datetime: new Date(closes).toISOString(),
    registration_fee: story.fee ?? '0',
    currency: lookup('CURRENCIES', demo.currency),
    seat_limit: story.seats,
    seat_limit_buffer_percentage: 0,
    period: lookup('EVENT_PERIOD', 'ONCE'),
    ...(canceled && { is_canceled: true, reason_cancel: lookup('REASONS_EVENT_CANCEL', canceled) }),
    event_image_path: picture?.folder ?? '',
    event_image_name: picture?.file ?? '',
    attributes: story.bring ? [{ _id: 1, attribute_name: 'WHAT_TO_BRING', attribute_values: [story.bring] }] : [],
    is_enabled: true,
  };
}

export default seed('events with their members', 31, async (seeding) => {
  const { work, add, addAll, enterprise, lookup } = seeding;
  await add(attributeDefinition, {
    enterprise: enterprise(1),
    page_name: { page_id: pageIdOf('EVENTS'), page_name: 'EVENTS', page_display_name: 'Events' },
    attribute_name: 'WHAT_TO_BRING',
    attribute_display_name: 'What to bring',
    attribute_type: lookup('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
    attribute_group: lookup('ATTRIBUTE_GROUPS', 'GENERAL'),
    sequence_order: 1,
    is_enabled: true,
    is_mandatory: false,
    is_field_level_attribute: false,
  });
  for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
    const cast = await demoCommunity(work, demo.id);
    const stories = EVENT_STORIES[demo.id] ?? [];
    const drafts = [];
    for (const story of stories) drafts.push(await eventOf(story, demo, cast, seeding));
    const events = await addAll(event, drafts);
    const registrations = stories.flatMap(({ by, with: helpers = [], people, fee }, i) => {
      const made = events[i]!;
      const all = { ...people, is_active: [by, ...helpers, ...(people.is_active ?? [])] };
      return (Object.entries(all) as [EventMemberStatus, string[]][]).flatMap(([status, accounts]) =>
        accounts.map((account) => ({
          ...newRegistration(made, cast.named(account), status),
          ...(status === 'is_rejected' && { rejected_from: 'is_invited' as const }),
          ...(fee &&
            account !== by &&
            ['is_active', 'is_requested'].includes(status) && {
              payment: {
                transaction_type: lookup('TRANSACTION_TYPES', 'CASH'),
                amount: Number(fee),
                currency: made.currency,
                status: status === 'is_active' ? ('PAID' as const) : ('PENDING' as const),
              },
            }),
        })),
      );
    });
    await addAll(eventRegistration, registrations);
  }
});
