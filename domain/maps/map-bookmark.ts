/*
 * Describes a bookmark on the map, registers its stored form with `core`, and gives the page pure
 * helpers for it. `isDuplicate` and `bookmarkAt` compare a name or a position with the bookmarks
 * already listed. `bookmarkToFeature` and `fromGeoJSON` undo each other, so bookmarks can pass
 * through GeoJSON, which puts the longitude first. `formPairs` flattens any record into the fields
 * of a web form.
 */
import { isLatLng, type LatLng } from '../facilities/sites/floor-files.ts';
import { pointAt, type Point } from '../facilities/sites/floors-data.ts';
import { flag, list, number, text, object } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { NamedPerson, TenantRecord } from '../records/references.ts';
import { NOT_VALID } from '../records/rules.ts';
import { latLngOf } from './map-features.ts';

/** A named position on one floor, as the map page makes it. */
export interface MapBookmark {
  is_editable: boolean;
  is_removable: boolean;
  geo_coordinates: LatLng;
  zoom: number;
  bookmark_name: string;
  /** Made by the page; the server's own id is `_id`. */
  id: string;
  floor_name: string | null;
  enterprise: { enterprise_id: string | number; enterprise_name: string; short_name: string };
  user_profile: { user_profile_id: string | number; f_name: string; l_name: string };
  device_id: string;
  is_deleted: boolean;
  _id?: number;
}

/**
 * The page's own shapes of these three keys are taken out first, so that they can't clash with the
 * stored ones.
 */
export interface StoredBookmark extends TenantRecord, Omit<MapBookmark, '_id' | 'enterprise' | 'user_profile'> {
  user_profile: NamedPerson;
}

export const LONGEST_BOOKMARK_NAME = 100;

/**
 * The rule skips a missing position, which `required` already covers, and reports only one that is
 * present but no valid pair.
 */
export const mapBookmark = core<StoredBookmark>({
  path: 'tavrinbookmarks',
  page: 'MAPS',
  display: 'bookmark_name',
  fields: {
    bookmark_name: text({ required: true, max: LONGEST_BOOKMARK_NAME }),
    id: text({ required: true, max: 40 }),
    geo_coordinates: list({ required: true }),
    zoom: number({ required: true, min: 0, max: 30, decimals: true }),
    floor_name: text({ max: 200 }),
    device_id: text({ max: 200 }),
    is_editable: flag(true),
    is_removable: flag(true),
    is_deleted: flag(false),
    user_profile: object({ owned: true }),
  },
  rules: [
    ({ geo_coordinates }) =>
      geo_coordinates && !isLatLng(geo_coordinates) ? { text: NOT_VALID, field: 'geo_coordinates' } : undefined,
  ],
  owners: ['user_profile.user_profile_id'],
  indexed: ['user_profile.user_profile_id'],
});

/**
 * Only blanks are merged, not tabs: "  Main   Hall " becomes "main hall".
 */
const normalised = (name: string) => name.toLowerCase().trim().replace(/ {2,}/g, ' ');

/** Whether another bookmark has its name, whatever the case and the blanks. */
export const isDuplicate = ({ id, bookmark_name }: MapBookmark, listed: readonly MapBookmark[]): boolean =>
  listed.some((other) => other.id !== id && normalised(other.bookmark_name) === normalised(bookmark_name));

/**
 * Compares texts rounded to four decimals, about 11 metres of latitude. Close points can still
 * differ across a rounding edge: 10.00004 gives "10.0000", but 10.00006 gives "10.0001". The first
 * match in the list wins.
 */
export const bookmarkAt = (point: LatLng, listed: readonly MapBookmark[]): MapBookmark | undefined =>
  listed.find(({ geo_coordinates }) => point.every((value, i) => value.toFixed(4) === geo_coordinates[i]!.toFixed(4)));

export interface BookmarkFeature {
  type: 'Feature';
  id: string;
  properties: Omit<MapBookmark, 'geo_coordinates'>;
  geometry: Point;
}

/**
 * The position is left out of `properties`, so it is held only in `geometry`. The id stays in
 * both, because `fromGeoJSON` restores it from the properties.
 */
export const bookmarkToFeature = ({ geo_coordinates, ...properties }: MapBookmark): BookmarkFeature => ({
  type: 'Feature',
  id: properties.id,
  properties,
  geometry: pointAt(geo_coordinates),
});

export const fromGeoJSON = ({ features }: { features: readonly BookmarkFeature[] }): MapBookmark[] =>
  features.map((feature) => ({ ...feature.properties, geo_coordinates: latLngOf(feature) }));

/** The pairs of a web form: "list[]" for each element, "record[field]" for each field, an empty text for null. */
export const formPairs = (record: object, above = ''): [string, string][] =>
  Object.entries(record).flatMap(([field, value]: [string, unknown]): [string, string][] => {
    // `{ a: { b: null }, c: [1, 2] }` gives "a[b]" with an empty text, then "c[]" twice, with "1"
    // and "2".
    const name = above ? `${above}[${Array.isArray(record) ? '' : field}]` : field;
    // An empty list or object yields no pair, so its field is absent from the form. Zero and
    // `false` are kept as "0" and "false".
    return value && typeof value === 'object' ? formPairs(value, name) : [[name, String((value as string) ?? '')]];
  });
