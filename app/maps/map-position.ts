import { DestroyRef, inject, Injectable } from '@angular/core';
import { MatSnackBar } from '@angular/material/snack-bar';
import { TranslateService } from '@ngx-translate/core';
import { mapKeys as keys } from '../../domain/maps/map-keys.ts';
import { LocalStorageUtils, stored } from '../core/local-storage.ts';
import { Platform } from '../core/platform/platform.ts';

/** Shorter than the page's own polling, so that its first look finds a position. */
const POLL_MS = 2000;

/** Gives the map page the device's position, and asks the device only while the page wants it. */
@Injectable()
export class MapPosition {
  readonly #platform = inject(Platform);
  readonly #toasts = inject(MatSnackBar);
  readonly #texts = inject(TranslateService);
  readonly #destroyed = inject(DestroyRef);
  #isAsking = false;
  #hasWarned = false;

  supply(): void {
    const timer = setInterval(() => void this.#ask(), POLL_MS);
    this.#destroyed.onDestroy(() => clearInterval(timer));
  }

  async #ask(): Promise<void> {
    if (!stored(keys.LOCATING)) this.#hasWarned = false;
    if (!stored(keys.LOCATING) || this.#isAsking) return;
    this.#isAsking = true;
    const position = await this.#platform.position();
    this.#isAsking = false;
    if (position) {
      // Tours start from the position that the app has kept since it was opened, unless there is a newer one.
      for (const key of [keys.GEO_LOCATION, keys.CURRENT_POSITION]) LocalStorageUtils.storeValue(key, position);
      return;
    }
    if (!this.#hasWarned)
      this.#toasts.open(this.#texts.instant('MAP_SCREEN.NO_POSITION') as string, undefined, { duration: 5000 });
    this.#hasWarned = true;
  }
}
