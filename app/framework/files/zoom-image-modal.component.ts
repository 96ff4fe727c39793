import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';

export interface Zoomed {
  readonly url: string;
  readonly title?: string;
  /** Offers a button that saves the picture. */
  readonly download?: () => unknown;
}

const ZOOM = 2.5;

/** A picture on the whole screen. A tap enlarges it around that spot, and it is then moved by scrolling. */
@Component({
  selector: 'app-zoom-image-modal',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <div #frame>
      <button
        type="button"
        class="picture"
        [style.--zoom]="isZoomed() ? zoom : 1"
        [attr.aria-pressed]="isZoomed()"
        [attr.aria-label]="'FILES.ZOOM' | translate"
        (click)="toggle($event, frame)"
      >
        <img [src]="picture.url" [alt]="picture.title ?? ''" />
      </button>
    </div>
    <span class="buttons">
      @if (picture.download; as download) {
        <button
          matMiniFab
          type="button"
          [attr.aria-label]="'COMMON_BUTTONS.BUTTON_DOWNLOAD' | translate"
          (click)="download()"
        >
          <i class="fas fa-download" aria-hidden="true"></i>
        </button>
      }
      <button matMiniFab type="button" mat-dialog-close [aria-label]="'COMMON_BUTTONS.BUTTON_CLOSE' | translate">
        <i class="fas fa-xmark" aria-hidden="true"></i>
      </button>
    </span>
  `,
  styles: `
    div {
      height: 100dvh;
      overflow: auto;
      background: #000;
    }
    .picture {
      display: block;
      width: calc(100% * var(--zoom));
      height: calc(100% * var(--zoom));
      padding: 0;
      border: 0;
      background: none;
      cursor: zoom-in;
    }
    [aria-pressed='true'] {
      cursor: zoom-out;
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: contain;
    }
    .buttons {
      position: absolute;
      display: flex;
      gap: 12px;
      inset: calc(12px + env(safe-area-inset-top)) calc(12px + env(safe-area-inset-right)) auto auto;
    }
  `,
})
export class ZoomImageModalComponent {
  protected readonly picture = inject<Zoomed>(MAT_DIALOG_DATA);
  protected readonly isZoomed = signal(false);
  protected readonly zoom = ZOOM;

  protected toggle({ clientX, clientY, detail }: MouseEvent, frame: HTMLElement): void {
    this.isZoomed.update((zoomed) => !zoomed);
    // A key press has no position.
    const [x, y] = detail ? [clientX, clientY] : [innerWidth / 2, innerHeight / 2];
    requestAnimationFrame(() => setTimeout(() => frame.scrollTo(x * (ZOOM - 1), y * (ZOOM - 1))));
  }
}
