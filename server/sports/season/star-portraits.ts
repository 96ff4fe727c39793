import { starProfile } from '../../../domain/social/profiles/star-profile.ts';
import { star } from '../../../domain/social/profiles/star.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { portraitOf } from './portraits.ts';

const SHIRTS = ['#c2255c', '#1c7ed6', '#2b8a3e', '#e8590c'];

/** Fans see them large on the play board's cards. */
export default seed('portraits of stars', 36, async ({ work }) => {
  const profiles = await work.records.find(starProfile, { path: 'is_first', is: true });
  for (const [i, { _id, full_name, gender, enterprise, star_image_name }] of (
    await work.records.find(star)
  ).entries()) {
    if (star_image_name) continue;
    const drawn = portraitOf(full_name, SHIRTS[i % SHIRTS.length]!, gender?.lookup_name === 'FEMALE');
    const { folder, file } = await keepFile(work, star, { public: true }, enterprise.enterprise_id, drawn, 'svg');
    const picture = { star_image_path: folder, star_image_name: file };
    await work.records.updateQuietly(star, _id, picture);
    const profile = profiles.find(({ star_id }) => star_id === _id);
    if (profile) await work.records.updateQuietly(starProfile, profile._id, picture);
  }
});
