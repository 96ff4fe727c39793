import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import { publicEvent, type EnterprisePhone, type PublicEvent } from '../../../domain/events/public/public-event.ts';
import { typeWordOf } from '../../../domain/facilities/sites/facility-type.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { namesOf } from '../../../domain/facilities/sites/floors-data.ts';
import { badRequest, notAllowed, notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { page } from '../../engine/pages/page.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { view } from '../../engine/records/view.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { events } from '../events.ts';

/** Beyond this, the oldest events leave the list. */
const MOST_PUBLISHED = 5000;

const published: Condition = {
  all: [
    { path: 'privacy_type.lookup_name', is: 'PUBLIC' },
    { path: 'is_enabled', is: true },
  ],
};

/** The enterprise that a request names, or the caller's own. */
export function askedEnterprise({ caller }: Work, id: unknown): number {
  const asked = Number(id ?? caller.enterprise.enterprise_id);
  if (!Number.isSafeInteger(asked) || !mayActIn(caller, asked)) throw notAllowed();
  return asked;
}

export async function findPublished(work: Work, id: string | undefined): Promise<Event> {
  const found = await work.records.first(event, { all: [published, { path: '_id', is: id ?? '' }] });
  if (!found || !mayActIn(work.caller, found.enterprise.enterprise_id)) throw notFound();
  return found;
}

/** Where the facility has no picture or contact, or there is no facility, the event's own stand in. */
function publicCopy(one: Event, held: Facility | undefined): PublicEvent {
  const { event_image_path: folder, event_image_name: file } = one;
  const hasOwnPicture = !!held?.facility_image_file_name;
  const Venue = one.address?.venue || held?.facility_name || '';
  const { email, phone } = held?.contact_details ?? one.contact ?? {};
  return {
    _id: one._id,
    event_name: one.event_name,
    name: { en: one.event_name },
    description: one.description,
    // Events keep the longitude first, facilities the latitude.
    address: held?.address
      ? { ...held.address, geo_coordinates: held.address.geo_coordinates?.toReversed() }
      : one.address,
    event_location_type: one.event_location_type,
    start_datetime: one.start_datetime,
    end_datetime: one.end_datetime,
    registration_close_datetime: one.registration_close_datetime,
    count_active_registrations: one.count_active_registrations ?? 0,
    is_canceled: one.is_canceled,
    Venue,
    fleetId: held?._id,
    facility: {
      facilityObj: {
        facility_name: held?.facility_name ?? Venue,
        name: held && namesOf(held),
        contact_details: { email, phone },
        facility_image_file_path: hasOwnPicture ? held.facility_image_file_path : folder,
        facility_image_file_name: hasOwnPicture ? held.facility_image_file_name : file,
        facility_icon_file_name: held?.facility_icon_file_name,
      },
      visuals: held?.visuals ?? [],
    },
    visuals: folder && file ? [{ thumbnailPath: `${folder}/${file}` }] : [],
    properties: { fleetTypeDisplayName: typeWordOf(held?.facility_type?.facility_type_name ?? '') },
  };
}

async function publishedEvents(work: Work, enterpriseId: number): Promise<PublicEvent[]> {
  const rows = await work.records.find(
    event,
    { all: [published, { path: 'enterprise.enterprise_id', is: enterpriseId }] },
    { sort: 'start_datetime$-1', limit: MOST_PUBLISHED },
  );
  const ids = new Set(rows.flatMap((one) => one.facility?.facility_id ?? []));
  const facilities = await work.records.find(facility, { path: '_id', is: [...ids] });
  const byId = new Map<number | undefined, Facility>(facilities.map((one) => [one._id, one]));
  const isOver = ({ end_datetime, is_canceled }: Event) => !!is_canceled || end_datetime <= work.now.toISOString();
  // A month's page starts with what one can still go to.
  return rows
    .toReversed()
    .toSorted((a, b) => Number(isOver(a)) - Number(isOver(b)))
    .map((one) => publicCopy(one, byId.get(one.facility?.facility_id)));
}

/** The office's number alone: the rest of an enterprise's contact stays private. */
async function phoneOf({ records }: Work, enterpriseId: number): Promise<EnterprisePhone | undefined> {
  const { phone, phone_country_code: country } = (await records.get(enterprise, enterpriseId))?.contact_details ?? {};
  if (!phone) return undefined;
  return { workNumber: phone, workNumberCountrycode: country?.lookup_name?.replace('-', ' - ') ?? '' };
}

/** For the map's popup: the first public event at a facility within a span, or else the next one, and their number. */
async function heldAt(work: Work, facilityId: number, from = work.now, to?: Date) {
  const { caller, server } = work;
  const held = Number.isSafeInteger(facilityId) ? await work.records.get(facility, facilityId) : undefined;
  if (!held || !mayActIn(caller, held.enterprise.enterprise_id)) throw notFound();
  if (!(await server.rights.can(caller, 'PUBLIC_EVENTS', 'VIEW', held.enterprise.enterprise_id))) throw notAllowed();
  const all: Condition[] = [
    published,
    { path: 'enterprise.enterprise_id', is: held.enterprise.enterprise_id },
    { path: 'facility.facility_id', is: facilityId },
    { not: { path: 'is_canceled', is: true } },
    { path: 'end_datetime', from: from.toISOString() },
    ...(to ? [{ path: 'start_datetime', to: to.toISOString() }] : []),
  ];
  const found = await work.records.find(event, { all }, { sort: 'start_datetime$1', limit: MOST_PUBLISHED });
  if (!found[0]) throw notFound();
  const copy = publicCopy(found[0], held);
  const owner = await work.records.get(enterprise, held.enterprise.enterprise_id);
  return {
    ...copy,
    multiReservations: found.length,
    visuals: copy.visuals.map((one) => ({
      ...one,
      visualFilePath: one.thumbnailPath,
      visualFileName: copy.event_name,
    })),
    enterpriseIcon: owner?.enterprise_icon && `${owner.enterprise_icon_file_path}/${owner.enterprise_icon}`,
  };
}

export default [
  route('GET', 'api/v1/publicevents/:start/:end/:id', {
    async handle(work, { params: { start = '', end = '', id } }) {
      // The map sends its parameters in lower case. A day as the end counts whole.
      const [from, to] = [start, end.includes(':') ? end : `${end}T23:59:59.999Z`].map(
        (text) => new Date(text.toUpperCase()),
      );
      if (!(from! <= to!)) throw badRequest('Not a range of dates');
      return heldAt(work, Number(id), from, to);
    },
  }),
  view(publicEvent, events, {
    where: published,
    reads: {
      published: {
        right: 'VIEW',
        run: ({ work, query }) => publishedEvents(work, askedEnterprise(work, query['enterprise.enterprise_id'])),
      },
      maplocate: { right: 'VIEW', flag: 'maplocate', foreignId: true, run: ({ work, id }) => heldAt(work, Number(id)) },
      contact: {
        right: 'VIEW',
        run: async ({ work, query }) => ({
          enterprisecontactDetails: await phoneOf(work, askedEnterprise(work, query['enterprise.enterprise_id'])),
        }),
      },
    },
  }),
  page('PUBLIC_EVENTS', {
    names: { en: 'Public events', hd: 'सार्वजनिक कार्यक्रम', sp: 'Eventos públicos', te: 'పబ్లిక్ ఈవెంట్‌లు' },
    application: 'EVENTS',
    route: '/events/publicevents/list',
    tables: ['publicevents'],
    searchFields: false,
    access: { guest: ['VIEW'] },
    places: [{ menu: 'COMMUNITY', icon: 'bullhorn', order: 410 }],
  }),
];
