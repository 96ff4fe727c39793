/*
 * Draws one banner as a link around its picture, with a line of text and the sponsored label
 * below. Address and picture are computed from the `banner` input, so the carousel can hand the
 * same instance another banner at each turn. The browser follows the link itself; `opened` only
 * tells the parent of the click.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type AdBannerEntry, bannerAddress } from '../../../domain/commerce/banner-choice.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';

/** A sponsor's picture, which leads to the sponsor's own page. Its frame has a fixed shape, so loading moves nothing. */
@Component({
  selector: 'app-sponsored-banner',
  imports: [TranslatePipe],
  template: `
    @let display = banner().banner_display;
    <a
      [attr.href]="address()"
      [attr.title]="display?.banner_status_text || null"
      [target]="banner().destination_target === '_self' ? '_self' : '_blank'"
      rel="noopener sponsored"
      (click)="address() && opened.emit()"
    >
      <img [src]="picture()" [alt]="display?.banner_alt_text || banner().banner_name" loading="lazy" />
      <small>
        <span class="ellipsis">{{ display?.banner_text_below_image }}</span>
        {{ 'LISTS.SPONSORED' | translate }}
      </small>
    </a>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    a {
      display: block;
      text-decoration: none;
    }
    img {
      display: block;
      width: 100%;
      aspect-ratio: var(--banner-shape, 8 / 1);
      border-radius: var(--radius-small);
      object-fit: contain;
    }
    small {
      display: flex;
      justify-content: space-between;
      gap: 12px;
      color: var(--muted-text-color);
      font-size: 0.75rem;
      line-height: 1.25rem;
      white-space: nowrap;
    }
  `,
})
export class SponsoredBannerComponent {
  /**
   * Its address opens in a new tab unless `destination_target` is exactly '_self'.
   */
  readonly banner = input.required<AdBannerEntry>();
  /**
   * Carries no value, since the parent knows which banner it passed in; the carousel adds it to
   * its own event.
   */
  readonly opened = output<void>();
  readonly #media = inject(MediaUrls);

  /**
   * A missing path is passed on as empty text. Entries without a file name are already dropped by
   * `SponsorAdBannerComponent`.
   */
  protected readonly picture = computed(() =>
    this.#media.imageManipulation(this.banner().banner_media_file_path ?? '', this.banner().banner_media_file_name),
  );
  /**
   * Where this is null or undefined, Angular leaves out the `href` and the picture is no link. The
   * click handler tests the same value, so `opened` stays silent then.
   */
  protected readonly address = computed(() => bannerAddress(this.banner().destination_url));
}
