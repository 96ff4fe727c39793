import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { registrationKindsEnum } from '../../../domain/constants/vocabulary.ts';
import { seesWhole } from '../../admin/users/profile-privacy.ts';
import { supplement } from '../../engine/records/supplement.ts';

/** A fan's page names the home town. The rest of the address stays private. */
export default supplement(userProfile, async (profile, work) => {
  const isFan = profile.user_types?.some(({ user_type_name }) => user_type_name === registrationKindsEnum.FAN);
  if (!isFan || (await seesWhole(profile, work))) return {};
  const [first] = (await work.records.get(userProfile, profile._id))?.address ?? [];
  return first ? { home_town: { city: first.city, country: first.country } } : {};
});
