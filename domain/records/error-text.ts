import { PLAIN_REFUSALS, type ServerError } from './list-reply.ts';

/** What is known of a failed request; `status` is 0 when the server could not be reached. */
export interface FailedReply {
  readonly status: number;
  /** The body of the reply. */
  readonly error?: Partial<ServerError> | null;
}

/** What a failed request means to the person who caused it. */
export interface ErrorText {
  /** A translation key, shown in the form's error line. */
  readonly line?: string;
  readonly values?: Readonly<Record<string, string | number>>;
  /** The field that it is about. */
  readonly field?: string;
  /** What takes the place of "&&ARD&&" in the line's text. */
  readonly value?: string;
  /** The server's reason, where the app has no text for its code. */
  readonly otherwise?: ErrorText;
  /** A translation key, shown as a notice instead. */
  readonly warning?: string;
}

/** The value that the server put between two "&&" marks of its message. */
const valueIn = (message = ''): string => /&&(.*?)&&/.exec(message)?.[1] ?? '0';

/** What a refusal without any reason shows. */
export const GENERAL_WARNING = 'COMMON_VALIDATION_MESSAGES.VALID_PERFORM_ACTIONS';

const plain: readonly string[] = Object.values(PLAIN_REFUSALS);

/** The server's reasons are English sentences. */
function reasonIn(message = ''): ErrorText | undefined {
  if (!message || plain.includes(message)) return undefined;
  const reason = message.replaceAll('&&', '');
  return { line: 'COMMON_STATUS_CODES.REASON', values: { reason: /[.?!]$/.test(reason) ? reason : `${reason}.` } };
}

/** Each failure says something, except for an ended session, which leads to the sign-in page. */
export function errorText({ status, error }: FailedReply): ErrorText {
  if (error?.text) return { line: error.text, values: error.values, field: error.field };
  switch (status) {
    case 0:
      return { line: 'COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED' };
    case 401:
      return error?.code ? (reasonIn(error.message) ?? {}) : {};
    case 404:
      return reasonIn(error?.message) ?? { warning: 'COMMON_STATUS_CODES.404' };
    case 409:
      return error?.code
        ? {
            line: `VALIDATION_MESSAGES.${error.code}`,
            value: valueIn(error.message),
            otherwise: reasonIn(error.message),
          }
        : (reasonIn(error?.message) ?? { line: 'COMMON_STATUS_CODES.409' });
    case 412:
      return reasonIn(error?.message) ?? { line: 'COMMON_STATUS_CODES.412' };
    case 413:
      return { line: 'COMMON_STATUS_CODES.413' };
    default:
      // The server gives a reason with each of its own 503s; a proxy's has none.
      if (status >= 500) return (status === 503 && reasonIn(error?.message)) || { line: 'COMMON_STATUS_CODES.500' };
      return reasonIn(error?.message) ?? { line: GENERAL_WARNING };
  }
}
