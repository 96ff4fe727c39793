import { configOptionNamesEnum } from '../../domain/constants/config-options.ts';
import { boardCore, weightCore } from '../../domain/health/board-settings.ts';
import { option } from '../engine/options/option.ts';

// Fans' boards follow both.
export default [
  option(configOptionNamesEnum.DASHBOARD_SETTINGS, {
    page: 'DASHBOARD_SETTINGS',
    read: 'external',
    core: boardCore,
  }),
  option(configOptionNamesEnum.LUMORA_SETTINGS, {
    page: 'LUMORA_SETTINGS',
    read: 'external',
    core: weightCore,
    listAs: 'entries',
  }),
];
