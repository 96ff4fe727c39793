import type { SearchSource } from '../../domain/records/search-source.ts';
import { route } from '../engine/http/route.ts';

/** The pages that declare `search`, so that the app can search their records without loading their areas. */
export default route('GET', 'api/v1/searchsources', {
  handle: async ({ server }): Promise<SearchSource[]> =>
    server.areas.all('page').flatMap(({ page, names, tables: [path = ''], search }) => {
      const collection = search && server.collection(path);
      return collection ? [{ page, names, path, display: collection.core.display, view: search.view }] : [];
    }),
});
