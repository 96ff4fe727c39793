import { Component, computed, ElementRef, inject, input, linkedSignal, output, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { session } from '../../core/session/session.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { mediaUrl, MediaUrls, type MediaUrl } from '../../core/sync/media-urls.ts';
import { BannerCarouselComponent } from '../banners/banner-carousel.component.ts';
import { SlideBanners } from './slide-banners.ts';

export interface Slide {
  readonly _id: number | string;
  readonly image_path: string;
  readonly image_name: string;
  /** Markup. */
  readonly description: string;
}

/** Slides that are read one after the other, each a picture with a text, above the current campaign's banners. */
@Component({
  selector: 'app-slides',
  imports: [BannerCarouselComponent, MatButtonModule, SafeMarkupPipe, TranslatePipe],
  providers: [ImageTransformPipe, SlideBanners],
  templateUrl: './slides.component.html',
  styleUrl: './slides.component.scss',
  host: {
    role: 'group',
    // The banners change the card's height, so it is shown once they are known.
    '[style.visibility]': "sponsored.banners() ? null : 'hidden'",
    'aria-roledescription': 'carousel',
    '(keydown.arrowright)': 'move(1)',
    '(keydown.arrowleft)': 'move(-1)',
    '(touchstart)': 'start = $event.touches[0]!.clientX',
    '(touchend)': 'swipe($event.changedTouches[0]!.clientX)',
  },
})
export class SlidesComponent {
  readonly #urls = inject(MediaUrls);
  readonly #copies = inject(ImageTransformPipe);
  readonly #base = session.filesUrl ?? inject(AuthService).apiEndPoint;
  protected readonly sponsored = inject(SlideBanners);
  protected readonly text = viewChild<ElementRef<HTMLElement>>('text');

  readonly slidesData = input.required<readonly Slide[]>();
  /** Pictures may come from the device's copy. */
  readonly publishEnabled = input(false);
  /** The person leaves the slides, at their end or before. */
  readonly valueChange = output<void>();

  protected readonly position = linkedSignal({ source: this.slidesData, computation: () => 0 });
  protected readonly slide = computed(() => this.slidesData()[this.position()]);
  protected readonly isLast = computed(() => this.position() === this.slidesData().length - 1);
  protected start = 0;

  protected sourceOf({ image_path, image_name }: Slide): MediaUrl {
    const synced = this.publishEnabled();
    return this.#urls.usesCopy(synced)
      ? this.#copies.transform(image_path, image_name, synced)
      : mediaUrl(this.#base, image_path, image_name);
  }

  protected move(steps: number): void {
    const position = this.position() + steps;
    if (!this.slidesData()[position]) return;
    this.position.set(position);
    // The button that was used may be gone on the new slide.
    this.text()?.nativeElement.focus({ preventScroll: true });
  }

  protected swipe(end: number): void {
    const distance = this.start - end;
    if (Math.abs(distance) > 48) this.move(Math.sign(distance));
  }
}
