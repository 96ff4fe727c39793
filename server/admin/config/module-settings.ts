import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(moduleSettings, {
  scope: 'shared',
  access: { pick: 'members' },
  sort: 'module.page_name$1',
  pick: { fields: ['module', 'application'] },
  beforeWrite(draft, _work, before) {
    if (before) {
      delete draft.module;
      delete draft.application;
    }
  },
});
