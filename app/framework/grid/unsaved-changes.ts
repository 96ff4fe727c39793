import { inject } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { Dialogs } from '../../core/dialogs/dialogs.ts';

export interface HoldsChanges {
  hasUnsavedChanges(): boolean;
}

/** Route guard: a page that holds what was typed asks before it is left. */
export const confirmLeaving: CanDeactivateFn<HoldsChanges> = (page) =>
  !page.hasUnsavedChanges() || inject(Dialogs).confirm('GRID.LEAVE_UNSAVED');
