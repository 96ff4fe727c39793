import { inject } from '@angular/core';
import { filter, interval } from 'rxjs';
import { ListState } from './list-state.ts';

const POLL_MS = 3000;

/** A list's `live`, for records that the server works on in the background. */
export const whileAnyRow =
  <T>(isPending: (row: T) => boolean) =>
  () => {
    const { rows } = inject(ListState);
    return interval(POLL_MS).pipe(filter(() => rows().some((row) => isPending(row as T))));
  };
