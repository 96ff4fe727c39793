import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { assetsSlidesEnum } from '../../../../domain/constants/figures.ts';
import { relatedOne, tagKinds, type Related } from '../../../../domain/media/asset-tags.ts';
import type { AssetType } from '../../../../domain/media/digital-asset.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { assetPaths } from '../asset-paths.ts';
import { assetPages } from './asset-pages.ts';
import { MediaCardComponent } from './media-card.component.ts';

/** A longer slider ends with a tile that leads to all assets. */
const MOST_WITHOUT_TILE = 9;

/** The newest assets of a type, side by side under a heading. It hides itself while there are none. */
@Component({
  selector: 'app-media-slider',
  imports: [ListNoticeComponent, MatButtonModule, MediaCardComponent, RouterLink, TranslatePipe],
  host: { '[hidden]': "assets.total() === 0 && assets.state() !== 'failed'", '[style]': 'slidesPerView' },
  templateUrl: './media-slider.component.html',
  styleUrl: './media-slider.component.scss',
})
export class MediaSliderComponent {
  readonly type = input.required<AssetType>();
  /** Only assets that are tagged with this record, such as `{ team: 12 }`. */
  readonly related = input<Related>({});
  readonly search = input('');
  /** Offers the table of this type's assets too. */
  readonly linksToList = input(false, { transform: booleanAttribute });
  /** How many assets there are in all, whenever that is known anew. */
  readonly counted = output<number>();

  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  protected readonly assets = assetPages(() => ({
    type: this.type(),
    related: this.related(),
    search: this.search(),
  }));
  protected readonly paths = assetPaths;
  protected readonly slidesPerView = Object.fromEntries(
    Object.entries(assetsSlidesEnum).map(([name, slides]) => [`--slides-${name.split('_').at(-1)}`, slides]),
  );
  protected readonly heading = computed(() => `DIGITAL_ASSETS.${this.type()}S`);
  protected readonly hasTile = computed(() => this.assets.rows().length > MOST_WITHOUT_TILE);
  protected readonly allQuery = computed(() => {
    const tag = relatedOne(this.related());
    return { assettype: this.type(), ...(tag && { [tagKinds[tag[0]].param]: tag[1] }) };
  });
  protected readonly hasPrevious = signal(false);
  protected readonly hasNext = signal(false);

  constructor() {
    effect(() => {
      const total = this.assets.total();
      if (total !== undefined) this.counted.emit(total);
    });
    afterRenderEffect((onCleanup) => {
      this.assets.rows();
      // Reports once at the start too.
      const sizes = new ResizeObserver(() => this.checkIfNavDisabled());
      sizes.observe(this.track().nativeElement);
      onCleanup(() => sizes.disconnect());
    });
  }

  protected checkIfNavDisabled(): void {
    const { scrollLeft, scrollWidth, clientWidth } = this.track().nativeElement;
    this.hasPrevious.set(scrollLeft > 1);
    this.hasNext.set(scrollLeft + clientWidth < scrollWidth - 1);
  }

  /** The track snaps to the nearest slide. */
  protected slide(steps: 1 | -1): void {
    const track = this.track().nativeElement;
    track.scrollBy({ left: steps * track.firstElementChild!.clientWidth });
  }
}
