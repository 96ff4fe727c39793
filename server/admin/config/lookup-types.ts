import { lookupType } from '../../../domain/admin/config/lookup-type.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(lookupType, {
  scope: 'shared',
  settingSwitches: {
    lookup_type_display_name: 'can_edit_lookup_display_names',
    description: 'can_edit_lookup_descriptions',
    is_enabled: 'can_disable_lookup_names',
  },
  access: { pick: 'admins' },
  pick: { fields: ['lookup_type_name'] },
  /** They are picked for new codes, which an enterprise adds to its own types and where the platform lets it. */
  visible({ caller }, picking, query) {
    if (!picking) return undefined;
    const enterpriseId = Number(query?.['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
    return {
      any: [
        { path: 'enterprise.enterprise_id', is: enterpriseId },
        { path: 'non_zero_enterprise_settings.can_create_lookup_names', is: true },
      ],
    };
  },
  sort: 'lookup_type_name$1',
});
