import { inject, Injectable } from '@angular/core';
import { MatBottomSheet } from '@angular/material/bottom-sheet';
import { firstValueFrom } from 'rxjs';

export interface SheetEntry {
  /** A key or a finished text. */
  readonly text: string;
  readonly icon?: string;
  readonly handler: () => unknown;
}

/** The phone's way of offering what can be done with something. */
@Injectable({ providedIn: 'root' })
export class ActionSheet {
  readonly #sheet = inject(MatBottomSheet);

  async present(entries: readonly SheetEntry[]): Promise<void> {
    const { ActionSheetComponent } = await import('./action-sheet.component.ts');
    const opened = this.#sheet.open<unknown, unknown, SheetEntry>(ActionSheetComponent, { data: entries });
    (await firstValueFrom(opened.afterDismissed()))?.handler();
  }
}
