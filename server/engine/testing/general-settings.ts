import type { GeneralConfigOptions, GeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import type { Visitor } from './visitor.ts';

/** Changes some general settings of the administrator's own enterprise. */
export async function changeGeneralSettings(admin: Visitor, changes: Partial<GeneralConfigOptions>): Promise<void> {
  const { rows } = await admin.list<{ _id: number; configoption_json: GeneralSettings }>(
    'configoptions?type=list&configoption_name=generalSettings',
  );
  const { _id, configoption_json: stored } = rows[0]!;
  const configoption_json = { ...stored, generalConfigOptions: { ...stored.generalConfigOptions, ...changes } };
  const { status } = await admin.ask('PUT', `configoptions/${_id}`, { configoption_json });
  if (status !== 200) throw new Error(`Changing the general settings was answered with ${status}`);
}
