import { needsRight } from '../../../framework/kinds/may-open.ts';
import { settingsRoute } from '../../../framework/settings/settings.ts';
import { profileViewSettings } from './profile-view-settings.ts';

export default [{ ...settingsRoute(profileViewSettings), canActivate: [needsRight('PROFILE_VIEW_SETTINGS', 'VIEW')] }];
