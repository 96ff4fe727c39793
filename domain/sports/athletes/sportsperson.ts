import { userProfile, type ManagedProfile } from '../../admin/users/user-profile.ts';
import { coreFor } from '../../records/record-core.ts';
import type { LookupRef } from '../../records/references.ts';

export type SportspersonType = 'ATHLETES' | 'COACHES';

/** What fans learn of an athlete or a coach beyond the name. */
export interface PersonalFacts {
  height?: number;
  weight?: number;
  country?: LookupRef;
  age?: number;
  /** Only for those who see the whole profile. */
  date_of_birth?: string;
}

export interface Sportsperson extends ManagedProfile {
  facts?: PersonalFacts;
}

const profilesOf = (page: SportspersonType) =>
  coreFor<Sportsperson>({ ...userProfile, path: page.toLowerCase(), page });

/** The profiles of each user type, read under the rights of the page of that name. */
export const sportspeople = { ATHLETES: profilesOf('ATHLETES'), COACHES: profilesOf('COACHES') } as const;

/** Whole years, by the calendar in UTC. */
export function ageAt(dateOfBirth: string, now: Date): number {
  const [born, today] = [new Date(dateOfBirth).toISOString(), now.toISOString()];
  return Number(today.slice(0, 4)) - Number(born.slice(0, 4)) - (today.slice(5, 10) < born.slice(5, 10) ? 1 : 0);
}
