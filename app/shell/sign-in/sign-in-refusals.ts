import { SIGN_IN_REFUSALS } from '../../../domain/admin/users/login.ts';
import type { FailedReply } from '../../../domain/records/error-text.ts';

const TEXTS: Readonly<Record<string, string>> = {
  [SIGN_IN_REFUSALS.WRONG]: 'COMMON_VALIDATION_MESSAGES.VALID_USER_ACCOUNT_OR_PASSWORD_IS_INCORRECT',
  [SIGN_IN_REFUSALS.INACTIVE]: 'VALIDATION_MESSAGES.2011',
  [SIGN_IN_REFUSALS.NO_MEMBERSHIP]: 'VALIDATION_MESSAGES.2015',
  [SIGN_IN_REFUSALS.LOCKED]: 'VALIDATION_MESSAGES.2034',
};

/** The message for a refused sign-in; undefined for an unknown refusal. */
export function signInRefusal({ status, error }: FailedReply): string | undefined {
  if (status === 0) return 'COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED';
  return status === 401 ? TEXTS[String(error?.code)] : undefined;
}
