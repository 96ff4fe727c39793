import { textIn } from '../../../domain/admin/config/languages.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { codeInWords } from '../../../domain/records/phone-list-lines.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import { asSeenBy } from './shared-settings.ts';

export const isLookup = (value: unknown): value is LookupRef =>
  value !== null && typeof value === 'object' && 'lookup_id' in value;

/** Names the lookups among the values as the enterprise calls them in a language, with a single read. */
export async function lookupNames(
  values: readonly unknown[],
  enterprise: EnterpriseRef,
  language: string,
  work: Work,
): Promise<(lookup: LookupRef) => string> {
  const ids = [...new Set(values.filter(isLookup).map(({ lookup_id }) => lookup_id))];
  const codes = ids.length ? await work.records.find(lookupCode, { path: '_id', is: ids }) : [];
  const known = new Map(codes.map((code) => [code._id, asSeenBy(lookupCode, code, enterprise)]));
  return ({ lookup_id, lookup_name }) => {
    const code = known.get(Number(lookup_id));
    // An id alone must not reveal another enterprise's code.
    return code && code.lookup_name === lookup_name
      ? textIn(code, 'lookup_display_name', language)
      : String(codeInWords(lookup_name) ?? '');
  };
}
