/*
 * Shows one sponsor's picture with a label over its corner, the whole of it being a link. Picture
 * and link target are both computed from the one banner input and follow when it changes. The
 * link's noopener keeps the opened page from getting a handle on this window.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import type { SponsoredRowEntry } from './list-row.ts';

/** A sponsor's picture between the rows of a list. It leads to the sponsor's own page, in a window of its own. */
@Component({
  selector: 'app-sponsored-banner',
  imports: [TranslatePipe],
  template: `
    <a [attr.href]="address()" target="_blank" rel="noopener sponsored">
      <small>{{ 'LISTS.SPONSORED' | translate }}</small>
      <img [src]="picture()" [alt]="banner().banner_name" loading="lazy" />
    </a>
  `,
  styles: `
    :host {
      display: block;
    }
    a {
      position: relative;
      display: block;
    }
    img {
      display: block;
      width: 100%;
      border-radius: var(--radius-small);
    }
    small {
      position: absolute;
      right: 4px;
      bottom: 4px;
      padding: 0 6px;
      border-radius: 4px;
      background: var(--surface-color);
      color: var(--muted-text-color);
      font-size: 0.6875rem;
    }
  `,
})
export class SponsoredBannerComponent {
  readonly banner = input.required<SponsoredRowEntry>();
  readonly #media = inject(MediaUrls);

  protected readonly picture = computed(() =>
    this.#media.imageManipulation(this.banner().banner_media_file_path, this.banner().banner_media_file_name),
  );
  /** Sponsors' URLs often lack the scheme. */
  protected readonly address = computed(() => {
    const url = this.banner().destination_url?.trim();
    return url && (/^https?:\/\//i.test(url) ? url : `http://${url}`);
  });
}
