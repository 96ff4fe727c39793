/*
 * Shows a 360-degree picture in a Material dialog with a title and a close button. The constructor
 * takes the picture's address from the dialog's data and, after the next render, starts the
 * Pannellum viewer in the template's inner div. The viewer lives as long as the component.
 */
import {
  afterNextRender,
  Component,
  DestroyRef,
  inject,
  viewChild,
  ViewEncapsulation,
  type ElementRef,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import 'pannellum/build/pannellum.js';

/** A 360-degree picture to look around in. Its data is the picture's address. */
@Component({
  selector: 'app-panorama-dialog',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'MAP_LABELS.panorama' | translate }}</h2>
    <div class="panorama"><div #view></div></div>
    <mat-dialog-actions align="end">
      <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
  // The viewer makes its own elements, which scoped styles would not reach.
  encapsulation: ViewEncapsulation.None,
  styles: `
    @import 'pannellum/build/pannellum.css';
    app-panorama-dialog .panorama {
      height: min(540px, 60dvh);
    }
  `,
})
export class PanoramaDialogComponent {
  protected readonly view = viewChild.required<ElementRef<HTMLElement>>('view');

  constructor() {
    // Both are fetched here because inject() doesn't work inside the later callback.
    const [panorama, destroyed] = [inject<string>(MAT_DIALOG_DATA), inject(DestroyRef)];
    // The div doesn't exist before the first render, and reading the required view child earlier
    // would throw.
    afterNextRender(() => {
      const viewer = pannellum.viewer(this.view().nativeElement, { type: 'equirectangular', panorama, autoLoad: true });
      destroyed.onDestroy(() => viewer.destroy());
    });
  }
}
