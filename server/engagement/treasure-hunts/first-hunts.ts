import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import {
  treasureHuntClue,
  type TreasureHuntClue,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import { treasureHuntRun } from '../../../domain/engagement/treasure-hunts/treasure-hunt-run.ts';
import {
  treasureHunt,
  type Circle,
  type TreasureHunt,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { keepScene, type Scene } from '../../admin/tenants/scenes.ts';
import { demoCommunity } from '../../social/index.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';
import { HUNTS, type HuntStory, type Words } from './hunt-stories.ts';

type Cast = Awaited<ReturnType<typeof demoCommunity>>;

function translated<T>(texts: Readonly<Record<string, Words>>, about: object): T[] {
  return LANGUAGES.slice(1).flatMap(({ language_display_name: _, ...language }, i) => {
    const words = Object.entries(texts).map(([field, all]) => [field, all[i + 1]]);
    return words[0]![1]
      ? ({ _id: i + 1, language, is_enabled: true, ...about, ...Object.fromEntries(words) } as T)
      : [];
  });
}

async function addHunt(story: HuntStory, ids: number[], places: readonly Facility[], cast: Cast, seeding: SeedWork) {
  const { work, add, addAll, daysFromNow } = seeding;
  const enterprise = seeding.enterprise(story.enterprise);
  const demo = DEMO_ENTERPRISES.find(({ id }) => id === story.enterprise)!;
  const picture = async (core: AnyCore, scene?: Scene) => {
    const kept = scene && (await keepScene(work, core, demo, scene));
    return kept && { image_path: kept.folder, image_name: kept.file };
  };
  const placeAt = (code: string) => {
    const { _id, facility_name, address } = places.find((one) => one.facility_code === code)!;
    return {
      facility: { facility_id: _id, facility_name },
      address,
      point: address!.geo_coordinates as Circle['geo_coordinates'],
    };
  };
  const links = story.clues.map(({ name }, i) => ({ _id: ids[i]!, display_name: name[0] }));

  const site = placeAt('MAIN');
  const { address_line1, city, country, state, ZIP } = site.address!;
  const { user_profile_id, f_name, l_name } = cast.named(story.by);
  const [name] = story.name;
  const hunt = await add(treasureHunt, {
    enterprise,
    name,
    display_name: name,
    description: story.about[0],
    organizer: { user_profile_id, f_name, l_name },
    start_datetime: daysFromNow(story.days[0], 4),
    end_datetime: daysFromNow(story.days[1], 12),
    leaderboard_user_count: 10,
    initial_clue_id: links[0]!._id,
    initial_clue_name: links[0]!.display_name,
    facility: site.facility,
    latitude: site.point[0],
    longitude: site.point[1],
    radius_meters: 200,
    address: { address_line1, city, country, state, ZIP } as TreasureHunt['address'],
    is_floor_plan_available: false,
    ...(await picture(treasureHunt, story.scene)),
    language_translations: translated(
      { display_name: story.name, description: story.about },
      { treasure_hunt_display_name: name },
    ),
  });

  const clues: Partial<TreasureHuntClue>[] = [];
  for (const [i, { at, name, riddle, hint, key, scene }] of story.clues.entries())
    clues.push({
      ...links[i],
      enterprise,
      treasure_hunt_id: { _id: hunt._id, display_name: hunt.display_name },
      next_clue_id: links[i + 1] ?? null,
      name: placeAt(at).facility.facility_name,
      title: riddle[0],
      description: hint[0],
      hint_countdown_seconds: 10,
      facility: placeAt(at).facility,
      visibility: { geo_coordinates: placeAt(at).point, radius_meters: 15 },
      is_gps_enabled: true,
      is_text_enabled: true,
      clue_key: key,
      is_enabled: true,
      ...(await picture(treasureHuntClue, scene)),
      language_translations: translated(
        { display_name: name, title: riddle, description: hint },
        { clue_display_name: name[0] },
      ),
    });
  await addAll(treasureHuntClue, clues);

  const start_datetime = daysFromNow(story.days[0] + 1, 7);
  const after = (seconds: number) => new Date(Date.parse(start_datetime) + seconds * 1000).toISOString();
  await addAll(
    treasureHuntRun,
    story.runs.map(([account, pace, reached = links.length]) => ({
      enterprise,
      treasure_hunt_id: hunt._id,
      user_profile_id: cast.named(account).user_profile_id,
      player_name: '',
      duuId: '',
      is_guest_user_enabled: false,
      start_datetime,
      user_navigated_clues: links
        .slice(0, reached)
        .map(({ _id }, i) => ({ clue_id: _id, reached_datetime: after(pace * (i + 1)) })),
      ...(reached === links.length && { duration: pace * reached, end_datetime: after(pace * reached) }),
    })),
  );
}

export default seed('treasure hunts', 35, async (seeding) => {
  const { work } = seeding;
  for (const [id, stories] of Map.groupBy(HUNTS, ({ enterprise }) => enterprise)) {
    const cast = await demoCommunity(work, id);
    const places = await work.records.find(facility, { path: 'enterprise.enterprise_id', is: id });
    const ids = await work.records.nextIds(stories.flatMap(({ clues }) => clues).length);
    for (const story of stories) await addHunt(story, ids.splice(0, story.clues.length), places, cast, seeding);
  }
});
