import type { UserProfile } from '../../admin/users/user-profile.ts';
import { isCoach } from '../teams/squad-member.ts';

/** Coaches keep the figures and goals of their own sports, without a right of their role. No sport stands for any. */
export const coaches = (profile: Pick<UserProfile, 'user_types' | 'sports'> | undefined, sportId?: number): boolean =>
  !!profile?.user_types?.some(isCoach) &&
  (sportId === undefined || !!profile.sports?.some(({ sport_id }) => sport_id === sportId));
