/*
 * Shows the captured files as rows that unfold, with the newest state read from the CapturedFiles
 * service. Opening the dialog loads the folder, and deleting goes through the same service, whose
 * files signal then redraws the list. Loading errors are handled in the service, so the dialog
 * doesn't wait for the result.
 */
import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { CapturedFiles } from './captured-files.ts';

/** Lists what was captured on this device, to open or delete it. */
@Component({
  selector: 'app-captured-files',
  imports: [MatButtonModule, MatDialogModule, MediaPreviewComponent, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'CHAT.CAPTURED_FILES' | translate }}</h2>
    <mat-dialog-content>
      @for (file of captured.files(); track file.path) {
        <details #row (toggle)="opened = row.open ? file.path : opened">
          <summary>
            <i class="fas fa-{{ file.icon }}" aria-hidden="true"></i> {{ file.name }}
            <span class="ellipsis fs-11">{{ file.path }}</span>
          </summary>
          @if (opened === file.path) {
            <app-media-preview [url]="file.url" [kind]="file.kind" [name]="file.name" />
          }
          <button matButton type="button" (click)="captured.remove(file.path)">
            {{ 'COMMON_BUTTONS.BUTTON_DELETE' | translate }}
          </button>
        </details>
      } @empty {
        <p>{{ 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close type="button">{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    details {
      margin-bottom: 8px;
    }
  `,
})
export class CapturedFilesComponent {
  protected readonly captured = inject(CapturedFiles);
  /**
   * The path of the row unfolded last. Only that row renders a preview, so media isn't loaded for
   * rows nobody has opened. Folding a row leaves the value alone, because toggle events of other
   * rows must not clear it.
   */
  protected opened = '';

  constructor() {
    void this.captured.load();
  }
}
