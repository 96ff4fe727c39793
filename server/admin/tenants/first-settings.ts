import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { defaultUiSettings, firstUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { firstOptions } from '../config/first-options.ts';
import type { Work } from '../../engine/work.ts';

/** The settings that administrators find when their enterprise is new. Whoever adds an enterprise past its collection calls this too. */
export async function addFirstSettings(work: Work, enterprise: EnterpriseRef): Promise<void> {
  await work.records.insert(defaultUiSettings, { ...structuredClone(firstUiSettings), enterprise });
  for (const option of firstOptions(enterprise)) await work.records.insert(configOption, option);
}
