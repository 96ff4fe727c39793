import type { FormPlace } from '../forms/form-context.ts';
import { enterpriseLookups } from './field-group.ts';

/** "EUR - Euro", from the lookups of the enterprise that the record belongs to. */
export async function currencies(place: Pick<FormPlace, 'enterprise'>) {
  const codes = await enterpriseLookups('CURRENCIES')(place);
  return codes.map((code) => ({ ...code, NAME: [code.NAME, code.description].filter(Boolean).join(' - ') }));
}
