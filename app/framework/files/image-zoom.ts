import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import type { Zoomed } from './zoom-image-modal.component.ts';

/** Shows a picture on the whole screen. */
@Injectable({ providedIn: 'root' })
export class ImageZoom {
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateService);

  async open(picture: Zoomed): Promise<void> {
    const { ZoomImageModalComponent } = await import('./zoom-image-modal.component.ts');
    await this.#dialogs.open(ZoomImageModalComponent, {
      data: picture,
      ariaLabel: picture.title || (this.#texts.instant('COMMON_BUTTONS.BUTTON_IMAGE') as string),
      width: '100vw',
      maxWidth: '100vw',
      panelClass: 'whole-screen',
    });
  }
}
