import type { FailedReply } from '../../../domain/records/error-text.ts';
import type { ServerError } from '../../../domain/records/list-reply.ts';

/** How every failed request reaches its caller. As text it is the reply's JSON, which callers may parse. */
export class ApiError extends Error implements FailedReply {
  readonly status: number;
  readonly error?: Partial<ServerError> | null;

  constructor(reply: FailedReply) {
    super(JSON.stringify(reply));
    this.status = reply.status;
    this.error = reply.error;
  }

  get code(): string | undefined {
    return this.error?.code;
  }

  override toString(): string {
    return this.message;
  }
}

/** What an upload fails with when the person has stopped it. */
export const UPLOAD_CANCELLED = 'The upload was cancelled';

/** The failed request behind anything that was thrown, or behind its text; an app error counts as status 500. */
export function parseApiError(failure: unknown): ApiError {
  if (failure instanceof ApiError) return failure;
  try {
    const parsed = JSON.parse(failure instanceof Error ? failure.message : String(failure)) as unknown;
    if (parsed !== null && typeof parsed === 'object' && 'status' in parsed) return new ApiError(parsed as FailedReply);
  } catch {
    // Not the text of a failed request.
  }
  return new ApiError({ status: 500 });
}
