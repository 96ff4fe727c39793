import { configOption, type ConfigOption } from '../../domain/config/config-option.ts';
import { configOptionNamesEnum } from '../../domain/constants/config-options.ts';
import { collection } from '../engine/records/collection.ts';
import { isPlatform } from '../engine/session/caller.ts';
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

const ADMINISTRATORS = ['ADMIN', 'ENTERPRISE_ADMIN'];

export default collection(configOption, {
  scope: 'settings',
  // Not a page of its own: each option is edited on its own settings page.
  access: { write: 'right' },
  visible: ({ caller }) =>
    isPlatform(caller) || ADMINISTRATORS.includes(caller.role)
      ? undefined
      : { path: 'configoption_name', is: OPEN_TO_MEMBERS },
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
