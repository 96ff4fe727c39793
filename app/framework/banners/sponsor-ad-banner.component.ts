import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';
import { type AdBannerEntry, type AdPlacement, eachOnce } from '../../../domain/commerce/banner-choice.ts';
import { POSITIONS } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { outOfSight } from '../../core/out-of-sight.ts';
import { BannerCarouselComponent } from './banner-carousel.component.ts';
import { SponsorBannerService } from './sponsor-banner-service.ts';

/** Content waits no longer than this for a banner above it. One that comes later must not move it. */
const LONGEST_WAIT_MS = 1500;

/** The banners that run today in one position of a page. It takes no room when there are none. */
@Component({
  selector: 'app-sponsor-ad-banner',
  imports: [BannerCarouselComponent],
  template: `
    @if (banners().length) {
      <app-banner-carousel [banners]="banners()" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    app-banner-carousel {
      max-width: 728px;
      margin: 8px auto;
    }
  `,
})
export class SponsorAdBannerComponent {
  readonly adPlacement = input<AdPlacement>();
  /** There is nothing below yet that a late banner could move. */
  readonly isFirst = input(false);
  readonly adsListEmitter = output<Record<string, AdBannerEntry[]>>();
  /** Banners may be about to come. A host shows only that it waits below them meanwhile, so that nobody sees it move. */
  readonly isChoosing = linkedSignal(() => !!this.adPlacement());

  readonly #banners = inject(SponsorBannerService);
  readonly #logger = inject(LoggerService);
  readonly #element = inject<ElementRef<Element>>(ElementRef).nativeElement;
  readonly #today = inject(DatesService).today();
  readonly #entries = signal<readonly AdBannerEntry[]>([]);
  protected readonly banners = computed(() => this.#entries().filter((entry) => entry.banner_media_file_name));

  constructor() {
    effect((onCleanup) => {
      const placement = this.adPlacement();
      const selection = new AbortController();
      onCleanup(() => selection.abort());
      if (placement) untracked(() => void this.#select(placement, selection.signal));
    });
  }

  async #select(placement: AdPlacement, replaced: AbortSignal): Promise<void> {
    this.#entries.set([]);
    const timer = setTimeout(() => this.isChoosing.set(false), LONGEST_WAIT_MS);
    try {
      if (!(await this.#banners.isOpenToAdvertising(placement.page))) return;
      const ids = await this.#banners.campaignsAt(placement);
      if (ids?.length === 0) LocalStorageUtils.storeValue('advertisementList', 'false');
      const found = ids?.length && (await this.#banners.bannersOf(ids, placement.position, this.#today));
      if (!found || replaced.aborted) return;
      if (placement.position === 'TOP' && !this.isChoosing() && !this.isFirst())
        await outOfSight(this.#element, replaced);
      const entries = eachOnce(found);
      this.#entries.set(entries);
      this.adsListEmitter.emit(
        Object.fromEntries(POSITIONS.map((key) => [key, key === placement.position ? entries : []])),
      );
    } catch (error) {
      this.#logger.setLoggerError('SponsorAdBannerComponent', 'advertismentData', error);
    } finally {
      clearTimeout(timer);
      if (!replaced.aborted) this.isChoosing.set(false);
    }
  }
}
