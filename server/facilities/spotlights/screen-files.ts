import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { spotlightConfiguration } from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import { screensIn } from '../../../domain/facilities/spotlights/spotlight-screens.ts';
import { spotlight } from '../../../domain/facilities/spotlights/spotlight.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { targetPages } from './target-pages.ts';

export default publication('spotlight screens', {
  from: [spotlight.path, spotlightConfiguration.path],
  pages: ['FACILITY_SPOTLIGHT'],
  async files(work, enterpriseId) {
    const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
    const screens = await work.records.find(spotlight, own);
    const configurations = await work.records.find(spotlightConfiguration, own);
    const routes = new Map(targetPages(work).map(({ id, route }) => [String(id), route]));
    return Object.fromEntries(
      LANGUAGES.map(({ language_code }) => [
        `facility_spotlight_screens/${language_code}.json`,
        screensIn(language_code, screens, configurations, routes),
      ]),
    );
  },
});
