import type { TenantRecord } from '../../../domain/records/references.ts';
import type { PageContext } from '../kinds/kind.ts';
import { linkCell } from '../table/link-cell.ts';
import type { ShownCell } from '../table/list-row.ts';

/** The cell of the enterprise column as a link, for those who may open the enterprise. */
export function enterpriseLink<T extends TenantRecord>(
  { _id, enterprise }: T,
  { can }: PageContext<T>,
  field = 'enterprise.short_name',
): ShownCell | undefined {
  if (!can(['ENTERPRISES', 'VIEW'])) return undefined;
  const { short_name: text, enterprise_id } = enterprise;
  return {
    text,
    markup: linkCell(text, field + _id, `enterprises/enterprises/${enterprise_id}/view`),
  };
}
