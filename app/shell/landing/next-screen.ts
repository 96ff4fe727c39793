import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { takesGuests } from '../../../domain/admin/tenants/guest-entry.ts';
import { STANDARD_HOME } from '../../core/session/session-service.ts';

/** What the address that led to the landing page asks for. */
export interface LandingRequest {
  readonly enterpriseId: string | null;
  readonly isRegistration: boolean;
  readonly isLogin: boolean;
  readonly isDirectSchoolRegistration: boolean;
}

const isNumber = (text: string | undefined): text is string => text !== undefined && !Number.isNaN(Number(text));

export function landingRequest(params: Readonly<Record<string, string | undefined>>): LandingRequest {
  const { enterpriseId, registrationEnterpriseId, login, school } = params;
  return {
    enterpriseId: isNumber(enterpriseId)
      ? enterpriseId
      : isNumber(registrationEnterpriseId)
        ? registrationEnterpriseId
        : null,
    isRegistration: isNumber(registrationEnterpriseId),
    isLogin: !!login,
    isDirectSchoolRegistration: !!school,
  };
}

export const homeOf = (settings: Partial<DefaultUiSettings>) =>
  settings.homeScreen?.shortcutFilter?.home_screen_path || STANDARD_HOME;

/** Without guests, an enterprise begins with its sign-in. */
export const guestHomeOf = (settings: Partial<DefaultUiSettings>) =>
  takesGuests(settings) ? homeOf(settings) : '/login';

/** Where a visitor goes who has chosen an enterprise. Both times are texts of the form "YYYY-MM-DD HH:mm:ss". */
export function nextScreen(
  request: LandingRequest,
  settings: Partial<DefaultUiSettings>,
  now: string,
  rulesRest?: string,
): string {
  if (request.isRegistration) return '/register';
  if (request.isLogin) return '/login';
  if (request.isDirectSchoolRegistration) return '/enterpriseregister';
  const showsRules = settings.screens?.rules_remainder?.is_screen_enabled && (!rulesRest || rulesRest <= now);
  return showsRules && takesGuests(settings) ? '/driverules' : guestHomeOf(settings);
}
