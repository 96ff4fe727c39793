import { callConstantsEnum } from '../constants/calls.ts';
import { fullName } from '../records/person.ts';
import type { CallParticipant, CallPerson, CallRecord, ParticipantStatus } from './call-record.ts';

const DAY_SECONDS = 86_400;

export const idOf = (participant: CallParticipant) => participant.user_profile_id._id;

/** The room that an address names. */
export const roomNameOf = (name: string | null | undefined) => (name ?? '').replace(/\s/g, '-');

/** One letter or digit for each random byte. */
export const roomNameFrom = (bytes: Uint8Array) =>
  Array.from(bytes, (byte) => callConstantsEnum.RANDOM_STRING[byte % callConstantsEnum.RANDOM_STRING.length]).join('');

/** Such as "1h5m9s". Whole days are left out. */
export function callDuration(start: string, end: string | undefined, now: Date): string {
  const secondsOf = (time: string | Date) => Math.floor(new Date(time).getTime() / 1000);
  const seconds = Math.max(0, secondsOf(end ?? now) - secondsOf(start)) % DAY_SECONDS;
  return `${Math.floor(seconds / 3600)}h${Math.floor(seconds / 60) % 60}m${seconds % 60}s`;
}

/** How the alert names several callees; nothing for a single one. */
export function calleeNames(callees: readonly Partial<CallPerson>[]): string | undefined {
  if (callees.length < 2) return undefined;
  const named = callees.slice(0, 2).map(fullName).join(', ');
  return callees.length > 2 ? `${named} and ${callees.length - 2} Others` : named;
}

export const isActiveParticipant = ({ status }: { status: string }) => status.toUpperCase() === 'ACTIVE';

/** Whom calling again rings. */
export const othersToRing = (participants: readonly CallParticipant[], me: number): CallPerson[] =>
  participants
    .filter((one) => idOf(one) !== me && one.is_reachable && isActiveParticipant(one))
    .map((one) => one.user_profile_id);

/** A device that gives up ringing does not take back the answer given on another, nor a refusal. */
export function withStatus(one: CallParticipant, status: ParticipantStatus, now: Date): CallParticipant {
  const from = one.participant_status;
  if (status === 'JOINED') return { ...one, participant_status: status, joined_at: one.joined_at ?? now.toISOString() };
  const isPossible = status === 'ADDED' ? from !== 'JOINED' : from === (status === 'LEFT' ? 'JOINED' : 'ADDED');
  return isPossible ? { ...one, participant_status: status } : one;
}

/** A call runs while somebody is in it who has had company or still waits for an answer. */
export function callStatusOf(participants: readonly CallParticipant[]): CallRecord['status'] {
  const someone = (status: ParticipantStatus) => participants.some((one) => one.participant_status === status);
  const wasAnswered = participants.filter((one) => one.joined_at).length > 1;
  if (someone('JOINED') && (wasAnswered || someone('ADDED'))) return 'ACTIVE';
  return wasAnswered ? 'COMPLETED' : 'NOT_AVAILABLE';
}
