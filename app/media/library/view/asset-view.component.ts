import { Component, computed, inject, input, type OnChanges, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { priceAt } from '../../../../domain/media/asset-price.ts';
import {
  assetTypeOf,
  fileNameOf,
  isDownloadable,
  playbackOf,
  shortFileName,
} from '../../../../domain/media/asset-rules.ts';
import { TAG_KEYS, tagKinds, tagName } from '../../../../domain/media/asset-tags.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { linkedParts } from '../../../../domain/records/linked-text.ts';
import { TimeAgoPipe } from '../../../core/dates/time-ago.pipe.ts';
import { LoggerService } from '../../../core/logger.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { RecordActions } from '../../../framework/actions/record-actions.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { PageContexts } from '../../../framework/kinds/page-context.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { RecordUnreadComponent } from '../../../framework/views/record-unread.component.ts';
import { CommentsComponent } from '../../../social/index.ts';
import { assetPaths } from '../asset-paths.ts';
import { AssetReactions } from '../asset-reactions.ts';
import { MediaGridComponent } from '../cards/media-grid.component.ts';
import { DigitalAssetsService } from '../digital-assets-service.ts';
import { digitalAssets } from '../digital-assets.ts';
import { priceText } from '../price-text.ts';
import { AccessHistoryComponent } from './access-history.component.ts';
import { AssetPlayerComponent } from './asset-player.component.ts';

const SOURCE = 'DigitalAssetViewComponent';

/**
 * One asset with its comments. As the mobile view it counts a view of any type, and shows more assets
 * in place of the access history.
 */
@Component({
  selector: 'app-digital-asset-view',
  imports: [
    AccessHistoryComponent,
    AssetPlayerComponent,
    AvatarComponent,
    CommentsComponent,
    MatButtonModule,
    MediaGridComponent,
    PageheaderComponent,
    RecordUnreadComponent,
    RouterLink,
    TimeAgoPipe,
    TranslatePipe,
  ],
  providers: [RecordActions],
  templateUrl: './asset-view.component.html',
  styleUrls: ['../../../framework/views/record-page.scss', './asset-view.component.scss'],
})
export class DigitalAssetViewComponent implements OnChanges {
  readonly id = input.required<string>();
  /** "play", "preview", or "true" for the box of a new comment. */
  readonly opening = input<string>();
  readonly isMobileView = input(false);

  readonly #assets = inject(DigitalAssetsService);
  readonly #names = inject(TextForms);
  readonly #logger = inject(LoggerService);
  /** Only the reply to the latest read is taken. */
  #reads = 0;

  protected readonly comments = viewChild(CommentsComponent);
  protected readonly actions = inject(RecordActions);
  protected readonly reactions = inject(AssetReactions);
  protected readonly paths = assetPaths;
  protected readonly context = inject(PageContexts).of(digitalAssets, inject(ActivatedRoute));
  protected readonly titles = [
    { key: 'COMMON_PAGE_TITLES.DIGITAL_ASSETS' },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
  ];
  protected readonly asset = signal<DigitalAsset | undefined>(undefined);
  protected readonly failure = signal<Error | undefined>(undefined);
  protected readonly wantsPreview = signal(false);
  protected readonly autoPlay = signal(false);
  protected readonly shown = computed(() => {
    const asset = this.asset();
    if (!asset) return undefined;
    const { created_by: creator, digital_asset_details: details, related_type: tags } = asset;
    return {
      type: assetTypeOf(asset),
      fileName: shortFileName(fileNameOf(asset)),
      playback: playbackOf(asset, this.wantsPreview()),
      creator: this.#names.changeUserNameFormat(creator),
      badge: creator?.user_image_name && `${creator.user_image_path}/${creator.user_image_name}`,
      description: linkedParts(details.description ?? ''),
      tags: TAG_KEYS.flatMap((key) =>
        (tags?.[key] ?? []).map((tag) => ({
          name: tagName(tag),
          query: { assettype: assetTypeOf(asset), [tagKinds[key].param]: tag.id },
        })),
      ),
      viewPrice: priceText(priceAt(asset.view_price_details, new Date())),
      downloadPrice: priceText(priceAt(asset.download_price_details, new Date())),
      mayDownload: isDownloadable(asset) && this.reactions.offers('DOWNLOAD'),
      hasOptions: this.actions.offered('view', asset).length > 0,
    };
  });

  constructor() {
    this.actions.attach({ context: () => this.context, changed: () => void this.getRecordById() });
  }

  /** The router keeps the page when it leads on to another asset. */
  ngOnChanges(): void {
    this.asset.set(undefined);
    this.wantsPreview.set(false);
    this.autoPlay.set(this.opening() === 'play');
    void this.open();
  }

  protected async open(): Promise<void> {
    this.failure.set(undefined);
    await this.getRecordById();
    const asset = this.asset();
    if (!asset) return;
    if (this.opening() === 'preview') this.postPreview(asset);
    if (this.isMobileView()) await this.record('viewCountUpdate', this.#assets.digitalAssetAction(asset._id, 'VIEW'));
    else if (assetTypeOf(asset) === 'VIDEO') await this.record('Viewcount', this.#assets.viewDigitalAssets(asset));
  }

  /** A failed read leaves what is shown. */
  protected async getRecordById(): Promise<void> {
    const read = ++this.#reads;
    try {
      const asset = await this.#assets.getDigitalAssetById(this.id());
      if (read === this.#reads) this.asset.set(asset);
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'getRecordById', error);
      this.failure.set(parseApiError(error));
    }
  }

  /** Starts the preview, or returns from it. */
  protected postPreview(asset: DigitalAsset): void {
    if (!this.reactions.checkPreview(asset)) return;
    this.wantsPreview.update((wanted) => !wanted);
    this.autoPlay.set(true);
    if (this.wantsPreview())
      void this.record('previewCountUpdate', this.#assets.digitalAssetAction(asset._id, 'PREVIEW'));
  }

  /** Shows the counters of an action's reply at once; the history needs another read. */
  protected async record(operation: string, action: Promise<DigitalAsset | undefined>): Promise<void> {
    try {
      const counted = await action;
      if (!counted || counted._id !== this.asset()?._id) return;
      this.asset.update((asset) => ({ ...asset, ...counted }));
      if (!this.isMobileView()) await this.getRecordById();
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, operation, error);
    }
  }

  protected getCommentsCount(count_comments: number): void {
    this.asset.update((asset) => asset && { ...asset, count_comments });
  }
}
