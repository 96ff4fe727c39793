import { afterNextRender, Component, DestroyRef, type ElementRef, inject, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { QrReader } from '../../core/platform/qr-reader.ts';

export type ScanResult = { readonly text: string } | { readonly failure: unknown };

/** The camera's picture until it sees a code. Closing it, also by the back button, releases the camera. */
@Component({
  selector: 'app-qr-scan-dialog',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'QR_SCANNER.AIM' | translate }}</h2>
    <video #preview autoplay playsinline [muted]="true"></video>
    <mat-dialog-actions align="end">
      <button matButton type="button" (click)="dialog.close()">{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    video {
      display: block;
      width: 100%;
      max-height: 60vh;
      aspect-ratio: 1;
      background: black;
      object-fit: cover;
    }
  `,
})
export class QrScanDialogComponent {
  protected readonly dialog = inject<MatDialogRef<unknown, ScanResult>>(MatDialogRef);
  protected readonly preview = viewChild.required<ElementRef<HTMLVideoElement>>('preview');

  constructor() {
    const [reader, scanning] = [inject(QrReader), new AbortController()];
    inject(DestroyRef).onDestroy(() => scanning.abort());
    afterNextRender(() => {
      reader.scan(this.preview().nativeElement, scanning.signal).then(
        (text) => text !== undefined && this.dialog.close({ text }),
        (failure: unknown) => this.dialog.close({ failure }),
      );
    });
  }
}
