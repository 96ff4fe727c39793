import { completeUiSettings, defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { FIRST_BUILDING } from './building-files.ts';

/** Not made from places: they are saved all day, which would undo a rollback to an earlier look. */
export default publication('ui settings', {
  from: [defaultUiSettings.path, 'enterprises'],
  async files(work, enterpriseId) {
    const own = await work.records.first(defaultUiSettings, { path: 'enterprise.enterprise_id', is: enterpriseId });
    const settings = completeUiSettings(own);
    const buildingCode = settings.buildingCode.length ? settings.buildingCode : [FIRST_BUILDING];
    const named = (await work.server.enterpriseNames()).get(enterpriseId);
    return { 'default_ui_settings/defaultUI.json': { ...settings, buildingCode, enterprise: named } };
  },
});
