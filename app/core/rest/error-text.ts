import type { FailedReply } from './api-error.ts';

/** Where a refusal is shown: in the form's error line or in a toast. */
export interface ErrorText {
  readonly line?: string;
  /** What takes the place of "&&ARD&&" in the line's text. */
  readonly value?: string;
  readonly warning?: string;
}

/** The value that the server put between two "&&" marks of its message. */
const valueIn = (message = ''): string => /&&(.*?)&&/.exec(message)?.[1] ?? '0';

/** What a refusal without a text of its own shows. */
export const GENERAL_WARNING = 'COMMON_VALIDATION_MESSAGES.VALID_PERFORM_ACTIONS';

export function errorText({ status, error }: FailedReply): ErrorText {
  switch (status) {
    case 500:
    case 401:
      return {};
    case 0:
      return { line: 'COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED' };
    case 404:
      return { warning: 'COMMON_STATUS_CODES.404' };
    case 409:
      return error?.code
        ? { line: `VALIDATION_MESSAGES.${error.code}`, value: valueIn(error.message) }
        : { line: 'COMMON_STATUS_CODES.409' };
    case 412:
    case 413:
      return { line: `COMMON_STATUS_CODES.${status}` };
    default:
      return { warning: GENERAL_WARNING };
  }
}
