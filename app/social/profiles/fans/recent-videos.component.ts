/*
 * Lists a few published videos that one person has created, each with a thumbnail, date, number of
 * views and author. The profile given as input supplies both the person and the enterprise to ask
 * for. The read yields raw records, and a computed list turns them into the texts that the
 * template shows, so a change of the profile runs through both steps. Pressing a thumbnail leaves
 * for the video's own page.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { ShownProfile } from '../../../../domain/admin/users/user-profile.ts';
import { offsetText } from '../../../../domain/dates/utc-offset.ts';
import { digitalAsset } from '../../../../domain/media/digital-asset.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { LoggerService } from '../../../core/logger.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';

/**
 * The limit of the one request; the list has no further pages.
 */
const RECENT = 5;

/** The latest videos that a person has put in the media library. */
@Component({
  selector: 'app-recent-videos',
  imports: [ListNoticeComponent, TranslatePipe],
  template: `
    <h2>{{ 'FANS.RECENT_VIDEOS' | translate }}</h2>
    @if (read.error()) {
      <app-list-notice reason="failed" (retried)="read.reload()" />
    } @else if (videos().length) {
      <ul>
        @for (video of videos(); track video.id) {
          <li>
            <button
              class="screen"
              type="button"
              [attr.aria-label]="('COMMON_BUTTONS.BUTTON_PLAY' | translate) + ': ' + video.title"
              (click)="recentVideoView(video.id)"
            >
              @if (video.thumbnail) {
                <img [src]="video.thumbnail" alt="" loading="lazy" />
              }
              <i class="fas fa-circle-play" aria-hidden="true"></i>
            </button>
            <b>{{ video.title }}</b>
            <p>{{ video.published }} · {{ 'FANS.VIEWS' | translate: { count: video.views } }}</p>
            <p>{{ video.createdby }}</p>
          </li>
        }
      </ul>
    } @else if (!read.isLoading()) {
      <p>{{ 'FANS.NO_VIDEOS' | translate }}</p>
    }
  `,
  styles: `
    h2 {
      font-size: var(--section-title-text-size);
      font-weight: 600;
    }
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(200px, 1fr));
      gap: var(--gap);
      margin: 0;
      padding: 0;
      list-style: none;
    }
    .screen {
      display: grid;
      place-items: center;
      overflow: hidden;
      width: 100%;
      aspect-ratio: 16 / 9;
      margin-bottom: 8px;
      padding: 0;
      border: 0;
      border-radius: var(--radius);
      background: #111;
      color: #fff;
      font-size: 2.5rem;
      cursor: pointer;
      > * {
        grid-area: 1 / 1;
        filter: drop-shadow(0 0 4px #000);
      }
    }
    img {
      width: 100%;
      aspect-ratio: inherit;
      object-fit: cover;
    }
    p {
      color: var(--muted-text-color);
    }
    li p {
      font-size: 0.8125rem;
    }
  `,
})
export class RecentVideosComponent {
  readonly fan = input.required<ShownProfile>();
  readonly #assets = inject(Collections).of(digitalAsset);
  readonly #dates = inject(DatesService);
  readonly #urls = inject(MediaUrls);
  readonly #texts = inject(TextForms);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);

  /**
   * The whole profile is the parameter, so another profile object starts a new read even when it
   * is of the same person.
   */
  protected readonly read = resource({
    params: this.fan,
    // Asks in the enterprise of the person shown, not in the one that the viewer has selected. The
    // conditions narrow the media library to published videos by this creator, and skip 1 is the
    // first page.
    loader: ({ params: { _id, enterprise } }) =>
      this.#assets
        .list([
          ['enterprise.enterprise_id', enterprise.enterprise_id],
          ['digital_asset_type.lookup_name', 'VIDEO'],
          ['created_by._id', _id],
          ['is_published', 'true'],
          ['skip', 1],
          ['limit', RECENT],
        ])
        .catch((error: unknown) => {
          this.#logger.setLoggerError('RecentVideosComponent', 'getRecentVideosList', error);
          // Logging alone would turn the failure into a successful read of undefined; thrown
          // again, it reaches read.error() and the notice with its retry.
          throw error;
        }),
  });
  /**
   * Gives the template plain values with the gaps already filled: a video without a publishing
   * date shows the day it was created, and one without a count shows 0 views. A missing thumbnail
   * name stays falsy, so no image is drawn and the play icon stands alone on the dark background.
   */
  protected readonly videos = computed(() => {
    // The offset is that of the signed-in user, so the dates are in the viewer's time and not in
    // the author's. It is the same for all rows and therefore worked out once, before the loop.
    const offset = offsetText(this.#dates.getLoginUserTimeZoneDateFormat().timeZoneDescription);
    // While loading and after a failure the list is empty; value() would throw in the latter case.
    return (this.read.hasValue() ? this.read.value().rows : []).map((video) => {
      const { thumbnail_file_name } = video.digital_asset_details;
      return {
        id: video._id,
        title: video.title,
        thumbnail: thumbnail_file_name && this.#urls.imageManipulation(thumbnail_file_name),
        published: this.#dates.convertToUserTimeZoneWithoutTime(video.publish_datetime ?? video.createdAt, offset),
        views: video.count_views ?? 0,
        createdby: this.#texts.changeUserNameFormat(video.created_by),
      };
    });
  });

  /**
   * The id in the path is the video's own _id, as mapped above. The outcome of the navigation
   * isn't awaited.
   */
  protected recentVideoView(id: number): void {
    void this.#router.navigateByUrl(`/digitalassets/${id}/videos/digitalasset-view`);
  }
}
