import { type ApplicationPage, moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import type { Work } from '../../engine/work.ts';

/** The page that a body names in `field`, as the enterprise has it. With a table, that must be one of the page's. */
export async function storedPage(
  work: Work,
  enterpriseId: number,
  sent: Partial<ApplicationPage> | undefined,
  table?: string,
  field = 'page',
): Promise<{ page: ApplicationPage; application: LookupRef }> {
  const [settings] = await sharedRecords(work.records, moduleSettings, enterpriseId, [
    { path: 'module.page_name', is: String(sent?.page_name) },
  ]);
  if (!settings) throw notValid(field);
  const { module, application, page_display_name } = settings;
  if (table !== undefined && !module.underlying_tables?.some(({ name }) => name === table)) throw notValid('table');
  return { page: { ...module, page_display_name }, application };
}
