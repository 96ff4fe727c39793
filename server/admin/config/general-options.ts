import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { GeneralConfigOptions, GeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import type { Work } from '../../engine/work.ts';

/** The limits and switches of an enterprise's general settings, where it has stored any. */
export async function generalOptionsOf(work: Work, enterpriseId: number): Promise<GeneralConfigOptions | undefined> {
  const option = await work.records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: 'generalSettings' },
    ],
  });
  return (option?.configoption_json as Partial<GeneralSettings> | undefined)?.generalConfigOptions;
}
