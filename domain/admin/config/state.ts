import { flag, lookup, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

/** A state or region of a country, as addresses name it. */
export interface State extends TenantRecord {
  country: LookupRef;
  state_name: string;
}

export const state = core<State>({
  path: 'states',
  display: 'state_name',
  fields: {
    country: lookup('COUNTRIES', { required: true }),
    state_name: text({ required: true, max: 120 }),
    is_enabled: flag(true),
  },
  indexed: ['country.lookup_id', 'state_name'],
});
