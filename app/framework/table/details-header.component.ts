/*
 * Holds one record at a time and derives its marked-up lines from it, along with whether those
 * lines are cut and whether the reader has opened them. The record doesn't come as an input: a
 * caller hands it over through `displayHeaderDetailBlock`, which also closes the lines. After
 * rendering, an observer on the label measures the lines and keeps `isDataExceeded` up to date
 * while they are closed.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CELL_SEPARATOR, lineMarkup } from '../../../domain/records/phone-list-lines.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { AvatarComponent } from './avatar.component.ts';
import { enabledInWords } from './enabled-in-words.ts';
import type { ListRow, RowActionEvent } from './list-row.ts';

/** The head of a record's phone screen: its picture and its lines, which open up when they are too long. */
@Component({
  selector: 'app-details-header',
  imports: [AvatarComponent, SafeMarkupPipe, TranslatePipe],
  templateUrl: './details-header.component.html',
  styleUrl: './details-header.component.scss',
})
export class DetailsHeaderComponent {
  readonly #texts = inject(TranslateService);

  /** "download" offers to download the record. */
  readonly mobileListChexkBox = input<string>();
  /** Offers the record's link. */
  readonly showthreedots = input(false);
  readonly itemClicked = output<ListRow>();
  readonly actionItemClicked = output<RowActionEvent>();
  readonly urlRedirection = output<ListRow>();
  readonly goBack = output<ListRow | undefined>();

  protected readonly mobileViewData = signal<ListRow | undefined>(undefined);
  /**
   * The index is taken before empty lines are dropped, so in ['', 'Room 4'] the second line still
   * has index 1 and isn't marked up as the first.
   */
  protected readonly htmldispalyData = computed(() => {
    const record = this.mobileViewData();
    const label = this.#texts.instant('COMMON_FIELDS.ENABLED') as string;
    return (record?.rawLines ?? record?.mobile_display_data ?? [])
      .map((line, i) => line && lineMarkup(enabledInWords(line, label), CELL_SEPARATOR, i === 0))
      .filter(Boolean);
  });
  protected readonly isDataExceeded = signal(false);
  protected readonly isDataExpanded = signal(false);
  protected readonly label = viewChild<ElementRef<HTMLElement>>('label');

  constructor() {
    afterRenderEffect((onCleanup) => {
      // Read for tracking alone: new lines run the effect again, and a fresh observer reports once
      // at its start, so they are measured even if the label keeps its size.
      this.htmldispalyData();
      const label = this.label()?.nativeElement;
      if (!label) return;
      const observer = new ResizeObserver(() => {
        // Opened lines may no longer be cut, and measuring them would clear the flag, so the last
        // result from the closed state stands.
        if (!this.isDataExpanded()) this.isDataExceeded.set([...label.querySelectorAll('.ellipsis')].some(isCut));
      });
      observer.observe(label);
      onCleanup(() => observer.disconnect());
    });
  }

  displayHeaderDetailBlock(record: ListRow): void {
    // Left open, the new record would keep the previous one's `isDataExceeded`, as nothing is
    // measured in that state.
    this.isDataExpanded.set(false);
    this.mobileViewData.set(record);
  }
  dataExpand(): void {
    this.isDataExpanded.set(true);
  }
  dataCollapse(): void {
    this.isDataExpanded.set(false);
  }
}

const isCut = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth;
