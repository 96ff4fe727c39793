import { defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import type { Work } from '../../engine/work.ts';

export const uiSettingsOf = ({ records }: Work, enterpriseId: number) =>
  records.first(defaultUiSettings, { path: 'enterprise.enterprise_id', is: enterpriseId });
