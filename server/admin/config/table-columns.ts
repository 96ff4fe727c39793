import { tableColumns, type TableColumnsReply } from '../../../domain/records/table-columns.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { inCircle } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';

const EDITORS = ['LIST_VIEWS', 'ATTRIBUTE_DEFINITIONS', 'MODULE_MANAGER'] as const;

/** Administrators, and whoever has been given one of the pages that offer columns. */
async function mayAsk({ caller, server }: Work): Promise<boolean> {
  const { enterprise_id } = caller.enterprise;
  if (inCircle(caller, 'admins', enterprise_id)) return true;
  for (const page of EDITORS) if (await server.rights.can(caller, page, 'VIEW', enterprise_id)) return true;
  return false;
}

export default route('GET', 'api/v1/tablecolumnsapi', {
  async handle(work, { query }): Promise<TableColumnsReply> {
    if (!(await mayAsk(work))) throw notAllowed();
    const collection = work.server.collection(String(query['tablename']));
    return collection ? tableColumns(collection.core, String(query['search'] ?? '')) : { columns: [], refColumns: [] };
  },
});
