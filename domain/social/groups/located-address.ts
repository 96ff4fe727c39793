import type { PersonRow } from './person-row.ts';

type Located = Pick<
  PersonRow,
  'primary_address_line1' | 'primary_address_line2' | 'primary_city' | 'PrimaryStateName' | 'primary_ZIP'
>;

/** "Flat # 4, Hill Road": what stands before the sign only confuses a map search. */
const fromNumberSign = (line = '') => (line.includes('# ') ? line.split('#')[1]! : line);

/** The text that a map is searched for; empty for a person of whom no more than the town is known. */
export function locatedAddress(person: Located): string {
  if (!person.primary_address_line1 && !person.primary_address_line2) return '';
  const region = [person.PrimaryStateName?.state_name, person.primary_ZIP].filter(Boolean).join(' ');
  const lines = [person.primary_address_line1, person.primary_address_line2].map((line) => fromNumberSign(line ?? ''));
  return [...lines, person.primary_city, region].filter(Boolean).join(', ');
}
