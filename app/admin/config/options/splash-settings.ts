import { configOptionNamesEnum } from '../../../../domain/constants/config-options.ts';
import { settings } from '../../../framework/settings/settings.ts';

/** What the app shows while it starts. */
export const splashSettings = settings({
  page: 'SPLASH_SCREEN_SETTINGS',
  title: 'COMMON_PAGE_TITLES.SPLASH_SCREEN_SETTINGS',
  base: '/splashscreensettings/SplashComponent',
  module: 'splashscreen',
  option: configOptionNamesEnum.splashConfigOptions,
  track: 'SPLASH_SETTINGS',
  fields: {
    configoption_image_path: {
      label: 'CONFIG_OPTIONS.SPLASH_IMAGE',
      frame: 'free',
      subject: 'configoption_description',
      wide: true,
    },
    configoption_description: { label: 'CONFIG_OPTIONS.DISPLAY_TEXT', max: 120, wide: true },
  },
});
