import { type EmailSettings, emailSettingsCore } from '../../../../domain/messaging/email.ts';
import { settings } from '../../../framework/settings/settings.ts';

/** What a new e-mail starts with. */
export const emailSettings = settings<EmailSettings>({
  page: 'EMAIL_SETTINGS',
  title: 'COMMON_PAGE_TITLES.EMAIL_SETTINGS',
  base: '/configoptions/emailsettings',
  module: 'emailsettings',
  option: 'emailSettings',
  core: emailSettingsCore,
  fields: {
    'emailConfigOptions.from': { label: 'EMAIL_SETTINGS.FROM' },
    'emailConfigOptions.subject': { label: 'EMAIL_SETTINGS.SUBJECT' },
    'emailConfigOptions.signature': { label: 'COMMON_PAGE_TITLES.MESSAGE' },
  },
});
