import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { offsetText } from '../../../../domain/dates/utc-offset.ts';
import { priceAt } from '../../../../domain/media/asset-price.ts';
import { assetTypeOf, pictureOf } from '../../../../domain/media/asset-rules.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { TimeAgoPipe } from '../../../core/dates/time-ago.pipe.ts';
import { Screen } from '../../../core/screen.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { assetPaths } from '../asset-paths.ts';
import { AssetReactions } from '../asset-reactions.ts';
import { priceText } from '../price-text.ts';

const ICONS = { VIDEO: 'play', AUDIO: 'music', IMAGE: 'image' };

/** One asset as a picture with its title and counts; it opens the asset. */
@Component({
  selector: 'app-media-card',
  imports: [RouterLink, TimeAgoPipe, TranslatePipe],
  host: { role: 'article', '[attr.aria-label]': 'asset().title' },
  templateUrl: './media-card.component.html',
  styleUrl: './media-card.component.scss',
})
export class MediaCardComponent {
  readonly dataObject = input.required<DigitalAsset>();
  /** Names the creator, and says how long ago in place of the date. */
  readonly hasByline = input(false);

  readonly #urls = inject(MediaUrls);
  readonly #dates = inject(DatesService);
  readonly #screen = inject(Screen);
  readonly #reactions = inject(AssetReactions);

  protected readonly names = inject(TextForms);
  protected readonly mayLike = this.#reactions.offers('LIKE');
  protected readonly asset = linkedSignal(this.dataObject);
  protected readonly type = computed(() => assetTypeOf(this.asset()) ?? 'IMAGE');
  protected readonly icon = computed(() => ICONS[this.type()]);
  /** Emptied when it fails to load. */
  protected readonly picture = linkedSignal(() => {
    const path = pictureOf(this.dataObject());
    return path && this.#urls.imageManipulation(path);
  });
  protected readonly address = computed(() =>
    this.#screen.phoneWindow() ? assetPaths.mobileView(this.asset()) : assetPaths.page(this.asset()),
  );
  protected readonly day = computed(() => {
    const offset = offsetText(this.#dates.getLoginUserTimeZoneDateFormat().timeZoneDescription);
    return this.#dates.convertToUserTimeZoneWithoutTime(this.asset().createdAt, offset);
  });
  protected readonly price = computed(() => priceText(priceAt(this.asset().view_price_details, new Date())));

  protected async like(): Promise<void> {
    const liked = await this.#reactions.like(this.asset());
    if (liked) this.asset.set(liked);
  }
}
