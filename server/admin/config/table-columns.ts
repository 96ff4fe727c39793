import { tableColumns, type TableColumnsReply } from '../../../domain/records/table-columns.ts';
import { route } from '../../engine/http/route.ts';

/** Names only, which the app's own code holds too; so anyone who is signed in may ask. */
export default route('GET', 'api/v1/tablecolumnsapi', {
  handle: async ({ server }, { query }): Promise<TableColumnsReply> => {
    const collection = server.collection(String(query['tablename']));
    return collection ? tableColumns(collection.core, String(query['search'] ?? '')) : { columns: [], refColumns: [] };
  },
});
