import { reference } from '../records/fields.ts';

export interface AssetTag {
  id: number;
  name: string;
  /** Of a person. */
  l_name?: string;
}

/** A kind of tag that an enterprise can give. `api` is the collection whose pick list has its options. */
export interface AssetFilterType {
  ID: string;
  NAME: string;
  api: string;
}

interface TagKind {
  /** The collection whose pick list has the options, and the one that stores them where that is another. */
  readonly api: string;
  readonly storedIn?: string;
  readonly copy: Readonly<Record<string, string>>;
  /** Narrows the pick list. */
  readonly where?: Readonly<Record<string, string>>;
  /** The query key by which the page of all assets is narrowed to one tagged record. */
  readonly param: string;
}

const people = (type: string) => ({
  api: 'userprofiles',
  copy: { name: 'f_name', l_name: 'l_name' },
  where: { 'user_types.user_type_name': type },
});

/** From the most specific to the least: of several filters, the first one holds. */
const KINDS = {
  athlete: { ...people('ATHLETES'), param: 'starprofileid' },
  team: { api: 'teams', copy: { name: 'team_name' }, param: 'teamid' },
  tournament: { api: 'tournaments', copy: { name: 'tournament_name' }, param: 'tournamentid' },
  tournament_event: {
    api: 'tournamentevents',
    storedIn: 'events',
    copy: { name: 'event_name' },
    param: 'tournamenteventid',
  },
  sport: { api: 'sports', where: { played: 'true' }, copy: { name: 'display_name' }, param: 'sportid' },
  facility: { api: 'facilities', copy: { name: 'facility_name' }, param: 'facilityid' },
  coach: { ...people('COACHES'), param: 'coachid' },
};

export type TagKey = keyof typeof KINDS;
export const tagKinds: Readonly<Record<TagKey, TagKind>> = KINDS;
export const TAG_KEYS = Object.keys(KINDS) as TagKey[];

/** The record whose assets are wanted, such as `{ team: 12 }`. */
export type Related = { readonly [key in TagKey]?: number | string };

export function relatedOne(related: Related): [TagKey, number | string] | undefined {
  const key = TAG_KEYS.find((one) => related[one]);
  return key && [key, related[key]!];
}

export const filterTypeOf = (key: TagKey): AssetFilterType => ({
  ID: key.toUpperCase(),
  NAME: key.replaceAll('_', ' ').replace(/\b\w/g, (initial) => initial.toUpperCase()),
  api: tagKinds[key].api,
});

export const tagName = ({ name, l_name }: AssetTag): string => [name, l_name].filter(Boolean).join(' ');

export const tagSpecs = Object.fromEntries(
  Object.entries(tagKinds).map(([key, { api, storedIn = api, copy }]) => [
    `related_type.${key}`,
    reference(storedIn, { many: true, id: 'id', copy, shown: Object.keys(copy) }),
  ]),
);
