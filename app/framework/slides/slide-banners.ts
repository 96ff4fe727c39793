/*
 * Chooses the campaign whose banners accompany the slides and records what happens to them.
 * Loading starts with construction: it sets `banners` and then logs the impression, while taps log
 * clicks. Both kinds of record share one request for the logging settings and wait for the
 * impression window. If the page is hidden or the owner destroyed first, the waiting ones are
 * released early.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { type AdBannerEntry, entryOf, runningBanners } from '../../../domain/commerce/banner-choice.ts';
import type { BannerAction, BannerLogging } from '../../../domain/commerce/banner-logging.ts';
import type { ShownBanner } from '../../../domain/commerce/sponsor-banner.ts';
import type { SponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { session } from '../../core/session/session.ts';
import { SponsorBannerService } from '../banners/sponsor-banner-service.ts';

/** The current campaign's banners for one showing of the slides, which logs one impression and each click. */
@Injectable()
export class SlideBanners {
  readonly #service = inject(SponsorBannerService);
  readonly #logger = inject(LoggerService);
  readonly #today = inject(DatesService).today();
  readonly #page = inject(DestroyRef);
  /** Records that wait for the impression window to pass. */
  readonly #waiting = new Set<() => void>();
  #campaign?: SponsorCampaign;
  /**
   * The promise itself is kept, so an impression and a click that overlap share one request.
   */
  #logging?: Promise<BannerLogging>;
  #clicked?: AdBannerEntry;

  /** Nothing until it is known whether there are any. */
  readonly banners = signal<readonly AdBannerEntry[] | undefined>(undefined);

  constructor() {
    // People leave before a long window has passed, and what they saw still counts.
    const flush = () => this.#waiting.forEach((send) => send());
    // `onDestroy` does not run when the browser tab is closed or left, so `pagehide` covers that
    // case.
    addEventListener('pagehide', flush);
    this.#page.onDestroy(() => {
      removeEventListener('pagehide', flush);
      flush();
    });
    void this.#load();
  }

  tapped(banner: AdBannerEntry): void {
    // Set before `#log` is called, because that copies it in its first step, ahead of any wait.
    this.#clicked = banner;
    void this.#log('Clicks');
  }

  async #load(): Promise<void> {
    const campaigns = session.hasSelectedEnterprise ? await this.#service.publishedCampaigns() : [];
    // Of several campaigns with running banners the last in the list wins.
    this.#campaign = campaigns.findLast((one) => runningBanners(one, this.#today).length);
    this.banners.set(
      (this.#campaign ? runningBanners(this.#campaign, this.#today) : []).map(({ banner_id }) => ({
        ...entryOf(banner_id as ShownBanner),
        // The slides must not be left by a tap.
        destination_target: '_blank',
      })),
    );
    // The owner may have gone while the campaigns were loading; then nothing was seen and no
    // impression counts.
    if (this.#campaign && !this.#page.destroyed) await this.#log('Impressions');
  }

  async #log(action: BannerAction): Promise<void> {
    const tapped = this.#clicked;
    try {
      const logging = await (this.#logging ??= this.#service.logging());
      if (!logging[action]) return;
      await this.#after(logging.defaultAdImpressionWindow);
      // A click keeps the banner it was made with, even if another is tapped during the wait. An
      // impression usually starts without one and takes the banner tapped meanwhile; without a
      // tap, its id and name stay undefined.
      const { banner_id, banner_name } = tapped ?? this.#clicked ?? {};
      await this.#service.createBannerTrxData({
        campaign: { campaign_id: this.#campaign!._id, campaign_name: this.#campaign!.campaign_name },
        banner: { banner_id, banner_name },
        action: { action_type: { lookup_name: action } },
      });
    } catch (error) {
      this.#logger.setLoggerError('SlideBanners', 'getBannersTrxData', error);
    }
  }

  /**
   * Resolves after the delay or as soon as a flush calls `send`, whichever is first; `send`
   * cancels the timer and removes itself, so a record is released once.
   */
  #after(delay: number): Promise<void> {
    return new Promise((resolve) => {
      const send = () => {
        clearTimeout(timer);
        this.#waiting.delete(send);
        resolve();
      };
      // After destruction the flush has already run and would not come again, so the wait is cut
      // to 0.
      const timer = setTimeout(send, this.#page.destroyed ? 0 : delay);
      this.#waiting.add(send);
    });
  }
}
