import { pathIn } from '../../../domain/records/contact-specs.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { FormContext } from '../forms/form-context.ts';
import type { KindFields } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';
import { enterpriseLookups, type FieldGroup, groupOf, type WithLookups } from './field-group.ts';

interface PhoneGroup<T> extends FieldGroup<T>, WithLookups {
  /** The two fields' names, where they are not `phone_country_code` and `phone`. */
  readonly code?: string;
  readonly number?: string;
  /** Each of the two is required once the other is filled in. */
  readonly together?: boolean;
}

/** A phone number and its country's code, in the object `at`. */
export function phoneFields<T = Values>(at: string, group: PhoneGroup<NoInfer<T>> = {}): KindFields<T> {
  const { lookups = enterpriseLookups, together } = group;
  const [code, number] = [pathIn(at, group.code ?? 'phone_country_code'), pathIn(at, group.number ?? 'phone')];
  const requiredWith = (other: string) =>
    together && { required: ({ values }: FormContext) => !!valueAt(values, other) };
  return groupOf<T>(
    {
      [code]: {
        label: 'COMMON_ADDRESS_BLOCK.COUNTRY_CODE',
        control: 'search',
        options: lookups('COUNTRY_CODES'),
        ...requiredWith(number),
      },
      [number]: { label: 'COMMON_FIELDS.PHONE_NUMBER', control: 'phone', inputs: { code }, ...requiredWith(code) },
    },
    group,
  );
}
