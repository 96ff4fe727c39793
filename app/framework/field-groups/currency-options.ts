import type { LookupRef } from '../../../domain/records/references.ts';
import { session } from '../../core/session/session.ts';
import type { FormPlace } from '../forms/form-context.ts';
import { enterpriseLookups } from './field-group.ts';

/** "EUR - Euro", from the lookups of the enterprise that the record belongs to. */
export async function currencies(place: Pick<FormPlace, 'enterprise'>) {
  const codes = await enterpriseLookups('CURRENCIES')(place);
  return codes.map((code) => ({ ...code, NAME: [code.NAME, code.description].filter(Boolean).join(' - ') }));
}

/** The person's own, or their enterprise's: new records start with it. */
export function defaultCurrency(): LookupRef | undefined {
  const code = session.currency;
  return code?.lookup_id ? { lookup_id: code.lookup_id, lookup_name: code.lookup_name } : undefined;
}
