import { inject } from '@angular/core';
import { pathIn } from '../../../domain/records/contact-specs.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { KindFields } from '../forms/form-declaration.ts';
import type { Options, Values } from '../forms/form-field.ts';
import { storedId } from '../forms/stored-choice.ts';
import { enterpriseLookups, type FieldGroup, groupOf, type WithLookups } from './field-group.ts';

export async function statesOf(country: unknown): Promise<Options> {
  if (!country) return [];
  const { rows } = await inject(RecordLookups).getStatesList(storedId(country) ?? '');
  return rows.map((state) => ({ ID: state._id ?? state.ID, NAME: String(state['state_name'] ?? state.NAME) }));
}

/** The postal address in the object `at`. Its states are those of the chosen country. */
export function addressFields<T = Values>(at: string, group: FieldGroup<NoInfer<T>> & WithLookups = {}): KindFields<T> {
  const { lookups = enterpriseLookups } = group;
  const [country, state] = [pathIn(at, 'country'), pathIn(at, 'state')];
  return groupOf<T>(
    {
      [pathIn(at, 'address_line1')]: { label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE1', control: 'text' },
      [pathIn(at, 'address_line2')]: { label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE2', control: 'text' },
      [pathIn(at, 'city')]: { label: 'COMMON_ADDRESS_BLOCK.CITY', control: 'text' },
      [country]: {
        label: 'COMMON_ADDRESS_BLOCK.COUNTRY',
        control: 'search',
        options: lookups('COUNTRIES'),
        clears: [state],
      },
      [state]: {
        label: 'COMMON_ADDRESS_BLOCK.STATE',
        control: 'search',
        dependsOn: [country],
        options: ({ values }) => statesOf(valueAt(values, country)),
        store: ({ ID, NAME }) => ({ state_id: ID, state_name: NAME }),
      },
      [pathIn(at, 'ZIP')]: { label: 'COMMON_ADDRESS_BLOCK.ZIP_CODE', control: 'text' },
    },
    group,
  );
}
