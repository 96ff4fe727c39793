import { hasPasswordLength } from '../../../domain/users/password-length.ts';

const LENGTH = 'COMMON_VALIDATION_MESSAGES.VALID_CONFIRM_PASSWORD';
const DIFFERENT = 'COMMON_VALIDATION_MESSAGES.VALID_PASSWORD';

/** The first thing that is wrong with a new password and its repetition, where nothing else has looked at them. */
export function resetFault(password: string, repeated: string): string {
  if (!password) return 'Please enter New Password';
  if (!repeated) return 'Please enter Confirm Password';
  if (!hasPasswordLength(password)) return LENGTH;
  return password === repeated ? '' : DIFFERENT;
}

/** The same where both have been entered for certain: there a difference counts first. */
export function changeFault(password: string, repeated: string): string {
  if (password !== repeated) return DIFFERENT;
  return hasPasswordLength(password) ? '' : LENGTH;
}
