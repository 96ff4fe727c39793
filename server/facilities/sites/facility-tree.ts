import { branch } from '../../../domain/facilities/sites/branch.ts';
import { facility, pathOfFacility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { SITE_REFUSALS } from '../../../domain/facilities/sites/floor-files.ts';
import { ruleBroken } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';

/** What follows for a facility from its parent. */
export const placeBelow = (
  parent: Facility | undefined,
  { _id, is_floor_plan_available }: Pick<Facility, '_id' | 'is_floor_plan_available'>,
) => ({
  parent_facility_hierarchy: parent ? pathOfFacility(parent) : '',
  floor_plan_facilityObj: is_floor_plan_available ? _id : (parent?.floor_plan_facilityObj ?? null),
});

/** The parent, unless that would put the facility below itself. */
export async function checkedParent({ records, tx }: Work, one: Facility): Promise<Facility | undefined> {
  // Two simultaneous moves could each pass the check and close a circle together.
  await tx.query('select pg_advisory_xact_lock(hashtext($1))', [`facilities of ${one.enterprise.enterprise_id}`]);
  const parent = one.parent_facility ? await records.get(facility, one.parent_facility.facility_id) : undefined;
  if (parent && (parent._id === one._id || parent.parent_facility_hierarchy?.split('=>').includes(one.facility_code)))
    throw ruleBroken(SITE_REFUSALS.OWN_PARENT, 'A facility cannot lie inside itself');
  return parent;
}

/** Brings all that is below a moved facility along. */
export async function moveDescendants(work: Work, parent: Facility): Promise<void> {
  for (const child of await work.records.find(facility, { path: 'parent_facility.facility_id', is: parent._id })) {
    const changes = { ...placeBelow(parent, child), branch: parent.branch };
    await moveDescendants(work, await work.records.update(facility, child._id, changes));
  }
}

/** These facilities and all that lies inside them, read a level at a time. */
export async function idsWithin({ records }: Work, roots: readonly number[]): Promise<number[]> {
  const ids = [...roots];
  for (let level = ids; level.length; ids.push(...level)) {
    const children = await records.find(facility, { path: 'parent_facility.facility_id', is: [...level] });
    level = children.map(({ _id }) => _id).filter((id) => !ids.includes(id));
  }
  return ids;
}

const isClosed: Condition = { path: 'status.lookup_name', is: 'INACTIVE' };
const ownerOf = ({ enterprise }: Facility) => enterprise.enterprise_id;

/**
 * Of these facilities, those that take no bookings now, by their ids. Each has the name of what is closed: itself, the
 * nearest that it lies in, or its branch.
 */
export async function closedAmong(
  { records }: Work,
  places: readonly Facility[],
): Promise<ReadonlyMap<number, string>> {
  const closed = (path: string, is: readonly (string | number)[]) => ({
    all: [{ path: 'enterprise.enterprise_id', is: [...new Set(places.map(ownerOf))] }, { path, is }, isClosed],
  });
  const codesOf = (one: Facility) => pathOfFacility(one).split('=>').toReversed();
  const [facilities, branches] = await Promise.all([
    records.find(facility, closed('facility_code', [...new Set(places.flatMap(codesOf))])),
    records.find(branch, closed('_id', [...new Set(places.map((one) => one.branch.branch_id))])),
  ]);
  const nameFor = (place: Facility) => {
    const around = codesOf(place).flatMap((code) =>
      facilities.filter((one) => one.facility_code === code && ownerOf(one) === ownerOf(place)),
    );
    return around[0]?.facility_display_name ?? branches.find(({ _id }) => _id === place.branch.branch_id)?.branch_name;
  };
  return new Map(places.flatMap((place) => [nameFor(place)].flatMap((name) => (name ? [[place._id, name]] : []))));
}

/** What takes no bookings now: each facility that is inactive, or whose branch is, with all that lies inside it. */
export async function closedIds(work: Work, enterpriseId: number): Promise<number[]> {
  const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const branches = await work.records.find(branch, { all: [own, isClosed] });
  const inClosedBranch = { path: 'branch.branch_id', is: branches.map(({ _id }) => _id) };
  const closed = await work.records.find(facility, { all: [own, { any: [isClosed, inClosedBranch] }] });
  return idsWithin(
    work,
    closed.map(({ _id }) => _id),
  );
}
