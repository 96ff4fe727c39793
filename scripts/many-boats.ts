import type { PersonRef } from '../domain/records/references.ts';
import type { Database } from '../server/engine/database/database.ts';
import { Records } from '../server/engine/records/records.ts';
import { boat, type Boat } from '../server/engine/testing/boat.ts';

export const BOATS = 100_000;
const AT_ONCE = 5_000;

const WORDS = [
  'amber',
  'breeze',
  'coral',
  'drift',
  'ember',
  'fjord',
  'gale',
  'harbour',
  'island',
  'jetty',
  'kelp',
  'lagoon',
];
export const word = (i: number) => WORDS[Math.abs(Math.trunc(Math.sin(i + 1) * 1e6)) % WORDS.length]!;

/** What is asked twice is answered from memory, so these give 40 different requests. */
export const twoWords = (i: number) =>
  `${WORDS[i % WORDS.length]!} ${WORDS[(i * 5 + Math.trunc(i / WORDS.length)) % WORDS.length]!.slice(0, 3)}`;
export function sortedPage(i: number): string {
  const condition = i % 2 ? 'INACTIVE' : 'RETIRED';
  const sort = `${i % 4 < 2 ? 'name' : 'registration'}$${i % 8 < 4 ? 1 : -1}`;
  return `boats?limit=20&sort=${sort}&condition=${condition}&skip=${2 + (Math.trunc(i / 8) % 5)}`;
}

const STATUSES = ['ACTIVE', 'ACTIVE', 'ACTIVE', 'INACTIVE', 'RETIRED'];

const someBoat = (i: number, owner: number, author: PersonRef): Partial<Boat> & { _id: number } => ({
  _id: owner * 1_000_000 + i,
  enterprise: { enterprise_id: owner, enterprise_name: 'Ridge School', short_name: 'Ridge' },
  name: `${word(i)} ${word(i * 7)} ${i}`,
  registration: String(i),
  places: i % 50,
  length_m: 5 + (i % 30),
  is_afloat: i % 3 === 0,
  status: { lookup_id: 1, lookup_name: STATUSES[i % STATUSES.length]! },
  berth: { pier: word(i * 3), number: String(i % 400) },
  crew: [{ name: `${word(i * 5)} ${word(i * 11)}`, role: 'mate' }],
  notes: `${word(i)} `.repeat(60),
  trips: 0,
  is_enabled: i % 10 !== 0,
  createdAt: new Date(Date.now() - (1 - i / BOATS) * 365 * 86_400_000).toISOString(),
  created_by: { ...author, _id: i % 20 ? i % 300 : author._id },
});

/** Gives an enterprise a large collection. The first boat's id is a million times the enterprise's. */
export async function addBoats(database: Database, owner: number, author: PersonRef): Promise<void> {
  for (let next = 0; next < BOATS; next += AT_ONCE)
    await database.transaction((tx) =>
      new Records(tx, new Date(), undefined, () => undefined).insertAll(
        boat,
        Array.from({ length: AT_ONCE }, (_, i) => someBoat(next + i, owner, author)),
      ),
    );
}
