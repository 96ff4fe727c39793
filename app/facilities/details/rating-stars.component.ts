import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { STARS } from '../../../domain/events/public/review.ts';

/** An average rating as stars, with its figure. */
@Component({
  selector: 'app-rating-stars',
  imports: [TranslatePipe],
  template: `
    <span role="img" [attr.aria-label]="'RATINGS.STARS' | translate: { count: average() }">
      @for (star of stars; track star) {
        @let share = average() - star + 1;
        <i
          class="fas fa-star{{ share >= 0.25 && share < 0.75 ? '-half-stroke' : '' }}"
          [class.given]="share >= 0.25"
        ></i>
      }
      <b>{{ average().toFixed(1) }}</b>
    </span>
  `,
  styles: `
    i {
      color: var(--line-color);
    }
    .given {
      color: var(--accent-text-color);
    }
    b {
      margin-inline-start: 8px;
    }
  `,
})
export class RatingStarsComponent {
  readonly average = input.required<number>();
  protected readonly stars = STARS;
}
