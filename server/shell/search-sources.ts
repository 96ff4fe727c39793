import type { SearchSource } from '../../domain/records/search-source.ts';
import { route } from '../engine/http/route.ts';

/** The pages that declare `search`, so that the app can search their records without loading their areas. */
export default route('GET', 'api/v1/searchsources', {
  handle: async ({ server }): Promise<SearchSource[]> =>
    server.areas.all('page').flatMap(({ page, names, tables: [path = ''], search }) => {
      const core = search && server.collection(path)?.core;
      const list = search?.list ?? core;
      return list ? [{ page, names, path: list.path, display: list.display, view: search?.view }] : [];
    }),
});
