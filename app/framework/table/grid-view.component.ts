/*
 * Takes rows already worked out for display and gives each card its title as markup. Loading,
 * paging and menu state come in as inputs, and requests to open a row, its menu or more rows go
 * out as outputs, so the parent keeps the list and acts on it.
 */
import { Component, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { AvatarComponent } from './avatar.component.ts';
import type { DrawnRow } from './drawn-row.ts';
import type { ListRow } from './list-row.ts';
import { SponsoredBannerComponent } from '../banners/sponsored-banner.component.ts';

/** What cards show of rows that their page has not titled: most begin with the enterprise, which tells little. */
const firstValues = (cells: DrawnRow['cells']) =>
  cells
    .filter(({ text, column }) => text && column.header !== 'COMMON_PAGE_TITLES.ENTERPRISE')
    .slice(0, 2)
    .map(({ text, markup }) => markup ?? escapeMarkup(text))
    .join('<br>');

const SKELETON_CARDS = 12;

/** Rows as cards with their pictures. */
@Component({
  selector: 'app-grid-view',
  imports: [AvatarComponent, MatButtonModule, SafeMarkupPipe, SponsoredBannerComponent, TranslatePipe],
  templateUrl: './grid-view.component.html',
  styleUrl: './grid-view.component.scss',
})
export class GridViewComponent {
  readonly rows = input.required<readonly DrawnRow[]>();
  readonly isLoading = input(false);
  readonly hasMore = input(false);
  /** More could not be read. */
  readonly isCutShort = input(false);
  /**
   * Unless the page passes a rule of its own, each row counts as having a menu.
   */
  readonly hasMenu = input<(row: ListRow) => boolean>(() => true);
  readonly isPublished = input(false);
  readonly opened = output<ListRow>();
  readonly menuOpened = output<ListRow>();
  readonly moreAsked = output<void>();

  /**
   * The page's own title is passed on as it is and so must already be markup; an image name is
   * plain text and is escaped here. Without either, cells reading "", "Room 4" and "Floor 2" give
   * "Room 4<br>Floor 2".
   */
  protected readonly titleOf = ({ row, cells }: DrawnRow) =>
    row.display_grid_title ?? (row.imageName ? escapeMarkup(row.imageName) : firstValues(cells));
  protected readonly skeleton = Array.from({ length: SKELETON_CARDS }, (_, card) => card);
}
