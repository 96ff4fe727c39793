/*
 * Mounts the profile view settings as the single route here.
 */
import { settingsRoute } from '../../../framework/settings/settings.ts';
import { profileViewSettings } from './profile-view-settings.ts';

export default [settingsRoute(profileViewSettings)];
