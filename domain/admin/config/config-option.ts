import { image, text, json } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** A named group of settings of an enterprise; each name has a settings object of its own shape. */
export interface ConfigOption extends TenantRecord {
  configoption_name: string;
  configoption_json: Record<string, unknown> | unknown[];
  description?: string;
  configoption_image_path?: string;
  configoption_image_name?: string;
}

export const configOption = core<ConfigOption>({
  path: 'configoptions',
  display: 'configoption_name',
  json: 'ConfigOptionsData',
  fields: {
    configoption_name: text({ required: true, fixed: 'kept', max: 80 }),
    configoption_json: json(),
    description: text({ max: 4000 }),
    configoption_image_path: image('configOptionImage', 'configoption_image_name', { public: true }),
  },
  indexed: ['configoption_name'],
  unique: [['configoption_name']],
});
