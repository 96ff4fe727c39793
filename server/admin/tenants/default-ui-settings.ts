import { defaultUiSettings, firstUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';

export default [
  collection(defaultUiSettings, {
    scope: 'settings',
    defaults: () => structuredClone(firstUiSettings),
  }),
  publication('default_ui_settings', {
    from: ['defaultuisettings', 'enterprises'],
    async files(work, enterpriseId) {
      const own = await work.records.first(defaultUiSettings, { path: 'enterprise.enterprise_id', is: enterpriseId });
      const enterprise = (await work.server.enterpriseNames()).get(enterpriseId);
      return { 'default_ui_settings/defaultUI.json': { ...firstUiSettings, ...own, enterprise } };
    },
  }),
];
