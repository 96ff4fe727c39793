import type { DefaultUiSettings } from './default-ui-settings.ts';
import type { Enterprise } from './enterprise.ts';

/** Visitors may look around as guests, unless the enterprise's settings say otherwise. */
export const takesGuests = (settings?: Partial<DefaultUiSettings>): boolean =>
  settings?.guest_user_settings?.is_guest_user_enabled !== false;

/** People join a private enterprise by referral code: fans too, as they read what guests would. */
export const isByInvitation = (
  { is_predefined }: Partial<Pick<Enterprise, 'is_predefined'>>,
  settings?: Partial<DefaultUiSettings>,
): boolean => !!is_predefined && !takesGuests(settings);
