import { facilityType, FIRST_TYPE_COLOR, type FacilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';
import { refreshCopies } from '../../engine/records/uses.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { iconNamed } from './ui-icons.ts';

/** What a type's facilities keep in their settings. */
export const flagsOf = ({ is_special, is_transactable, is_events_enabled }: Partial<FacilityType>) => ({
  is_special,
  is_transactable,
  is_events_enabled,
});

export default [
  collection(facilityType, {
    access: { pick: 'members' },
    sort: 'facility_type_name$1',
    attributes: [
      { field: 'facilityTypeAttributes', changed: 'facilityTypeAttributes', added: 'facilityTypeAttributes' },
    ],
    defaults: () => ({ facility_type_background_color: FIRST_TYPE_COLOR }),
    pick: {
      fields: [
        'facility_type_display_name',
        'facility_type_icon',
        'is_transactable',
        'is_events_enabled',
        'is_special',
      ],
    },
    async beforeWrite({ draft, work }) {
      const icon = draft.facility_type_icon;
      if (icon === undefined) delete draft.facility_type_icon_name;
      else draft.facility_type_icon_name = icon ? (await iconNamed(work, icon)).icon_display_name : '';
    },
    async afterWrite({ record: type, work: { records }, before }) {
      if (!before) return;
      const hasOtherIcon = type.facility_type_icon !== before.facility_type_icon;
      if (!hasOtherIcon && JSON.stringify(flagsOf(type)) === JSON.stringify(flagsOf(before))) return;
      for (const { _id } of await records.find(facility, { path: 'facility_type.facility_type_id', is: type._id })) {
        const one = await records.hold(facility, _id);
        if (!one) continue;
        const followsIcon = one.facility_icon_file_name === before.facility_type_icon;
        await records.update(facility, _id, {
          settings: { ...one.settings, ...flagsOf(type) },
          ...(followsIcon && { facility_icon_file_name: type.facility_type_icon }),
        });
      }
    },
  }),

  // In older installations the copies lack the display name.
  seed('display names of facility types', 16, async ({ work }) => {
    for (const type of await work.records.find(facilityType)) await refreshCopies(facilityType, type, {}, work);
  }),

  publication('facility types', {
    from: ['facilitytypes'],
    files: async ({ records }, enterpriseId) => ({
      'facility_types/facility_types.json': await records.find(
        facilityType,
        { path: 'enterprise.enterprise_id', is: enterpriseId },
        { sort: 'facility_type_name$1' },
      ),
    }),
  }),
];
