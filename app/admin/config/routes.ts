import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { settingsRoute } from '../../framework/settings/settings.ts';
import { cacheSettings } from './cache-settings.ts';
import { labelTranslations } from './label-translations.ts';
import { lookupCodes } from './lookup-codes.ts';
import { lookupTypes } from './lookup-types.ts';

export default [
  ...recordRoutes(lookupCodes),
  ...recordRoutes(lookupTypes),
  ...recordRoutes(labelTranslations),
  settingsRoute(cacheSettings),
];
