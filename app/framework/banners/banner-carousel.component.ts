/*
 * Shows one banner of a list and moves on to the next by a timer. The timer and the buttons below
 * the banner both write `position`, from which `banner` follows. A click on a button also sets
 * `isStill`, which ends the turning for as long as the component lives.
 */
import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import type { AdBannerEntry } from '../../../domain/commerce/banner-choice.ts';
import { SponsoredBannerComponent } from './sponsored-banner.component.ts';

const SHOWN_MS = 6000;

/** Banners in turn, one at a time. They stand still under the pointer or the focus, and once a person has turned them. */
@Component({
  selector: 'app-banner-carousel',
  imports: [SponsoredBannerComponent],
  template: `
    @if (banner(); as shown) {
      <app-sponsored-banner [banner]="shown" (opened)="opened.emit(shown)" />
    }
    @if (banners().length > 1) {
      <div>
        @for (each of banners(); track $index) {
          <button
            type="button"
            [attr.aria-label]="each.banner_name"
            [attr.aria-current]="$index === position()"
            (click)="position.set($index); isStill.set(true)"
          ></button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
    }
    button {
      width: 24px;
      height: 24px;
      padding: 8px;
      border: 0;
      border-radius: 50%;
      background: var(--muted-text-color) content-box;
      cursor: pointer;
      opacity: 0.4;

      @media (pointer: coarse) {
        width: 44px;
        height: 44px;
        padding: 18px;
      }
      @media (forced-colors: active) {
        background-color: ButtonText;
        forced-color-adjust: none;
      }
    }
    [aria-current='true'] {
      background-color: var(--accent-text-color);
      opacity: 1;
    }
  `,
})
export class BannerCarouselComponent {
  readonly banners = input.required<readonly AdBannerEntry[]>();
  readonly opened = output<AdBannerEntry>();

  /**
   * Writable, yet back to 0 whenever a new array comes in, so it can't point past the end of a
   * shorter list.
   */
  protected readonly position = linkedSignal({ source: this.banners, computation: () => 0 });
  /**
   * Undefined for an empty list, and the template then draws no banner.
   */
  protected readonly banner = computed(() => this.banners()[this.position()]);
  /**
   * Starts as true for people who ask for reduced motion. The setting is read once, so a later
   * change has no effect here.
   */
  protected readonly isStill = signal(matchMedia('(prefers-reduced-motion: reduce)').matches);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const timer = setInterval(() => {
      // A held tick is skipped, not postponed: after the pointer leaves, the next turn may come at
      // once or up to 6 seconds later.
      if (this.isStill() || !host.isConnected || host.matches(':hover, :focus-within')) return;
      // With three banners, 2 becomes 3 % 3 = 0. With none, 1 % 0 is NaN, which `|| 0` turns back
      // into 0.
      this.position.update((position) => (position + 1) % this.banners().length || 0);
    }, SHOWN_MS);
    // Otherwise the interval would go on after the component is gone and keep it in memory.
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }
}
