/*
 * Links the demo school's media to its sports records. The constants name sport, team, tournament
 * and people in words; the seed finds the record behind each name and stores a reference to it in
 * the asset's related_type. The assets and the named records must therefore exist before it runs.
 */
import { tagKinds, tagSpecs, type AssetTag, type TagKey } from '../../domain/media/asset-tags.ts';
import { digitalAsset } from '../../domain/media/digital-asset.ts';
import { referenceTo } from '../../domain/records/reference-values.ts';
import { seed } from '../engine/seeds/seed.ts';

/** By the name of each record; people by their account. */
type Tags = { readonly [key in TagKey]?: string };

const LEAGUE: Tags = { tournament: 'Inter-school league' };
const CUP: Tags = {
  ...LEAGUE,
  sport: 'Soccer',
  team: 'Ridge Rovers',
  tournament_event: 'Rovers v Otters',
  coach: 'ridge.coach',
};
const DERBY: Tags = { ...LEAGUE, sport: 'Basketball', team: 'Ridge Falcons', tournament_event: 'Falcons v Herons' };
const RUNNER: Tags = { athlete: 'ridge.athlete' };
const ON_TRACK: Tags = { ...RUNNER, facility: 'Running track' };

/**
 * Keyed by the exact title, curly apostrophes included. An asset whose title isn't found here gets
 * an empty related_type.
 */
const RIDGE: Readonly<Record<string, Tags>> = {
  'The goal that won the cup': CUP,
  'How the winning goal was built': CUP,
  'Sports day on the new track': ON_TRACK,
  'The last lap of sports day': ON_TRACK,
  'Coaching clinic: pacing a race': { ...ON_TRACK, coach: 'ridge.coach' },
  'The Falcons’ trophy': { ...DERBY, ...RUNNER },
  'The Falcons’ fanfare': { ...DERBY, ...RUNNER, coach: 'ridge.coach' },
};

export default seed('media tags', 40, async ({ work: { records, server } }) => {
  // Records of enterprise 0 count as well as the school's own, which has id 1.
  const own = { path: 'enterprise.enterprise_id', is: [0, 1] };
  for (const asset of await records.find(digitalAsset, { path: 'enterprise.enterprise_id', is: 1 })) {
    const related_type: Record<string, AssetTag[]> = {};
    for (const [key, name] of Object.entries(RIDGE[asset.title] ?? {})) {
      const { api, storedIn = api, copy } = tagKinds[key as TagKey];
      // People are matched by account, other kinds by the field that their copy rule gives for the
      // name.
      const named = { path: api === 'userprofiles' ? 'user_account' : copy['name']!, is: name };
      const record = await records.first(server.collection(storedIn)!.core, { all: [own, named] });
      // A name without a record stops the seed, so a typing error above can't pass as a missing
      // tag.
      if (!record) throw new Error(`The demo school has no ${name}`);
      related_type[key] = [referenceTo(tagSpecs[`related_type.${key}`], record)];
    }
    await records.update(digitalAsset, asset._id, { related_type });
  }
});
