import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { STARS } from '../../../domain/events/public/review.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { AssetsDetailsService } from './assets-details-service.ts';

/** Asks for stars and sends them. Closes with `true` once the facility or event is rated. */
@Component({
  selector: 'app-rating-dialog',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ subject.name }}</h2>
    <mat-dialog-content>
      <div role="radiogroup" [attr.aria-label]="'COMMON_FIELDS.RATE_NOW' | translate">
        @for (count of stars; track count) {
          <label>
            <input
              type="radio"
              name="rating"
              [attr.aria-label]="'RATINGS.STARS' | translate: { count }"
              (change)="rating.set(count)"
            />
            <i class="fas fa-star" [class.given]="count <= rating()" aria-hidden="true"></i>
          </label>
        }
      </div>
      @if (status() === 'failed') {
        <p role="alert">{{ 'RATINGS.FAILED' | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      <button matButton="filled" type="button" [disabled]="!rating() || status() === 'sending'" (click)="send()">
        {{ 'COMMON_BUTTONS.BUTTON_SUBMIT' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    div {
      display: flex;
      justify-content: center;
      padding: 4px;
    }
    label {
      position: relative;
      padding: 8px;
      border-radius: var(--radius);
      color: var(--muted-text-color);
      font-size: 2rem;
      line-height: 1;
      &:has(:focus-visible) {
        outline: 2px solid var(--accent-text-color);
      }
    }
    input {
      position: absolute;
      inset: 0;
      z-index: 1;
      width: 100%;
      height: 100%;
      margin: 0;
      opacity: 0;
      cursor: pointer;
    }
    i {
      opacity: 0.45;
    }
    .given {
      color: var(--accent-text-color);
      opacity: 1;
    }
    p {
      color: var(--danger-color);
    }
  `,
})
export class RatingDialogComponent {
  readonly #service = inject(AssetsDetailsService);
  readonly #dialog = inject(MatDialogRef);
  readonly #notices = inject(UiUtilsService);
  /** `rated` is the text for someone who has rated it before. */
  protected readonly subject = inject<{ id: number; name: string; deviceId: string; rated: string }>(MAT_DIALOG_DATA);
  protected readonly stars = STARS;
  protected readonly rating = signal(0);
  protected readonly status = signal<'asking' | 'sending' | 'failed'>('asking');

  protected async send(): Promise<void> {
    this.status.set('sending');
    try {
      await this.#service.rate(this.subject.id, this.rating(), this.subject.deviceId);
      this.#notices.displaytoastMessage('RATINGS.THANKS');
    } catch (error) {
      if (parseApiError(error).status !== 409) return this.status.set('failed');
      this.#notices.displayWarningMessage(this.subject.rated);
    }
    this.#dialog.close(true);
  }
}
