import { inject } from '@angular/core';
import { filter, interval } from 'rxjs';
import { ListState } from './list-state.ts';

const POLL_MS = 3000;

/** A list's `live`, for records that the server works on in the background. A failed read doesn't end the waiting. */
export const whileAnyRow =
  <T>(isPending: (row: T) => boolean) =>
  () => {
    const { failed, isLoading, rows } = inject(ListState);
    let isWaiting = false;
    return interval(POLL_MS).pipe(
      filter(() => {
        if (!failed() && !isLoading()) isWaiting = rows().some((row) => isPending(row as T));
        return isWaiting;
      }),
    );
  };
