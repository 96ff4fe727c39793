import { attributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import { facilityType, typeWordOf, type FacilityTypeRef } from '../../../domain/facilities/sites/facility-type.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { kiosk, KIOSK_ID, kioskTypeIdIn } from '../../../domain/facilities/sites/kiosk.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { mergeAttributes } from '../../engine/records/attribute-merge.ts';
import type { Draft } from '../../engine/records/collection.ts';
import { view } from '../../engine/records/view.ts';
import type { Work } from '../../engine/work.ts';
import { facilities } from '../sites/facilities.ts';

/** A new kiosk takes after the facility at which it stands, and is of the enterprise's kiosk type if there is one. */
async function settle(draft: Draft<Facility>, { records }: Work): Promise<void> {
  const place = (await records.get(facility, draft.parent_facility!.facility_id))!;
  const own = { path: 'enterprise.enterprise_id', is: place.enterprise.enterprise_id };
  const tied = kioskTypeIdIn(
    await records.find(attributeDefinition, { all: [own, { path: 'attribute_name', is: KIOSK_ID }] }),
  );
  const type = (await records.find(facilityType, own)).find(({ _id, facility_type_name: name }) =>
    tied ? _id === tied : typeWordOf(name) === 'Kiosk',
  );
  Object.assign(draft, {
    branch: place.branch,
    address: { ...place.address, ...draft.address },
    contact_details: place.contact_details,
    ...(type
      ? { facility_type: referenceTo<FacilityTypeRef>(facility.fields?.facility_type, type) }
      : { facility_icon_file_name: place.facility_icon_file_name }),
  });
}

export default view(kiosk, facilities, {
  where: { path: 'facilityTypeAttributes.attribute_name', is: KIOSK_ID },
  writes: {
    attributes: facilities.attributes,
    async beforeWrite(write) {
      const { draft, work, before } = write;
      if (!before) await settle(draft, work);
      else if (draft.address) draft.address = { ...before.address, ...draft.address };
      // A display name of its own, given on the facility's page, stays.
      if (draft.facility_name && before?.facility_display_name === before?.facility_name)
        draft.facility_display_name = draft.facility_name;
      if (draft.kiosk_id) {
        const id = { attribute_name: KIOSK_ID, attribute_values: [draft.kiosk_id] };
        const sent = { facilityTypeAttributes: [...(draft.facilityTypeAttributes ?? []), id] };
        mergeAttributes(facilities.attributes!, sent, before);
        Object.assign(draft, sent);
      }
      await facilities.beforeWrite!(write);
    },
    afterWrite: (write) => facilities.afterWrite!(write),
  },
});
