import { inject } from '@angular/core';
import { displayStatusOf, isElsewhere, isInternal, isOnline } from '../../../domain/events/event-rules.ts';
import type { Event } from '../../../domain/events/event.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';
import { onlineAddressOf } from '../event-places.ts';

type Context = FormContext<Event>;
type Test = (context: Context) => boolean;

const heldAt =
  (test: (event: Partial<Event>) => boolean) =>
  ({ values }: Context) =>
    test(values as Partial<Event>);
const [inside, online, elsewhere] = [isInternal, isOnline, isElsewhere].map(heldAt) as [Test, Test, Test];
const hasFacility = (context: Context) => inside(context) && !!context.values.facility;
const isUnderWay = ({ mode, record }: Context) =>
  mode === 'edit' && displayStatusOf(record!, new Date()) === 'IN_PROGRESS';

const getFacilityRecordById = (id: number | string) => inject(Collections).of(facility).get(id);

/** The form starts with the owner's own address, which is not where a facility is. */
function addressAt(held: Facility | undefined): Partial<Event> {
  const { address_line1, address_line2, city, country, state, ZIP } = held?.address ?? {};
  return held ? { address: { address_line1, address_line2, city, country, state, ZIP } } : {};
}

/** The place of an event that is made for one facility. */
export async function heldIn(id: string, { enterprise }: Context): Promise<Partial<Event>> {
  const [held, types] = await Promise.all([
    getFacilityRecordById(id),
    inject(ConfigurationService).lookupOptions('EVENT_LOCATIONS', '', enterprise.enterprise_id),
  ]);
  const { lookup_id, lookup_name } = types.find((type) => type.lookup_name === 'INTERNAL')!;
  return {
    event_location_type: { lookup_id, lookup_name },
    facility: { facility_id: held._id, facility_name: held.facility_name },
    settings: held.settings,
    ...addressAt(held),
  };
}

export const placeFields: KindLayout<Event> = {
  event_location_type: {
    label: 'EVENTS.EVENT_LOCATION',
    in: ['create', 'edit'],
    pick: 0,
    changed: (context) => ({
      ...(context.mode === 'create' && { facility: null, settings: null }),
      ...(online(context) && { event_url: onlineAddressOf(context.values.event_name ?? '') }),
    }),
  },
  facility: {
    label: 'COMMON_PAGE_TITLES.FACILITY',
    in: ['create', 'edit'],
    query: () => [['settings.is_events_enabled', true]],
    missing: 'EVENTS.NO_FACILITY',
    when: inside,
    changed(context) {
      const held = context.chosen<Facility>('facility');
      return {
        ...(context.mode === 'create' && { settings: held?.settings }),
        ...(!isUnderWay(context) && addressAt(held)),
      };
    },
  },
  event_url: { label: 'EVENTS.EVENT_URL', when: online, in: ['create', 'edit'] },
};

const window = (name: string) => ({ label: `EVENTS.${name}`, in: ['create', 'edit'] as const, when: hasFacility });

export const windowFields: KindLayout<Event> = {
  'settings.advanced_reservation_window_in_days': window('ADVANCE_WINDOW'),
  'settings.early_checkin_window_in_mins': window('EARLY_CHECKIN_WINDOW'),
  'settings.expiration_grace_period_in_mins': window('GRACE_PERIOD'),
  'settings.max_reservation_window_in_hrs': window('MAX_WINDOW'),
};

const always = { locked: isUnderWay, when: (context: Context) => !online(context) };

export const venueFields: KindLayout<Event> = {
  'address.venue': {
    label: 'COMMON_ADDRESS_BLOCK.VENUE',
    when: (context) => (context.mode === 'view' ? !online(context) : elsewhere(context)),
    // An address is stored whole, also while the rest of it is locked.
    send: ({ values }) => ({ address: values.address }),
  },
  ...addressFields<Event>('address', {
    fields: {
      'address.address_line1': always,
      'address.address_line2': always,
      'address.city': always,
      'address.country': always,
      'address.state': always,
      'address.ZIP': always,
    },
  }),
};

export const facilityAttributes: KindLayout<Event> = {
  $facilityAttributes: {
    section: 'EVENTS.FACILITY_ATTRIBUTES',
    label: 'COMMON_PAGE_TITLES.FACILITY',
    control: () => import('./facility-attributes.component.ts').then((file) => file.FacilityAttributesComponent),
    readsItself: true,
    wide: true,
    when: (context) => hasFacility(context) && !!context.values['$facilityAttributes'],
    dependsOn: ['facility'],
    derive: async ({ values }) => {
      const held = values.facility ? await getFacilityRecordById(values.facility.facility_id) : undefined;
      return held?.facilityTypeAttributes?.length ? held.facilityTypeAttributes : undefined;
    },
  },
};
