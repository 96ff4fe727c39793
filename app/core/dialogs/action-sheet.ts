import { inject, Injectable, Injector } from '@angular/core';
import { MatBottomSheet } from '@angular/material/bottom-sheet';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Screen } from '../screen.ts';
import { LastPress } from './menu-place.ts';

export interface SheetEntry {
  /** A key or a finished text. */
  readonly text: string;
  readonly icon?: string;
  readonly handler: () => unknown;
}

/** Lists actions: on phones in a sheet at the bottom, elsewhere in a menu at the control that was pressed. */
@Injectable({ providedIn: 'root' })
export class ActionSheet {
  readonly #sheet = inject(MatBottomSheet);
  readonly #texts = inject(TranslateService);
  readonly #injector = inject(Injector);

  constructor() {
    inject(LastPress);
  }

  /** The title is a finished text: the name of what the entries are about. */
  async present(entries: readonly SheetEntry[], title = ''): Promise<void> {
    const { ActionSheetComponent } = await import('./action-sheet.component.ts');
    const opened = this.#sheet.open<unknown, unknown, SheetEntry>(ActionSheetComponent, {
      data: { entries, title },
      // The first entry may be one that deletes: it must not look chosen.
      autoFocus: 'dialog',
      ...(!this.#injector.get(Screen).phoneWindow() && { backdropClass: 'cdk-overlay-transparent-backdrop' }),
      ariaLabel: title || (this.#texts.instant('COMMON_FIELDS.ACTIONS') as string),
    });
    (await firstValueFrom(opened.afterDismissed()))?.handler();
  }
}
