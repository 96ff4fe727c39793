/*
 * Takes rows and state flags from a parent and hands row events back to it, with the markup kept
 * in a separate template. The class stores nothing of its own: what it derives comes from the
 * current rows, and a press, an opened row or an opened menu is only reported. What then happens
 * to the row is up to the parent, which passes new rows in to change the list.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { AvatarComponent } from './avatar.component.ts';
import type { ListRow } from './list-row.ts';
import { NearViewDirective } from './near-view.directive.ts';
import { PullToRefreshDirective } from './pull-to-refresh.directive.ts';
import { SponsoredBannerComponent } from '../banners/sponsored-banner.component.ts';
import { StatusSwitchComponent } from './status-switch.component.ts';

const SKELETON_ROWS = 8;

/** Rows below each other, each with the lines that the enterprise has laid out for phones. */
@Component({
  selector: 'app-phone-list',
  imports: [
    NgTemplateOutlet,
    AvatarComponent,
    MatButtonModule,
    NearViewDirective,
    PullToRefreshDirective,
    SafeMarkupPipe,
    SponsoredBannerComponent,
    StatusSwitchComponent,
    TranslatePipe,
  ],
  templateUrl: './phone-list.component.html',
  styleUrl: './phone-list.component.scss',
})
export class PhoneListComponent {
  readonly rows = input.required<readonly ListRow[]>();
  readonly isLoading = input(false);
  /** More rows may follow. */
  readonly hasMore = input(false);
  /** They could not be read. */
  readonly isCutShort = input(false);
  readonly hasMenu = input<(row: ListRow) => boolean>(() => true);
  /** "download", "Yes" for a status switch, or "true" for a box to tick. */
  readonly control = input<string>();
  readonly isPublished = input(false);
  readonly opened = output<ListRow>();
  readonly menuOpened = output<ListRow>();
  readonly pressed = output<{ action: string; row: ListRow }>();
  readonly ended = output<void>();
  readonly refreshed = output<void>();

  /**
   * An empty list counts as own, since every() is true with nothing to test; a single row without
   * own turns it false for the whole list.
   */
  protected readonly areOwn = computed(() => this.rows().every(({ own }) => own));
  protected readonly skeleton = Array.from({ length: SKELETON_ROWS }, (_, row) => row);
  /**
   * Both comparisons are exact and case-sensitive, so a row that lacks either value cannot be
   * joined.
   */
  protected readonly canJoin = (row: ListRow) => row.listedAs === 'Callrecords' && row.status_lookup_name === 'ACTIVE';
}
