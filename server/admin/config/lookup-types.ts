/*
 * Declares the shared collection of lookup types, sorted by name, and ties three of their members
 * to the setting that governs changes to each of them.
 */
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
  pick: { fields: ['lookup_type_name', 'enterprise', 'non_zero_enterprise_settings'] },
  sort: 'lookup_type_name$1',
});
