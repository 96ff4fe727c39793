/*
 * Sets the rules for reading and writing lookup codes. A new code passes beforeWrite, which checks
 * its type, copies the type's names into it and gives it a key if it has none; present then
 * repeats each id as lookup_id.
 */
import { lookupCode, lookupKeyOf } from '../../../domain/admin/config/lookup-code.ts';
import { lookupType } from '../../../domain/admin/config/lookup-type.ts';
import { notAllowed, notValid } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(lookupCode, {
  scope: 'shared',
  settingSwitches: {
    lookup_display_name: 'can_edit_display_name',
    description: 'can_edit_description',
    is_enabled: 'can_disable',
  },
  sort: 'lookupType.lookup_type_name$1',
  // They are published, too; devices keep the whole list for when they have no connection.
  access: { read: 'guests' },
  pick: { by: ['lookupType.lookup_type_name'], fields: ['lookup_name', 'description'] as never, sort: '_id$1' },
  // Both mean "all codes of the enterprise", which a list without a page number gives.
  filters: { lookupCodesJson: () => undefined },
  async beforeWrite({ draft, work, before }) {
    // The checks concern adding only; a change to a stored code passes untouched.
    if (before) return;
    const type = await work.records.get(lookupType, Number(draft.lookupType?.lookup_type_id));
    if (!type) throw notValid('lookupType');
    // An enterprise may extend its own types freely; in another owner's type it needs
    // can_create_lookup_names.
    const own = type.enterprise.enterprise_id === draft.enterprise?.enterprise_id;
    if (!own && !type.non_zero_enterprise_settings?.can_create_lookup_names)
      throw notAllowed('Only the platform adds codes to this type', 'REFUSALS.PLATFORM_ADDS_CODES');
    draft.lookupType = {
      lookup_type_id: type._id,
      lookup_type_name: type.lookup_type_name,
      lookup_type_display_name: type.lookup_type_display_name,
    };
    // An empty key counts as missing too, and is made from the display name.
    draft.lookup_name ||= lookupKeyOf(String(draft.lookup_display_name));
  },
  present: ({ records: codes }) => {
    for (const code of codes) Object.assign(code, { lookup_id: code._id });
  },
});
