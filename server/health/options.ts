import { configOptionNamesEnum } from '../../domain/constants/config-options.ts';
import { option } from '../engine/options/option.ts';

// Fans' boards follow both.
export default [
  option(configOptionNamesEnum.DASHBOARD_SETTINGS, { page: 'DASHBOARD_SETTINGS', read: 'external' }),
  option(configOptionNamesEnum.LUMORA_SETTINGS, { page: 'LUMORA_SETTINGS', read: 'external' }),
];
