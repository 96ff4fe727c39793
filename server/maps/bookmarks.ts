/*
 * Keeps the map's bookmarks in a collection where people read, change and remove their own, and
 * seeds three samples. The fromForm function turns the texts of a web form into typed values, and
 * beforeWrite puts the signed-in person on a new bookmark as its owner. The owner condition is
 * written once, in own, which serves both the general visibility rule and the ofFloor list.
 */
import { facility } from '../../domain/facilities/sites/facility.ts';
import type { LatLng } from '../../domain/facilities/sites/floor-files.ts';
import { mapBookmark, type StoredBookmark } from '../../domain/maps/map-bookmark.ts';
import { collection, type Action } from '../engine/records/collection.ts';
import { nothing, type Condition } from '../engine/records/conditions.ts';
import type { Adapt } from '../engine/records/hooks.ts';
import { seed } from '../engine/seeds/seed.ts';
import { isGuest } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';
import { demoCommunity } from '../social/index.ts';

/**
 * Counts the caller's bookmarks on all floors of the enterprise together, since ofFloor compares
 * the floor after the read.
 */
const MOST_LISTED = 2000;
/**
 * Only the text 'true' sets one of these; a missing flag is stored as false.
 */
const FLAGS = ['is_editable', 'is_removable', 'is_deleted'] as const;
const TEXTS = ['bookmark_name', 'id', 'floor_name', 'device_id'] as const;

/**
 * The owner is matched by the session's profile, and a guest matches no bookmark.
 */
const own = ({ caller }: Work): Condition =>
  isGuest(caller) ? nothing : { path: 'user_profile.user_profile_id', is: caller.profileId };

/** The map sends a web form, in which everything is a text. A change takes the name and the view only. */
function fromForm({ body: form, before }: Adapt<StoredBookmark>): Record<string, unknown> {
  // The texts ['52.1', '4.3'] become [52.1, 4.3]. A value that isn't an array gives undefined, and
  // an empty text gives NaN.
  const point = form['geo_coordinates[]'];
  const view = {
    bookmark_name: form['bookmark_name'],
    geo_coordinates: Array.isArray(point) ? point.map((text) => Number.parseFloat(String(text))) : undefined,
    zoom: Number.parseFloat(String(form['zoom'])),
  };
  // A change ends here, so a floor, device, flag or enterprise sent with it is dropped.
  if (before) return view;
  // An id of '1' under the bracketed key becomes { enterprise_id: 1 }. Without that key, whatever
  // stands under 'enterprise' is passed on as it came.
  const enterpriseId = form['enterprise[enterprise_id]'];
  return {
    ...Object.fromEntries(FLAGS.map((name) => [name, form[name] === 'true'])),
    ...Object.fromEntries(TEXTS.map((name) => [name, form[name]])),
    ...view,
    floor_name: form['floor_name'] || null,
    enterprise: enterpriseId ? { enterprise_id: Number(enterpriseId) } : form['enterprise'],
  };
}

/** A bare list, and the caller's own whichever person the query names. */
const ofFloor: Action<StoredBookmark> = {
  openTo: 'external',
  answers: (query) => !query['type'] && 'enterprise.enterprise_id' in query,
  async run({ work, query }) {
    // Text that is no number becomes 0 here instead of NaN.
    const there = { path: 'enterprise.enterprise_id', is: Number(query['enterprise.enterprise_id']) || 0 };
    const all = await work.records.find(
      mapBookmark,
      { all: [own(work), there] },
      { sort: '_id$1', limit: MOST_LISTED },
    );
    // A null floor and an empty one count as the same, so floor_name= finds the bookmarks that
    // were stored without a floor.
    return all.filter(({ floor_name }) => (floor_name ?? '') === (query['floor_name'] ?? ''));
  },
};

const SAMPLES = [
  ['ridge.member', 'F07', 'Study group'],
  ['ridge.member', 'G01', 'Where we meet after school'],
  ['ridge.admin', 'G01', 'Visitors’ tour starts here'],
] as const;

export default [
  collection(mapBookmark, {
    access: {
      read: 'own',
      create: 'external',
      change: 'own',
      remove: 'own',
      fields: [...TEXTS, ...FLAGS, 'geo_coordinates', 'zoom'],
    },
    visible: ({ work }) => own(work),
    adapt: fromForm,
    beforeWrite({
      draft,
      work: {
        caller: { profileId, person },
      },
      before,
    }) {
      // The owner is set on creation alone, so a later change can't move a bookmark to somebody
      // else.
      if (!before) draft.user_profile = { user_profile_id: profileId, f_name: person.f_name, l_name: person.l_name };
    },
    reads: { ofFloor },
  }),
  seed('map bookmarks', 45, async ({ work, addAll, enterprise }) => {
    const cast = await demoCommunity(work, 1);
    const places = await work.records.find(facility, { path: 'enterprise.enterprise_id', is: 1 });
    // The index is added to the time in milliseconds, so samples made at the same moment still get
    // different ids.
    const samples = SAMPLES.map(([by, code, bookmark_name], place) => {
      // Each code in SAMPLES must exist among these facilities, or the seed throws. The floor's
      // name comes from a second facility in the same list, the one that floor_plan_facilityObj
      // points to.
      const { address, floor_plan_facilityObj } = places.find(({ facility_code }) => facility_code === code)!;
      return {
        enterprise: enterprise(1),
        user_profile: cast.named(by),
        created_by: cast.author(by),
        id: `s${(work.now.getTime() + place).toString(16)}`,
        bookmark_name,
        geo_coordinates: address!.geo_coordinates as LatLng,
        zoom: 20,
        floor_name: places.find(({ _id }) => _id === floor_plan_facilityObj)!.facility_name,
        device_id: '',
        is_editable: true,
        is_removable: true,
        is_deleted: false,
      };
    });
    await addAll(mapBookmark, samples);
  }),
];
