/*
 * Rounds off the profiles of athletes and coaches in two seeds: one draws and stores portraits,
 * the other fills in personal facts and adds compliments. Both read the profiles of the presented
 * types and write to them quietly, keeping values that are already there. People are tied to the
 * team stories and compliments by display name, so a name has to be spelt the same in all these
 * places.
 */
import { PRESENTED_TYPES } from '../../../domain/admin/users/managing-people.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { userCompliment } from '../../../domain/sports/athletes/user-compliment.ts';
import { isCoach } from '../../../domain/sports/teams/squad-member.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import { portraitOf } from './portraits.ts';
import { TEAM_STORIES, WOMEN } from './team-stories.ts';

/**
 * Both names have to belong to profiles of enterprise 1; a name that isn't found there stops the
 * seed with an error.
 */
const COMPLIMENTS: readonly (readonly [to: string, by: string, daysAgo: number, text: string])[] = [
  ['Arjun Nair', 'Ben Okafor', 41, 'Best captain we have had. Nobody sits alone on the bus.'],
  ['Arjun Nair', 'Aisha Khan', 23, 'Thank you for staying late to help the juniors with their free throws.'],
  ['Arjun Nair', 'Leo Martins', 12, 'That pass behind the back! I still do not know how you saw me.'],
  [
    'Arjun Nair',
    'Clara Bennett',
    5,
    'Arjun is first in the gym and last to leave, and it shows. A year ago he rushed every shot; now he reads the defence, finds the open player and keeps the whole team calm when the game is close. I am proud of him.',
  ],
  ['Arjun Nair', 'Felix Moreau', 2, 'A joy to watch. We drove an hour for the last match and would do it again.'],
  ['Leo Martins', 'Clara Bennett', 9, 'The hardest worker in defence this season.'],
  ['Leo Martins', 'Felix Moreau', 3, 'Ice cold from the corner. Keep shooting, Leo!'],
  ['Aisha Khan', 'Arjun Nair', 15, 'You never gave up, and the whole stand noticed.'],
  ['Ben Okafor', 'Leo Martins', 7, 'Nothing gets past Big Ben.'],
];

const portraits = seed('portraits of athletes and coaches', 36, async ({ work }) => {
  const stars = await work.records.find(userProfile, { path: 'user_types.user_type_name', is: PRESENTED_TYPES });
  for (const { _id, display_name: name, enterprise, alternative_user_image_name } of stars) {
    // Somebody in several teams takes the colour of the first story that names them.
    const story = TEAM_STORIES.find(({ coach, players }) => coach === name || players.includes(name));
    // A picture that is already set stays, and who appears in no story gets none.
    if (!story || alternative_user_image_name) continue;
    const drawn = portraitOf(name, story.colour, WOMEN.includes(name));
    const { folder, file } = await keepFile(
      work,
      userProfile,
      { public: true },
      enterprise.enterprise_id,
      drawn,
      'svg',
    );
    // Comes after the file is kept, because the folder and file name are known from then on.
    await work.records.updateQuietly(userProfile, _id, {
      alternative_user_image_path: folder,
      alternative_user_image_name: file,
    });
  }
});

const details = seed('facts and compliments of athletes', 36, async ({ work, addAll, lookup, daysFromNow }) => {
  const { records } = work;
  const stars = await records.find(userProfile, { path: 'user_types.user_type_name', is: PRESENTED_TYPES });
  // Reads the accounts in one go; the loop then picks each star's own by id.
  const accounts = await records.find(userAccount, { path: '_id', is: stars.map(accountIdOf) });
  for (const [i, star] of stars.entries()) {
    const coaches = star.user_types.some(isCoach);
    // Fills gaps without replacing a known value. Height and weight grow together with the index
    // and start over after twelve: star 14 gets 174 and 65. Coaches get neither.
    await records.updateQuietly(userProfile, star._id, {
      country: star.country ?? lookup('COUNTRIES', 'INDIA'),
      ...(!coaches && { height: star.height ?? 172 + (i % 12), weight: star.weight ?? 63 + (i % 12) }),
    });
    const account = accounts.find(({ _id }) => _id === accountIdOf(star))!;
    // Spreads the ages by index without chance. Athletes are 5600 to 6599 days old, about 15 to 18
    // years, and coaches 12000 to 17999, about 33 to 49. At index 3 an athlete is 6011 days old
    // and a coach 14991.
    const days = coaches ? 12_000 + ((i * 997) % 6000) : 5600 + ((i * 137) % 1000);
    // The date of birth is kept on the account, not on the profile, hence a second update.
    if (!account.date_of_birth)
      await records.updateQuietly(userAccount, account._id, { date_of_birth: daysFromNow(-days, 0) });
  }

  const people = await records.find(userProfile, { path: 'enterprise.enterprise_id', is: 1 });
  const named = (name: string) => people.find(({ display_name }) => display_name === name)!;
  // The compliment belongs to the enterprise and profile of the person praised, while the one who
  // praises is recorded as its creator.
  await addAll(
    userCompliment,
    COMPLIMENTS.map(([to, by, daysAgo, compliment]) => ({
      enterprise: named(to).enterprise,
      user_profile_id: named(to)._id,
      compliment,
      is_enabled: true,
      created_by: personOf(named(by), undefined),
      createdAt: daysFromNow(-daysAgo),
    })),
  );
});

export default [portraits, details];
