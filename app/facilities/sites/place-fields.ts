/*
 * Builds the address, contact and coordinate fields for records that have a place. Coordinates are
 * stored as one list but typed as two texts, so `typedCoordinates` splits the list for the form
 * and joins both texts again when sending. The caller supplies how the list is read and sent, and
 * `coordinateFields` does this for facilities. `AXES` fixes the order, latitude and then
 * longitude, on which the reading, checking and sending all rely.
 */
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import type { FormContext, Hook } from '../../framework/forms/form-context.ts';
import type { KindField, KindLayout } from '../../framework/forms/form-declaration.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { under } from '../../framework/kinds/mount.ts';

/** What branches and facilities keep alike. */
type Place = Pick<Facility, 'address' | 'contact_details'>;

export const belowEnterprise = under(enterprise, {
  key: 'enterprise.enterprise_id',
  // Carries the enterprise over from the parent record, so that a new record below it belongs to
  // the same one.
  values: (one) => ({ enterprise: one.enterprise }),
});

/** `more` stands at the end of the address. */
export const placeFields = <T extends Place>(more: KindLayout<T> = {}) =>
  ({
    ...inSection<Place>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      'address.address_label': { label: 'ENTERPRISES.LABEL' },
      ...addressFields<Place>('address'),
      'address.email': { label: 'COMMON_FIELDS.EMAIL' },
      ...phoneFields<Place>('address'),
      ...(more as object),
    }),
    ...inSection<Place>('COMMON_BLOCK_TITLES.CONTACT_DETAILS', {
      'contact_details.contact_type': { label: 'COMMON_ADDRESS_BLOCK.CONTACT_TYPE', pick: 0 },
      'contact_details.fname': { label: 'COMMON_FIELDS.FIRST_NAME' },
      'contact_details.lname': { label: 'COMMON_FIELDS.LAST_NAME' },
      'contact_details.email': { label: 'COMMON_FIELDS.EMAIL' },
      ...phoneFields<Place>('contact_details'),
      'contact_details.phone_extn': { label: 'COMMON_FIELDS.EXTENSION' },
    }),
  }) as KindLayout<T>;

/** A new place starts with the enterprise's contact, and with that address if it is the primary one. */
export function likeTheEnterprise(
  { contact_details }: Enterprise,
  entry: NonNullable<Enterprise['address']>[number] | undefined,
) {
  // Without an entry, `primary` is false and no address is copied. Taking it out of the rest also
  // keeps the flag off the new place's address.
  const { primary, ...address } = entry ?? { primary: false };
  // Spreading false adds nothing, so for a secondary address the result has no `address` key at
  // all.
  return { contact_details, ...(primary && { address }) };
}

/**
 * The position in this list is the index into the stored coordinates, so the order must not
 * change.
 */
const AXES = ['$latitude', '$longitude'] as const;

/**
 * A missing value becomes empty text, while a 0 stays "0" and still counts as typed.
 */
const typed = <T>({ values }: FormContext<T>) => AXES.map((name) => String(values[name] ?? '').trim());

interface TypedCoordinates<T> {
  /** Latitude, then longitude. */
  readonly stored: (record: T) => readonly (number | string)[] | undefined;
  /**
   * Gets both trimmed texts, either of which may be empty, and returns the part of the record to
   * send.
   */
  readonly send: (typed: string[]) => object;
  readonly required?: Hook<boolean, T>;
}

/**
 * Without a `required` hook, both coordinates must be given.
 */
export function typedCoordinates<T>({ stored, send, required }: TypedCoordinates<T>) {
  const coordinate = (axis: 0 | 1, label: string, limit: 90 | 180): KindField<T> => ({
    label,
    max: 20,
    // Uses `??` so that a stored 0 shows as "0" and not as an empty field.
    derive: ({ record }) => String((record && stored(record)?.[axis]) ?? ''),
    dependsOn: [],
    locked: false,
    required: required ?? true,
    // For latitude, 90 and -90 pass and 90.5 fails. Text that is no number gives NaN, which fails
    // the comparison too. Empty text counts as 0 and passes, so only `required` catches it.
    check: (context) => (Math.abs(Number(typed(context)[axis])) <= limit ? undefined : `FACILITIES.UP_TO_${limit}`),
  });
  return {
    $latitude: coordinate(0, 'NEW_VARIABLES.LATITUDE', 90),
    $longitude: {
      ...coordinate(1, 'NEW_VARIABLES.LONGITUDE', 180),
      // Only the longitude sends, because one call already delivers both coordinates.
      send: (context: FormContext<T>) => send(typed(context)),
    },
  };
}

/** Fills the two fields with a chosen facility's position. */
export const coordinatesAt = (place: Pick<Facility, 'address'> | undefined) =>
  place && Object.fromEntries(AXES.map((name, axis) => [name, String(place.address?.geo_coordinates?.[axis] ?? '')]));

export const coordinateFields = typedCoordinates<Facility>({
  stored: ({ address }) => address?.geo_coordinates,
  // Filtering happens on the texts, before the conversion, so "0" survives: "0" and "73.8" give
  // [0, 73.8]. Two empty fields give an empty list, which means no position. As soon as one is
  // typed, `required` demands the other, which keeps half a pair from being sent.
  send: (texts) => ({ address: { geo_coordinates: texts.filter(Boolean).map(Number) } }),
  // A plan can't show a point that has no place on it.
  required: (context) =>
    typed(context).some(Boolean) || !!context.chosen<Facility>('parent_facility')?.floor_plan_facilityObj,
});
