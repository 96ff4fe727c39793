import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import { ApiError, parseApiError } from '../../core/rest/api-error.ts';

/** For deletions that name the version seen. Where that isn't the last, `reread` shows what the person hasn't seen yet. */
export async function removeSeen(removed: Promise<unknown>, reread: () => unknown): Promise<void> {
  try {
    await removed;
  } catch (error) {
    if (parseApiError(error).error?.text !== CHANGED_MEANWHILE) throw error;
    await reread();
    throw new ApiError({ status: 409, error: { code: 'CHANGED_MEANWHILE', text: 'ACTIONS.NOT_DELETED' } });
  }
}
