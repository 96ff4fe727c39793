import { configOption, type ConfigOption } from '../../domain/config/config-option.ts';
import { syncSetting } from '../../domain/config/sync-setting.ts';
import { configOptionNamesEnum } from '../../domain/constants/config-options.ts';
import { administers } from '../../domain/users/administrators.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { collection } from '../engine/records/collection.ts';
import { listRecords } from '../engine/records/read-records.ts';
import { isPlatform, membershipIn, type Caller } from '../engine/session/caller.ts';
import { keepSecrets, withoutSecrets } from './option-secrets.ts';

/** Options that every member's app reads; the others are for administrators. */
const OPEN_TO_MEMBERS: readonly string[] = [
  configOptionNamesEnum.GENERAL_SETTINGS,
  configOptionNamesEnum.APPROVERS_SETTING,
  configOptionNamesEnum.APPROVAL_SETTINGS,
  configOptionNamesEnum.SYNC_SETTINGS,
  configOptionNamesEnum.SPONSOR_SETTINGS,
  configOptionNamesEnum.configHighlights,
  configOptionNamesEnum.profileViewSettings,
  configOptionNamesEnum.LUMORA_SETTINGS,
  configOptionNamesEnum.WELLNESS_ELEMENT_SETTINGS,
  configOptionNamesEnum.attachmentConfigOptions,
  configOptionNamesEnum.cacheConfigOptions,
  configOptionNamesEnum.paygatesettings,
  configOptionNamesEnum.Faqs,
  configOptionNamesEnum.tavrinpluginsettings,
  'estoreSettings',
  'emailSettings',
];

/** The settings page that edits an option; administrators edit the others. */
const PAGES: Readonly<Record<string, PageKind>> = {
  [configOptionNamesEnum.SPONSOR_SETTINGS]: 'SPONSOR_SETTINGS',
  [configOptionNamesEnum.splashConfigOptions]: 'SPLASH_SCREEN_SETTINGS',
  [configOptionNamesEnum.profileViewSettings]: 'PROFILE_VIEW_SETTINGS',
  [configOptionNamesEnum.paygatesettings]: 'PAYMENT_GATEWAY_SETTINGS',
  [configOptionNamesEnum.cacheConfigOptions]: 'CACHE_SETTINGS',
  [configOptionNamesEnum.tavrinpluginsettings]: 'TAVRIN_PLUGIN_SETTINGS',
  emailSettings: 'EMAIL_SETTINGS',
  estoreSettings: 'ESTORE_SETTINGS',
};

const mayKeep = (caller: Caller, enterpriseId: number) =>
  isPlatform(caller) || administers(membershipIn(caller, enterpriseId).role);

export default collection(configOption, {
  scope: 'settings',
  access: {
    write: ({ caller, server }, enterpriseId, option) => {
      const page = PAGES[(option as ConfigOption | undefined)?.configoption_name ?? ''];
      return page ? server.rights.can(caller, page, 'EDIT', enterpriseId) : mayKeep(caller, enterpriseId);
    },
  },
  visible: ({ caller }) =>
    isPlatform(caller)
      ? undefined
      : {
          any: [
            { path: 'enterprise.enterprise_id', is: [...caller.enterprises].filter((id) => mayKeep(caller, id)) },
            { path: 'configoption_name', is: OPEN_TO_MEMBERS },
          ],
        },
  filters: { configoption_name: (name) => ({ path: 'configoption_name', is: name }) },
  reads: {
    list: {
      run(work, { query }) {
        const asksForSync = query['configoption_name'] === configOptionNamesEnum.SYNC_SETTINGS;
        return listRecords(work.server.collection(asksForSync ? syncSetting.path : configOption.path)!, query, work);
      },
    },
  },
  pick: { fields: ['configoption_name', 'configoption_json', 'enterprise'] },
  beforeWrite(draft, work, before) {
    if (before) delete draft.configoption_name;
    if (draft.configoption_json !== undefined)
      draft.configoption_json = keepSecrets(draft.configoption_json, before?.configoption_json, work.server.signingKey) as ConfigOption['configoption_json'];
  },
  present: (options) => {
    for (const option of options) option.configoption_json = withoutSecrets(option.configoption_json);
  },
});
