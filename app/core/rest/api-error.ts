import type { ServerError } from '../../../domain/records/list-reply.ts';

/** What callers read of a failed request; `status` is 0 when the server could not be reached. */
export interface ApiError {
  status: number;
  error?: Partial<ServerError> | null;
}

/** What an upload fails with when the person has stopped it. */
export const UPLOAD_CANCELLED = 'The upload was cancelled';

/** Failed requests are thrown as JSON text; anything else counts as an app error. */
export function parseApiError(failure: unknown): ApiError {
  try {
    const parsed = JSON.parse(String(failure)) as unknown;
    if (parsed !== null && typeof parsed === 'object' && 'status' in parsed) return parsed as ApiError;
  } catch {
    // Not the text of a failed request.
  }
  return { status: 500 };
}
