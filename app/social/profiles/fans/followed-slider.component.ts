/*
 * Shows the first entries that a fan follows in one scrolling row, with arrows and a link to the
 * full list. The scroll position is the single source of truth: the arrows only scroll the track,
 * and its scroll event then sets the first slide in view, from which the arrows are enabled or
 * disabled. Swiping therefore keeps the arrows right without code of its own. The styles and the
 * arithmetic share the gap and the number of slides per view, so they have to change together.
 */
import { Component, computed, inject, input, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { fansSlidesEnum } from '../../../../domain/constants/figures.ts';
import type { FollowedKind } from '../../../../domain/sports/teams/follow.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { FollowedTileComponent } from './followed-tile.component.ts';
import { Following } from './following.ts';

/**
 * Pixels between two slides; goes to the styles as --slide-gap and into the step's arithmetic.
 */
const GAP = 10;
/** The rest is on the page of all entries. */
const MOST_SLIDES = 30;

/**
 * The bounds run from large to small, so the first one that fits is the largest: a width of 800
 * passes over 1024 and takes 640. Below 480 nothing is found and 320 applies.
 */
const slidesPerView = (width: number) =>
  fansSlidesEnum[`SLIDES_PERVIEW_${([1024, 640, 480] as const).find((least) => width >= least) ?? 320}`];

/** The people or the teams that a fan follows, in a row that is swiped or moved by its arrows. */
@Component({
  selector: 'app-followed-slider',
  imports: [FollowedTileComponent, ListNoticeComponent, MatButtonModule, RouterLink, TranslatePipe],
  template: `
    <header>
      <h2>{{ title() | translate }}</h2>
      @if (entries().length > perView) {
        <button
          matIconButton
          type="button"
          disabledInteractive
          [disabled]="first() === 0"
          [attr.aria-label]="'COMMON_BUTTONS.BUTTON_PREVIOUS' | translate"
          (click)="slide(track, -1)"
        >
          <i class="fas fa-chevron-left" aria-hidden="true"></i>
        </button>
        <button
          matIconButton
          type="button"
          disabledInteractive
          [disabled]="first() + perView >= entries().length"
          [attr.aria-label]="'COMMON_BUTTONS.BUTTON_NEXT' | translate"
          (click)="slide(track, 1)"
        >
          <i class="fas fa-chevron-right" aria-hidden="true"></i>
        </button>
      }
      @if (entries().length) {
        <a matButton routerLink="/fans/fans/following" [queryParams]="{ assettype: kind(), fanId: fanId() }">
          {{ 'FANS.SEE_ALL' | translate }}
        </a>
      }
    </header>
    <div
      #track
      class="track"
      [style.--per-view]="perView"
      [style.--slide-gap.px]="gap"
      (scroll)="first.set(placeOf(track))"
    >
      @for (entry of entries(); track entry.id) {
        <app-followed-tile [entry]="entry" />
      }
    </div>
    @if (read.error()) {
      <app-list-notice reason="failed" (retried)="read.reload()" />
    } @else if (!read.isLoading() && !entries().length) {
      <p>{{ 'FANS.NO_' + kind().toUpperCase() | translate }}</p>
    }
  `,
  styles: `
    header {
      display: flex;
      align-items: center;
      min-height: var(--touch);
    }
    h2 {
      flex: 1;
      font-size: var(--section-title-text-size);
      font-weight: 600;
    }
    .track {
      display: grid;
      grid-auto-columns: calc((100% + var(--slide-gap)) / var(--per-view) - var(--slide-gap));
      grid-auto-flow: column;
      gap: var(--slide-gap);
      overflow-x: auto;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
      @media (prefers-reduced-motion: no-preference) {
        scroll-behavior: smooth;
      }
    }
    .track:empty {
      display: none;
    }
    app-followed-tile {
      scroll-snap-align: start;
    }
    p {
      color: var(--muted-text-color);
    }
  `,
})
export class FollowedSliderComponent {
  readonly kind = input.required<FollowedKind>();
  readonly fanId = input.required<string>();
  readonly #following = inject(Following);

  protected readonly gap = GAP;
  /**
   * Measured once at creation; a window resized later keeps this number, in the styles as well as
   * in the arithmetic.
   */
  protected readonly perView = slidesPerView(innerWidth);
  /** The place of the first slide in view. */
  protected readonly first = signal(0);
  protected readonly title = computed(() => `FANS.${this.kind().toUpperCase()}`);
  /**
   * A change of the kind or the fan starts a new read, always of page 1.
   */
  protected readonly read = resource({
    params: () => ({ kind: this.kind(), fanId: this.fanId() }),
    loader: ({ params: { kind, fanId } }) => this.#following.read(kind, fanId, 1, MOST_SLIDES),
  });
  /**
   * Empty while loading and after a failure, since value() would throw then; the template tells
   * these cases apart by error() and isLoading().
   */
  protected readonly entries = computed(() => (this.read.hasValue() ? this.read.value().rows : []));

  protected placeOf(track: HTMLElement): number {
    // Rounds to the nearest slide, as a swipe passes through places between two. With a step of
    // 100 pixels, a scrollLeft of 210 gives 2 and one of 260 gives 3.
    return Math.round(track.scrollLeft / this.#step(track));
  }
  protected slide(track: HTMLElement, by: 1 | -1): void {
    // Counts from the slide that is in view now, and leaves first to the scroll event. The browser
    // keeps the target within the scrollable range, so a step past an end stops there.
    track.scrollTo({ left: (this.first() + by) * this.#step(track) });
  }

  /**
   * The distance from the start of one slide to the next.
   */
  #step(track: HTMLElement): number {
    // A column is (width + gap) / perView - gap wide, and adding the gap that follows it leaves
    // this quotient. With a track of 390 pixels and 4 slides in view that is (390 + 10) / 4 = 100.
    return (track.clientWidth + GAP) / this.perView;
  }
}
