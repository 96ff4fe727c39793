import type { StarStatus } from '../../../domain/social/profiles/star-profile.ts';
import { missing } from '../../engine/http/refusal.ts';

/** A reason without a status would be stored, change nothing and look like a success. */
export function checkStatusChange(draft: Partial<StarStatus>): void {
  if (!draft.status && ('status' in draft || draft.reason_activate || draft.reason_inactivate)) throw missing('status');
}

export const statusOf = ({ status, reason_activate, reason_inactivate }: StarStatus): StarStatus => ({
  status,
  reason_activate,
  reason_inactivate,
});
