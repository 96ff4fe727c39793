/*
 * Declares the configuration options, each with the page it belongs to and, where needed, who
 * reads it, which settings readers see and which are secret. openSettings looks an option up by
 * its name, narrows the settings to `shown` and then masks `secrets`, in that order. A path in
 * both lists therefore reaches readers only as a sign that it is set, while a secret missing from
 * a given `shown` is dropped altogether. Without `shown`, readers get all settings with the
 * secrets masked.
 */
import { cacheSettingsCore } from '../../../domain/admin/config/cache-settings.ts';
import { firstGeneralSettings, generalSettingsCore } from '../../../domain/admin/config/general-settings.ts';
import { sponsorSettingsCore } from '../../../domain/commerce/banner-logging.ts';
import { paymentModesCore } from '../../../domain/commerce/payment-mode-settings.ts';
import { configOptionNamesEnum as names } from '../../../domain/constants/config-options.ts';
import { pluginSettingsCore } from '../../../domain/facilities/devices/plugin-settings.ts';
import { emailSettingsCore } from '../../../domain/messaging/email.ts';
import { profileViewsCore } from '../../../domain/social/profiles/profile-view-settings.ts';
import { approvalFlagsCore, approversCore } from '../../../domain/work/workforce/approval-settings.ts';
import { option } from '../../engine/options/option.ts';

/**
 * Paths are matched one level at a time: under `generalConfigOptions`, the path
 * 'generalConfigOptions.jaas_private_key' becomes 'jaas_private_key'. Without the prefix, a name
 * would match a top-level setting only.
 */
const general = (members: readonly string[]) => members.map((name) => `generalConfigOptions.${name}`);

/**
 * Lists are walked with unchanged paths, so 'secret_key' applies to each payment entry and needs
 * no index. What the general settings show follows the keys of firstGeneralSettings: a key added
 * there is shown to readers as well.
 */
export default [
  // Also published, where visitors read it.
  option(names.GENERAL_SETTINGS, {
    page: 'GENERAL_SETTINGS',
    read: 'guests',
    shown: ['languages', ...general(Object.keys(firstGeneralSettings.generalConfigOptions))],
    core: generalSettingsCore,
    secrets: general(['jaas_private_key', 'jaas_private_key_id', 'firebase_analytics_server_key']),
  }),
  option(names.APPROVERS_SETTING, { page: 'APPROVAL_SETTINGS', read: 'members', core: approversCore }),
  option(names.APPROVAL_SETTINGS, { page: 'APPROVAL_SETTINGS', read: 'members', core: approvalFlagsCore }),
  option(names.cacheConfigOptions, { page: 'CACHE_SETTINGS', core: cacheSettingsCore }),
  option(names.paygatesettings, {
    page: 'PAYMENT_GATEWAY_SETTINGS',
    read: 'external',
    // Payers are offered the gateway only if its entry is complete. Of the key they see that it is set.
    shown: [
      'payment_mode',
      'status',
      'merchant_identifier',
      'secret_key',
      'gateway_url',
      'web_site',
      'industry_type',
      'channel_id',
    ],
    core: paymentModesCore,
    listAs: 'entries',
    secrets: ['secret_key', 'identity_token', 'live_api_password'],
    called: ['gateway_url', 'transaction_status_url'],
  }),
  option(names.SPONSOR_SETTINGS, { page: 'SPONSOR_SETTINGS', core: sponsorSettingsCore }),
  option(names.splashConfigOptions, { page: 'SPLASH_SCREEN_SETTINGS' }),
  option(names.profileViewSettings, { page: 'PROFILE_VIEW_SETTINGS', core: profileViewsCore, listAs: 'entries' }),
  option(names.tavrinpluginsettings, { page: 'TAVRIN_PLUGIN_SETTINGS', core: pluginSettingsCore }),
  option('emailSettings', {
    page: 'EMAIL_SETTINGS',
    read: 'members',
    core: emailSettingsCore,
    shown: ['emailConfigOptions.from', 'emailConfigOptions.subject', 'emailConfigOptions.signature'],
  }),
];
