/*
 * Keeps two independent choices for a list: one ready filter at a time, and the advanced search
 * asked last. A ready filter is emitted by its key as soon as it is chosen, while the advanced
 * search first opens a dialog and is emitted by `search`. Narrowing the list is left to the
 * parent.
 */
import { Component, ElementRef, inject, input, output, signal, type TemplateRef, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialog, type MatDialogRef } from '@angular/material/dialog';
import { MatMenuModule } from '@angular/material/menu';
import { TranslatePipe } from '@ngx-translate/core';
import { filterKeysEnum } from '../../../domain/constants/vocabulary.ts';
import type { PublishedPage } from '../../core/configuration/configuration-service.ts';
import { AdvancedSearchComponent } from '../search/advanced-search.component.ts';
import type { FieldLabels } from '../search/field-labels.ts';
import type { AdvancedSearchFilter } from '../search/search-filter.ts';
import type { PageFilterItem } from './page-header-items.ts';

/** The filters of a list. The advanced search asks in a dialog, which keeps what was asked last. */
@Component({
  selector: 'app-page-filters',
  imports: [AdvancedSearchComponent, MatButtonModule, MatMenuModule, TranslatePipe],
  templateUrl: './page-filters.component.html',
  styleUrl: './page-filters.component.scss',
})
export class PageFiltersComponent {
  readonly selectedPageObj = input<PublishedPage>();
  readonly fieldLabels = input<FieldLabels>({});
  readonly addFilters = input<readonly PageFilterItem[]>([]);
  readonly selectedFilterType = output<string>();
  readonly selectedAdvObj = output<AdvancedSearchFilter>();

  /**
   * The key of the ready filter that is on, or an empty text.
   */
  protected readonly chosen = signal('');
  /**
   * Public because the page header empties it by itself, leaving the ready filter on. An object
   * without keys means that nothing is asked.
   */
  readonly asked = signal<AdvancedSearchFilter>({});
  readonly #dialogs = inject(MatDialog);
  protected readonly dialog = viewChild.required<TemplateRef<unknown>>('dialog');
  protected readonly opener = viewChild.required('opener', { read: ElementRef<HTMLElement> });
  #opened?: MatDialogRef<unknown>;

  protected choose(key: string): void {
    // Opening the dialog changes neither choice, so a ready filter stays on beside the advanced
    // search.
    if (key === filterKeysEnum.ADVANCED_SEARCH) {
      this.#opened = this.#dialogs.open(this.dialog(), {
        id: 'advancedSearchExampleModal',
        width: '640px',
        maxWidth: '96vw',
        ariaLabelledBy: 'advancedSearchTitle',
        autoFocus: 'dialog',
        // The menu's entry is gone by then.
        restoreFocus: this.opener().nativeElement,
      });
      return;
    }
    // The same key again switches the filter off: the first press emits the key, the second an
    // empty text.
    this.chosen.set(this.chosen() === key ? '' : key);
    this.selectedFilterType.emit(this.chosen());
  }
  protected isOn(key: string): boolean {
    // Counts the keys, not their values.
    return key === filterKeysEnum.ADVANCED_SEARCH ? Object.keys(this.asked()).length > 0 : key === this.chosen();
  }
  protected isAnyOn(): boolean {
    return this.addFilters().some(({ key }) => this.isOn(key));
  }

  /**
   * Leaves the dialog open; closing it is a step of its own.
   */
  protected search(filter: AdvancedSearchFilter): void {
    this.asked.set(filter);
    this.selectedAdvObj.emit(filter);
  }
  /** For a page that has dropped them. */
  clear(): void {
    // Nothing is emitted, so the page doesn't get its own reset back as a new choice.
    this.chosen.set('');
    this.asked.set({});
  }
  protected close(): void {
    this.#opened?.close();
  }
}
