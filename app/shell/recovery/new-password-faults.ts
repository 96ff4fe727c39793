import { hasPasswordLength } from '../../../domain/admin/users/password-length.ts';

const LENGTH = 'COMMON_VALIDATION_MESSAGES.VALID_CONFIRM_PASSWORD';
const DIFFERENT = 'COMMON_VALIDATION_MESSAGES.VALID_PASSWORD';

/** Validates a new password and its repetition on the reset page; returns the first error. */
export function resetFault(password: string, repeated: string): string {
  if (!password) return 'REFUSALS.NEW_PASSWORD_MISSING';
  if (!repeated) return 'REFUSALS.REPETITION_MISSING';
  if (!hasPasswordLength(password)) return LENGTH;
  return password === repeated ? '' : DIFFERENT;
}

/** The same for the change page, where both are filled in and a mismatch is reported first. */
export function changeFault(password: string, repeated: string): string {
  if (password !== repeated) return DIFFERENT;
  return hasPasswordLength(password) ? '' : LENGTH;
}
