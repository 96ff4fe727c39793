/*
 * Fills the demo media library with pictures, videos and sounds, and with a trail of what people
 * did with them. Two tables of titles go to one seeding function, which walks the enterprises,
 * picks an author and an audience in each, has the files made and kept, and then adds the asset
 * followed by its accesses. That order is needed: the asset record holds the names of the kept
 * files, and the accesses hold the id that the asset was given. An entry's position in its list
 * sets its age and limits its audience.
 */
import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { assetAccess, type AssetAction } from '../../domain/media/asset-access.ts';
import { digitalAsset, type DigitalAsset } from '../../domain/media/digital-asset.ts';
import { DEMO_ENTERPRISES, PLATFORM, type DemoEnterprise } from '../admin/tenants/demo-enterprises.ts';
import { sampleClip, tune, type Clip } from '../admin/tenants/sample-media.ts';
import { keepScene, storyOf, type Scene } from '../admin/tenants/scenes.ts';
import { keepFile } from '../engine/files/stored-files.ts';
import { seed, type SeedWork } from '../engine/seeds/seed.ts';
import { personOf } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';

/**
 * An entry needs one of scene, notes or clip, though the type can't enforce it. If several are
 * given, scene wins over notes and notes over clip.
 */
interface FirstAsset {
  readonly title: string;
  readonly about: string;
  readonly scene?: Scene;
  readonly clip?: Clip;
  readonly notes?: readonly number[];
  /**
   * Any price above zero here also makes the asset not downloadable, so its accesses contain no
   * DOWNLOAD.
   */
  readonly viewPrice?: number;
  readonly downloadPrice?: number;
  /**
   * A draft is stored unpublished, without a publish date, and nobody gets an access to it.
   */
  readonly isDraft?: boolean;
}
/**
 * Taken from the second parameter of storyOf, so that the tables below follow its signature
 * without a second declaration.
 */
type Stories = Parameters<typeof storyOf<readonly FirstAsset[]>>[1];

/**
 * Newest first: each further entry is a day older. With -10 as the newest day, the school's four
 * pictures are dated 10, 11, 12 and 13 days back. The titles of the school's entries are also keys
 * in first-tags.ts, so a renamed title loses its tags there.
 */
const PICTURES: Stories = {
  school: [
    { title: 'The goal that won the cup', about: 'Two minutes from the end of the final.', scene: 'match' },
    { title: 'Sports day on the new track', about: 'The first races on six new lanes.', scene: 'track' },
    { title: 'Last year’s summer fair', about: 'Twenty stalls, all run by families.', scene: 'fair' },
    { title: 'The reading room', about: 'Open every day until five.', scene: 'books' },
  ],
  company: [
    { title: 'Loading below crane 2', about: 'The morning shift on the east quay.', scene: 'quay' },
    { title: 'Gears from our own workshop', about: 'Made by our second-year apprentices.', scene: 'workshop' },
    { title: 'The summer party', about: 'All three shifts in one place.', scene: 'fair' },
  ],
  platform: [
    { title: 'The app on a phone', about: 'For handouts and presentations.', scene: 'phone' },
    { title: 'People in all enterprises', about: 'For the annual report.', scene: 'people' },
  ],
};

/**
 * With 28 notes this is longer than the chime, so it is the one recording here that gets a
 * preview.
 */
const SONG = [0, 4, 7, 7, 9, 7, 4, 0, 2, 4, 5, 4, 2, 2, 0, 4, 7, 12, 11, 9, 7, 5, 4, 2, 4, 2, 0, 0];
/**
 * Its length of eight notes is also the length of a preview, so a longer chime would lengthen
 * previews too.
 */
const CHIME = [4, 0, 2, -5, -5, 2, 4, 0];

/**
 * The media may be mixed within a list: the trophy has a scene and so becomes an image among the
 * recordings.
 */
const RECORDINGS: Stories = {
  school: [
    { title: 'How the winning goal was built', about: 'Three passes and a shot, on the tactics board.', clip: 'match' },
    { title: 'The last lap of sports day', about: 'Three runners, and not a metre between them.', clip: 'track' },
    {
      title: 'Coaching clinic: pacing a race',
      about: 'When to hold back and when to go. The proceeds buy new starting blocks.',
      clip: 'track',
      viewPrice: 3,
    },
    { title: 'Getting started with the app', about: 'For the next parents’ evening.', clip: 'phone', isDraft: true },
    { title: 'The school song', about: 'The melody, for practising at home.', notes: SONG, downloadPrice: 1.5 },
    { title: 'The Falcons’ fanfare', about: 'Played when the team runs in.', notes: [0, 0, 4, 7, 4, 7, 12, 12] },
    { title: 'The Falcons’ trophy', about: 'Last season’s cup, shown at the opening game.', scene: 'trophy' },
    { title: 'The new lesson bell', about: 'Chosen by the student council.', notes: CHIME },
  ],
  company: [
    { title: 'A safe lift, step by step', about: 'Watch this before your first shift at a crane.', clip: 'quay' },
    { title: 'Getting started with the app', about: 'Posts, likes and the five tabs.', clip: 'phone' },
    { title: 'The change-of-shift signal', about: 'It sounds five minutes before each shift.', notes: CHIME },
  ],
  platform: [
    { title: 'Getting started with the app', about: 'Posts, likes and the five tabs.', clip: 'phone' },
    { title: 'Our signature tune', about: 'For the start of webinars.', notes: CHIME },
  ],
};

/**
 * Makes and keeps the files of one entry and names their type. The type string is later looked up
 * both as asset type and as document type, so it must exist in both lists.
 */
async function filesOf({ scene, clip, notes }: FirstAsset, demo: DemoEnterprise, work: Work) {
  const keep = (data: Buffer, extension: string) => keepFile(work, digitalAsset, {}, demo.id, data, extension);
  if (scene) return { type: 'IMAGE', main: await keepScene(work, digitalAsset, demo, scene) };
  if (notes) {
    // Only a tune longer than eight notes gets a preview, cut from its start. The fanfare has
    // exactly eight, so it is kept without one.
    const preview = notes.length > CHIME.length ? await keep(tune(notes.slice(0, CHIME.length)), 'wav') : undefined;
    return { type: 'AUDIO', main: await keep(tune(notes), 'wav'), preview };
  }
  // Neither scene nor notes were given, so the entry must have a clip; the assertion relies on the
  // tables above keeping to that.
  const { video, poster } = await sampleClip(clip!);
  return { type: 'VIDEO', main: await keep(video, 'webm'), poster: await keep(poster, 'jpg') };
}

/** What the n-th person did with an asset. */
const actionsOf = (n: number): AssetAction[] => [
  'VIEW',
  ...(n % 2 ? ['LIKE' as const] : []),
  ...(n % 3 ? [] : ['DOWNLOAD' as const]),
  ...(n % 5 ? [] : ['SHARE' as const]),
];

/**
 * Binds a table and the day of its newest entry, and returns the function that the seed runs.
 */
const assetsFrom =
  (stories: Stories, newest: number) =>
  async ({ work, add, addAll, enterprise, lookup, daysFromNow }: SeedWork) => {
    // Sorted by id so that author and audience come out the same for the same people. Guests are
    // left out and so never appear in the trail.
    const everybody = (await work.records.find(userProfile, undefined, { sort: '_id$1' })).filter(
      ({ user_role }) => user_role.lookup_name !== 'GUEST_USER',
    );
    // Prices hold from 30 days back to 335 days ahead. The oldest asset is dated 13 days back, so
    // each price already applies on the day its asset appears.
    const period = { is_hold: false, start_datetime: daysFromNow(-30, 0), end_datetime: daysFromNow(335, 0) };
    // A missing price, like a price of 0, gives an empty list, which stands for free of charge.
    const priced = (price?: number) =>
      price ? [{ ...period, currency_code: lookup('CURRENCIES', 'USD'), price }] : [];
    for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
      const people = everybody.filter((one) => one.enterprise.enterprise_id === demo.id);
      // The administrator with the lowest id. If an enterprise has none, created_by stays
      // undefined and everybody counts as audience.
      const author = people.find(({ user_role }) => /^(ENTERPRISE|SUPER)_ADMIN$/.test(user_role.lookup_name));
      // Reversed, so the people with the highest ids come first and are the ones reached when only
      // some are. The filter has made a new array, so people keeps its order.
      const audience = people.filter((one) => one !== author).reverse();
      // Oldest first, since lists go by id.
      for (const [i, first] of [...storyOf(demo, stories).entries()].reverse()) {
        // The pairs were numbered before the list was reversed, so i is still the position in the
        // table, with 0 for the newest.
        const { type, main, preview, poster } = await filesOf(first, demo, work);
        const createdAt = daysFromNow(newest - i, 9);
        const asset: DigitalAsset = await add(digitalAsset, {
          enterprise: enterprise(demo.id),
          created_by: author && personOf(author, undefined),
          createdAt,
          title: first.title,
          digital_asset_type: lookup('DIGITAL_ASSET_TYPES', type),
          document_type: lookup('DOCUMENT_TYPES', type),
          digital_asset_details: {
            file_path: main.folder,
            file_name: main.file,
            ...(preview && { preview_file_path: preview.folder, preview_file_name: preview.file }),
            ...(poster && { poster_path: poster.folder, poster_name: poster.file }),
            description: first.about,
          },
          access_type: 'EVERYBODY',
          is_viewable: true,
          is_downloadable: !first.viewPrice,
          view_price_details: priced(first.viewPrice),
          download_price_details: priced(first.downloadPrice),
          is_published: !first.isDraft,
          ...(!first.isDraft && { publish_datetime: createdAt }),
        });
        // At most a third of the audience, rounded up, and fewer for older entries. With 12
        // people, entry 0 reaches min(9, 4) = 4 and entry 7 reaches min(2, 4) = 2. A list of more
        // than ten entries would make 9 - i negative, and slice would then count from the end.
        const reached = first.isDraft ? [] : audience.slice(0, Math.min(9 - i, Math.ceil(audience.length / 3)));
        // Adding i varies the pattern from asset to asset. For entry 0, person 0 views, downloads
        // and shares, while person 1 views and likes. That like is dated 47 + 173 + 1 = 221
        // minutes after the asset. Downloads are filtered out before the steps are numbered, so
        // the minutes have no gaps.
        const accesses = reached.flatMap((person, n) =>
          actionsOf(n + i)
            .filter((action) => action !== 'DOWNLOAD' || asset.is_downloadable)
            .map((action, step) => ({
              enterprise: asset.enterprise,
              created_by: personOf(person, undefined),
              digital_asset_id: asset._id,
              action,
              accessed_at: new Date(Date.parse(createdAt) + (47 + n * 173 + step) * 60_000).toISOString(),
              is_liked: action === 'LIKE',
            })),
        );
        // Added only now, since each access carries the id of the stored asset. For a draft the
        // list is empty.
        await addAll(assetAccess, accesses);
      }
    }
  };

/**
 * The pictures end where the recordings begin to run out: they start 10 days back, the day of the
 * school's eighth and last recording. Pictures come first in this list as they are the older ones.
 */
export default [
  seed('media library', 32, assetsFrom(PICTURES, -10)),
  seed('videos and sounds', 32, assetsFrom(RECORDINGS, -3)),
];
