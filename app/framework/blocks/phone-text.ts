import type { LookupRef } from '../../../domain/records/references.ts';

/** The dialling code of a country, such as "+91" of "+91-INDIA" and "+1-242" of "+1-242-BAHAMAS". */
export function diallingCode(code: LookupRef | null | undefined): string {
  const pieces = (code?.lookup_name ?? '').split('-');
  return pieces.length === 3 ? `${pieces[0]}-${pieces[1]!.trim()}` : pieces[0]!.trim();
}

export const phoneText = (code: LookupRef | null | undefined, number = '', extension = ''): string =>
  number ? [[diallingCode(code), number].filter(Boolean).join('-'), extension].filter(Boolean).join(' ') : '';
