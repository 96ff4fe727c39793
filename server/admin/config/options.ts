import { firstGeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import { configOptionNamesEnum as names } from '../../../domain/constants/config-options.ts';
import { option } from '../../engine/options/option.ts';

const general = (members: readonly string[]) => members.map((name) => `generalConfigOptions.${name}`);

export default [
  // Also published, where visitors read it.
  option(names.GENERAL_SETTINGS, {
    page: 'GENERAL_SETTINGS',
    read: 'guests',
    shown: ['languages', ...general(Object.keys(firstGeneralSettings.generalConfigOptions))],
    secrets: general(['jaas_private_key', 'jaas_private_key_id', 'firebase_analytics_server_key']),
  }),
  option(names.APPROVERS_SETTING, { page: 'APPROVAL_SETTINGS', read: 'members' }),
  option(names.APPROVAL_SETTINGS, { page: 'APPROVAL_SETTINGS', read: 'members' }),
  option(names.cacheConfigOptions, { page: 'CACHE_SETTINGS' }),
  option(names.paygatesettings, {
    page: 'PAYMENT_GATEWAY_SETTINGS',
    read: 'external',
    shown: ['payment_mode', 'status', 'merchant_identifier', 'web_site', 'industry_type', 'channel_id'],
    secrets: ['secret_key', 'identity_token', 'live_api_password'],
    called: ['gateway_url', 'transaction_status_url'],
  }),
  option(names.SPONSOR_SETTINGS, { page: 'SPONSOR_SETTINGS' }),
  option(names.splashConfigOptions, { page: 'SPLASH_SCREEN_SETTINGS' }),
  option(names.profileViewSettings, { page: 'PROFILE_VIEW_SETTINGS' }),
  option(names.tavrinpluginsettings, { page: 'TAVRIN_PLUGIN_SETTINGS' }),
  option('emailSettings', {
    page: 'EMAIL_SETTINGS',
    read: 'members',
    shown: ['emailConfigOptions.from', 'emailConfigOptions.subject', 'emailConfigOptions.signature'],
  }),
];
