/*
 * Serves the states of all countries, which only the platform may change, and seeds the first
 * ones.
 */
import { state } from '../../../domain/admin/config/state.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { FIRST_STATES } from './first-states.ts';

export default [
  collection(state, {
    scope: 'platform',
    // People choose their state before they have an account.
    access: { read: 'visitors', write: 'platform' },
    sort: 'state_name$1',
    pick: { fields: ['country'] },
    filters: { country_id: ({ value: id }) => ({ path: 'country.lookup_id', is: id }) },
  }),
  seed('states', 2, async ({ addAll, enterprise, lookup }) => {
    // Each country key is paired with each of its names, so a country with two names gives two
    // records. The key must be one that the COUNTRIES lookup knows.
    await addAll(
      state,
      Object.entries(FIRST_STATES).flatMap(([country, names]) =>
        names.map((state_name) => ({
          enterprise: enterprise(0),
          country: lookup('COUNTRIES', country),
          state_name,
          is_enabled: true,
        })),
      ),
    );
  }),
];
