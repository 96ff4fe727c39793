/*
 * Searches several kinds of records for one text and lists the hits in a group per kind. The
 * template sets `text`, the `found` resource reacts to it by asking each permitted entry of
 * `SEARCH_SOURCES` at the same time, and the groups that have hits are drawn. Rights are checked
 * before a request is made, and a failing source ends as an empty group, so the resource itself
 * does not fail because of one request.
 */
import { Component, inject, resource, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { LoggerService } from '../../core/logger.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { SEARCH_SOURCES, type SearchSource } from './search-sources.ts';

/**
 * The limit applies to each source, not to the whole page: three permitted sources show up to 15
 * entries.
 */
const MOST = 5;

/** Finds what a text stands in, in all that a person may see. */
@Component({
  selector: 'app-global-search',
  imports: [RouterLink, TranslatePipe],
  template: `
    <h1>{{ 'COMMON_BUTTONS.BUTTON_SEARCH' | translate }}</h1>
    <input
      #field
      type="search"
      enterkeyhint="search"
      [placeholder]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
      [attr.aria-label]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
      (input)="field.value || text.set('')"
      (keydown.enter)="text.set(field.value.trim())"
    />
    @if (found.isLoading()) {
      <p aria-busy="true">{{ 'COMMON_VALIDATION_MESSAGES.VALID_LOADING_PLEASE_WAIT' | translate }}</p>
    }
    @for (group of found.value(); track group.title) {
      <section>
        <h2>{{ group.title | translate }}</h2>
        <ul>
          @for (entry of group.entries; track entry.id) {
            <li>
              @if (entry.address) {
                <a [routerLink]="entry.address">{{ entry.name }}</a>
              } @else {
                {{ entry.name }}
              }
            </li>
          }
        </ul>
      </section>
    } @empty {
      @if (!found.isLoading()) {
        <p role="status">{{ (text() ? 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' : 'HOME.SEARCH_HINT') | translate }}</p>
      }
    }
  `,
  styles: `
    :host { display: grid; gap: 16px; max-width: 800px; }
    input { height: 48px; padding: 0 16px; border: 1px solid var(--line-color); border-radius: 24px; background: var(--surface-color); color: var(--body-text-color); font: inherit; }
    input::placeholder { color: var(--muted-text-color); }
    h1 { font-size: 1.125rem; }
    h2 { font-size: 1rem; }
    section { display: grid; gap: 8px; padding: 16px; border: 1px solid var(--line-color); border-radius: 12px; background: var(--surface-color); }
    ul { margin: 0; padding: 0; list-style: none; }
    li { padding: 8px 0; overflow-wrap: anywhere; }
    li + li { border-top: 1px solid var(--line-color); }
    p { color: var(--muted-text-color); }
  `,
})
export class GlobalSearchComponent {
  readonly #collections = inject(Collections);
  readonly #rights = inject(RightsService);
  readonly #logger = inject(LoggerService);
  /**
   * Read once, when the component is created; the searches of this instance keep to that
   * enterprise.
   */
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;

  /**
   * Changes on Enter, or when the field is emptied, but not on each keystroke, which keeps typing
   * from sending requests. Pressing Enter on the same text sets an equal value, so nothing is
   * searched again.
   */
  protected readonly text = signal('');
  protected readonly found = resource({
    defaultValue: [],
    // An empty string still counts as a parameter; only undefined would keep the resource idle.
    // The loader therefore runs for it and has to handle it.
    params: () => this.text(),
    loader: async ({ params: text }) => {
      // Without a text there are no sources, so no request is sent and the result is an empty
      // list. That also clears the earlier hits, and the template shows its hint.
      const sources = text ? SEARCH_SOURCES.filter(({ page }) => this.#rights.can(page, 'VIEW')) : [];
      // The requests run side by side, yet `Promise.all` keeps the order of `SEARCH_SOURCES`, so
      // groups do not change places with the speed of the answers. It would reject as a whole if
      // one promise did, which is why `#find` catches its own errors.
      const groups = await Promise.all(sources.map(async (source) => ({ title: source.title, entries: await this.#find(source, text) })));
      return groups.filter(({ entries }) => entries.length);
    },
  });

  /** One source that fails does not hide what the others know. */
  async #find({ core, address }: SearchSource, text: string) {
    try {
      const { rows } = await this.#collections.of<StoredRecord>(core).list([['search', text], ['limit', MOST], ['skip', 1], ['enterprise.enterprise_id', this.#enterprise]]);
      // A record without a value at its display path gets an empty name. `address` stays undefined
      // for sources that have no page, and the template then writes the name without a link.
      return rows.map((row) => ({ id: row._id, name: String(valueAt(row, core.display) ?? ''), address: address?.(row._id) }));
    } catch (error) {
      this.#logger.setLoggerError('global-search', core.path, error);
      return [];
    }
  }
}
