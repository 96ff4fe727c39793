import type { LookupRef } from '../../records/references.ts';

/** What is kept for one device type. Groups are matched by the type's name, never by its id. */
export interface DeviceGroup {
  device_type: LookupRef;
}

export const groupFor = <G extends DeviceGroup>(groups: readonly G[] | null | undefined, device: string | undefined) =>
  groups?.find(({ device_type }) => device_type.lookup_name === device);

/** The groups in their order, followed by an empty one for each type that has none. */
export const withGroupsFor = <G extends DeviceGroup>(
  groups: readonly G[],
  types: readonly LookupRef[],
  empty: Omit<G, 'device_type'>,
): G[] => [
  ...groups,
  ...types
    .filter(({ lookup_name }) => !groupFor(groups, lookup_name))
    .map(({ lookup_id, lookup_name }) => ({ device_type: { lookup_id, lookup_name }, ...empty }) as G),
];

/** Groups whose field is empty get a copy of the first group's. */
export const fillEmptyFromFirst = <Field extends string, G extends { [name in Field]?: { length: number } }>(
  groups: readonly G[],
  field: Field,
): G[] => groups.map((one) => (one[field]?.length ? one : { ...one, [field]: structuredClone(groups[0]![field]) }));

/** "BIG_SCREEN" gives "bigscreen". */
export const deviceKey = (device: string): string => device.replace('_', '').toLowerCase();
