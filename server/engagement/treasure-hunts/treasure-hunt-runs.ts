import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { isProven, type Proof } from '../../../domain/engagement/treasure-hunts/clue-checks.ts';
import { playedChain } from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import {
  treasureHuntRun,
  type TreasureHuntUserNavigation as Run,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt-run.ts';
import { treasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';
import { isGuest } from '../../engine/session/caller.ts';
import { personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { cluesOf, requireStatus } from './hunt-rules.ts';

type Arrival = (Proof & { clue_id?: unknown }) | null;

const byId = <T extends { _id: number }>(records: readonly T[]) => new Map(records.map((one) => [one._id, one]));

/** Arrivals are only appended: each new one is the next of the chain, and brings its proof. */
async function advanced(run: Run, sent: readonly Arrival[], firstId: number | null | undefined, work: Work) {
  const chain = playedChain(firstId, await cluesOf(work, run.treasure_hunt_id));
  const now = work.now.toISOString();
  const reached = [...run.user_navigated_clues];
  for (const arrival of sent.slice(reached.length)) {
    const clue = chain[reached.length];
    if (!clue || arrival?.clue_id !== clue._id || !isProven(clue, arrival))
      throw badRequest('The clue was not reached');
    reached.push({ clue_id: clue._id, reached_datetime: now });
  }
  const isFinished = !run.end_datetime && reached.length > 0 && reached.length === chain.length;
  const duration = Math.floor((work.now.getTime() - Date.parse(run.start_datetime)) / 1000);
  return { user_navigated_clues: reached, ...(isFinished && { end_datetime: now, duration }) };
}

export default collection(treasureHuntRun, {
  // Reports and widgets count them all, so a list needs to name no hunt.
  visible: ({ work }) => whereCallerCan(work, 'TREASURE_HUNTS', 'VIEW'),
  access: {
    read: 'guests',
    create: 'external',
    change: 'own',
    remove: 'nobody',
    fields: ['treasure_hunt_id', 'player_name', 'duuId', 'user_navigated_clues'],
  },
  // Guests learn how many players have reached a clue, but not who they are.
  hidden: ({ work: { caller } }) => [
    'duuId',
    'player_name',
    'created_by',
    'updated_by',
    ...(isGuest(caller) ? (['user_profile_id'] as const) : []),
  ],
  sort: '_id$1',
  unsearchable: ['user_profile_id', 'user_navigated_clues'],
  // The app finds a player's own run by it.
  filters: { user_profile_id: ({ work: { caller } }) => ({ path: 'user_profile_id', is: caller.profileId }) },

  async beforeWrite({ draft, work, before }) {
    draft.treasure_hunt_id = (before ?? draft).treasure_hunt_id;
    const hunt = (await work.records.get(treasureHunt, draft.treasure_hunt_id!))!;
    requireStatus(hunt, 'IN_PROGRESS', work);
    if (before)
      return void Object.assign(
        draft,
        await advanced(before, draft.user_navigated_clues ?? [], hunt.initial_clue_id, work),
      );
    Object.assign(draft, {
      user_profile_id: work.caller.profileId,
      is_guest_user_enabled: false,
      start_datetime: work.now.toISOString(),
      user_navigated_clues: [],
    });
  },

  async present({ records: runs, work, request }) {
    // Others learn how many have reached a clue and who has finished, but not who is where, or was when.
    for (const run of runs.filter((one) => one.user_profile_id !== work.caller.profileId)) {
      run.user_navigated_clues = run.user_navigated_clues.map(({ clue_id }) => ({ clue_id }));
      if (!run.end_datetime) delete run.user_profile_id;
    }
    if (!request || !runs.length || isGuest(work.caller)) return;
    const ids = runs.map(({ user_profile_id }) => Number(user_profile_id)).filter(Boolean);
    const found = await work.records.find(userProfile, { path: '_id', is: ids });
    const accountIds = found.map(({ user_id }) => Number(user_id));
    const accounts = await work.records.find(userAccount, { path: '_id', is: accountIds });
    const [profileOf, accountOf] = [byId(found), byId(accounts)];
    for (const run of runs) {
      const profile = profileOf.get(Number(run.user_profile_id));
      if (!profile) continue;
      const account = accountOf.get(Number(profile.user_id));
      const { _id, f_name, l_name, user_image_path, user_image_name } = personOf(profile, account);
      run.user_profile_id = { _id, f_name, l_name, nick_name: account?.nick_name, user_image_path, user_image_name };
    }
  },
});
