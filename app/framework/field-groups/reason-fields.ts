/*
 * Declares two fields for a record's view, each present only while the record holds that reason;
 * the label key comes from the field's name, so `reason_activate` gives
 * `COMMON_FIELDS.REASON_ACTIVATE`.
 */
import type { LookupRef } from '../../../domain/records/references.ts';
import type { KindField, KindLayout } from '../forms/form-declaration.ts';

interface WithReasons {
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
}

const reason = (name: keyof WithReasons): KindField<WithReasons> => ({
  label: `COMMON_FIELDS.${name.toUpperCase()}`,
  in: ['view'],
  control: 'shown',
  when: ({ values }) => !!values[name],
});

/** Why a record was last switched on or off, for its view. */
export const reasonFields = <T extends WithReasons>() =>
  ({ reason_activate: reason('reason_activate'), reason_inactivate: reason('reason_inactivate') }) as KindLayout<T>;
