import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { facilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { MAP_FACILITY_FIELDS, type FacilitiesMapReply } from '../../../domain/maps/map-features.ts';
import { badRequest, given, notValid } from '../../engine/http/refusal.ts';
import type { Action } from '../../engine/records/collection.ts';
import { findReadable, readRecord } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import { limitsOf } from '../reservations/booking-limits.ts';
import { roomHolds, seesHolder, type RoomHold } from '../reservations/room-holds.ts';
import { closedAmong } from './facility-tree.ts';

const MINUTE = 60_000;
const DAY = 86_400_000;
/** How long before its start a reservation shows, where neither the facility nor its enterprise has a window. */
const USUAL_LEAD_MINUTES = 15;

const served = (work: Work) => work.server.collection(facility.path)!;

const only = <T, Field extends keyof T>(record: T, fields: readonly Field[]) =>
  Object.fromEntries(fields.map((field) => [field, record[field]])) as Pick<T, Field>;

/** The map appends a range of dates to whichever value ends its query. A day as the end counts whole. */
function askedFor({ facility_id = '', map_locate = '' }: Readonly<Record<string, string>>) {
  const [id, ...afterId] = facility_id.split('/');
  const [start, end] = afterId.length ? afterId : map_locate.split('/').slice(1);
  if (!/^\d{1,15}$/.test(id!)) throw notValid('facility_id');
  if (start === undefined) return { id: Number(id) };
  const [from, to] = [start, end].map((text) => Date.parse(text?.toUpperCase() ?? '')) as [number, number];
  if (!(from <= to)) throw badRequest('Not a range of dates');
  return { id: Number(id), range: { from, to: end!.includes(':') ? to : to + DAY - 1 } };
}

function openBetween(work: Work, places: readonly Facility[], from: number, to: number) {
  const all = [
    { path: 'enterprise.enterprise_id', is: places[0]!.enterprise.enterprise_id },
    { path: 'facility.facility_id', is: places.map(({ _id }) => _id) },
    { path: 'start_datetime', to: new Date(to).toISOString() },
    { path: 'end_datetime', from: new Date(from).toISOString() },
  ];
  return roomHolds(work, ...all);
}

/** Of each facility, the reservation or event that is running, or else the next one, once it can be checked in to. */
async function current(work: Work, places: readonly Facility[]): Promise<RoomHold[]> {
  const now = work.now.getTime();
  const { earlyMinutes = USUAL_LEAD_MINUTES } = await limitsOf(work, { enterprise: places[0]!.enterprise });
  const leads = new Map(
    places.map(({ _id, settings }) => [_id, (settings?.early_checkin_window_in_mins ?? earlyMinutes) * MINUTE]),
  );
  const open = await openBetween(work, places, now, now + Math.max(...leads.values()) + 1);
  const due = open.filter((one) => Date.parse(one.start_datetime) <= now + leads.get(one.facility.facility_id)!);
  return [...Map.groupBy(due, (one) => one.facility.facility_id).values()].map(([first]) => first!);
}

/** The facilities of the floor that `facility_id` names, or that it is on, with their reservations and types. */
export const floor: Action<Facility> = {
  openTo: 'guests',
  answers: ({ map_locate, facility_id }) => map_locate?.split('/')[0] === 'true' || !!facility_id?.includes('/'),
  async run({ work, query, record }): Promise<FacilitiesMapReply> {
    const { id, range } = record ? { id: record._id, range: undefined } : askedFor(query);
    const named = (await findReadable(served(work), id, work)) as Facility;
    const own = { path: 'enterprise.enterprise_id', is: named.enterprise.enterprise_id };
    const onFloor = { path: 'floor_plan_facilityObj', is: named.floor_plan_facilityObj! };
    const places = named.floor_plan_facilityObj
      ? await work.records.find(facility, { all: [own, onFloor] }, { sort: '_id$1' })
      : [named];
    const held = await (range ? openBetween(work, places, range.from, range.to) : current(work, places));
    const isNamed = await Promise.all(held.map((one) => seesHolder(work, one)));
    const types = await work.records.find(facilityType, own);
    const closed = await closedAmong(work, places);
    return {
      facilitiesData: places.filter(({ _id }) => !closed.has(_id)).map((one) => only(one, MAP_FACILITY_FIELDS)),
      reservationsData: held.map(({ _id, facility: { facility_id }, check_in_datetime, reserved_by }, place) => ({
        _id,
        facility: { facility_id },
        check_in_datetime,
        ...(isNamed[place] && { reserved_by: only(reserved_by, ['user_profile_id']) }),
      })),
      facilityTypesData: types.map((type) =>
        only(type, ['facility_type_name', 'facility_type_icon', 'facility_type_background_color']),
      ),
    };
  },
};

/** A facility as the map's popup reads it. */
export const maplocate: Action<Facility> = {
  openTo: 'guests',
  flag: 'maplocate',
  async run({ work, record }) {
    const place = given(record);
    const owner = await work.records.get(enterprise, place.enterprise.enterprise_id);
    return {
      ...(await readRecord(served(work), place._id, {}, work)),
      floor_plan_facility_Obj: place.floor_plan_facilityObj,
      enterpriseIcon: owner?.enterprise_icon && `${owner.enterprise_icon_file_path}/${owner.enterprise_icon}`,
      visuals: (place.visuals ?? []).map(({ visual_file_path, visual_file_name, visual_file_type, original_name }) => ({
        visualFilePath: `${visual_file_path}/${visual_file_name}`,
        visualFileName: original_name ?? visual_file_name,
        thumbnailPath: visual_file_type === 'IMAGE' ? `${visual_file_path}/${visual_file_name}` : '',
      })),
    };
  },
};
