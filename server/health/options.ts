import { configOptionNamesEnum } from '../../domain/constants/config-options.ts';
import { boardFields, weightFields } from '../../domain/health/board-settings.ts';
import { option } from '../engine/options/option.ts';

// Fans' boards follow both.
export default [
  option(configOptionNamesEnum.DASHBOARD_SETTINGS, {
    page: 'DASHBOARD_SETTINGS',
    read: 'external',
    fields: boardFields,
  }),
  option(configOptionNamesEnum.LUMORA_SETTINGS, {
    page: 'LUMORA_SETTINGS',
    read: 'external',
    fields: weightFields,
    listAs: 'entries',
  }),
];
