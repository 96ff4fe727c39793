import { afterNextRender, Component, type ElementRef, inject, resource, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { map } from 'rxjs';
import type { PageKind } from '../../../../domain/constants/pages.ts';
import type { ListReply } from '../../../../domain/records/list-reply.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../../domain/records/references.ts';
import type { SearchSource } from '../../../../domain/records/search-source.ts';
import { LoggerService } from '../../../core/logger.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { queryText } from '../../../core/rest/query-text.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { FoundCountComponent } from '../../../framework/table/found-count.component.ts';

const MOST = 20;
/** What most people look for stands before everything else. */
const FIRST: readonly PageKind[] = ['PEOPLE', 'GROUP', 'EVENTS'];
const isFirst = ({ page }: SearchSource) => FIRST.includes(page);

/** Searches the records of all pages that offer it and that the person may view. */
@Component({
  selector: 'app-global-search',
  imports: [FoundCountComponent, RouterLink, TranslatePipe],
  template: `
    <h1>{{ 'COMMON_BUTTONS.BUTTON_SEARCH' | translate }}</h1>
    <input
      #field
      type="search"
      enterkeyhint="search"
      [placeholder]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
      [attr.aria-label]="'COMMON_BUTTONS.BUTTON_SEARCH' | translate"
      [value]="text()"
      (input)="field.value || search('')"
      (keydown.enter)="search(field.value.trim())"
    />
    <app-found-count [count]="text() && !found.isLoading() && found.hasValue() ? found.value().length : undefined" />
    @if (found.isLoading()) {
      <p aria-busy="true">{{ 'COMMON_VALIDATION_MESSAGES.VALID_LOADING_PLEASE_WAIT' | translate }}</p>
    }
    @if (found.hasValue() && found.value().length) {
      <ul>
        @for (entry of found.value(); track entry.kind + entry.id) {
          <li>
            @if (entry.address) {
              <a [routerLink]="entry.address">{{ entry.name }}</a>
            } @else {
              <span>{{ entry.name }}</span>
            }
            <small>{{ entry.kind }}</small>
          </li>
        }
      </ul>
    } @else if (found.error()) {
      <p role="alert">{{ 'COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED' | translate }}</p>
    } @else if (!found.isLoading()) {
      <p>
        {{ (text() ? 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' : 'HOME.SEARCH_HINT') | translate }}
      </p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 16px;
      max-width: 800px;
    }
    input {
      height: 48px;
      padding: 0 16px;
      border: 1px solid var(--line-color);
      border-radius: 24px;
      background: var(--surface-color);
      color: var(--body-text-color);
      font: inherit;
    }
    input::placeholder {
      color: var(--muted-text-color);
    }
    h1 {
      font-size: 1.125rem;
    }
    ul {
      margin: 0;
      padding: 4px 16px;
      border: 1px solid var(--line-color);
      border-radius: var(--surface-radius);
      background: var(--surface-color);
      list-style: none;
    }
    li {
      position: relative;
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 16px;
      min-height: var(--touch);
      padding: 6px 0;
      overflow-wrap: anywhere;
    }
    li + li {
      border-top: 1px solid var(--line-color);
    }
    small {
      flex: none;
      max-width: 40%;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
      text-align: end;
    }
    a {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
      text-decoration: none;

      &:hover {
        text-decoration: underline;
      }
      /* The whole row can be pressed. */
      &::after {
        content: '';
        position: absolute;
        inset: 0;
      }
    }
    p {
      color: var(--muted-text-color);
    }
  `,
})
export class GlobalSearchComponent {
  readonly #rest = inject(AuthService);
  readonly #texts = inject(TranslateService);
  readonly #rights = inject(RightsService);
  readonly #logger = inject(LoggerService);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;

  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);

  /** It stands in the address, so that going back finds the results again. */
  protected readonly text = toSignal(this.#route.queryParamMap.pipe(map((query) => query.get('search') ?? '')), {
    initialValue: '',
  });
  protected readonly found = resource({
    defaultValue: [],
    params: () => this.text(),
    loader: async ({ params: text }) => {
      const sources = text ? await this.#rest.read<SearchSource[]>('api/v1/searchsources') : [];
      const open = sources.filter(({ page }) => this.#rights.can(page, 'VIEW'));
      const first = open.filter(isFirst).toSorted((a, b) => FIRST.indexOf(a.page) - FIRST.indexOf(b.page));
      const sorted = [...first, ...open.filter((source) => !isFirst(source))];
      return (await Promise.all(sorted.map((source) => this.#find(source, text)))).flat();
    },
  });

  protected readonly searchBox = viewChild.required<ElementRef<HTMLElement>>('field');

  constructor() {
    // Whoever comes back to results reads them.
    afterNextRender(() => this.text() || this.searchBox().nativeElement.focus({ preventScroll: true }));
  }

  protected search(text: string): void {
    const queryParams = { search: text || null };
    void this.#router.navigate([], {
      relativeTo: this.#route,
      queryParams,
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  #nameOf({ names }: SearchSource): string {
    return names[this.#texts.getCurrentLang() as 'en'] ?? names.en;
  }

  /** A source that fails does not hide the results of the others. */
  async #find(source: SearchSource, text: string) {
    const { path, display, view } = source;
    try {
      const query = queryText([
        ['type', 'list'],
        ['search', text],
        ['limit', MOST],
        ['skip', 1],
        ['enterprise.enterprise_id', this.#enterprise],
      ]);
      const { rows } = await this.#rest.read<ListReply<StoredRecord>>(`api/v1/${path}?${query}`, { fresh: true });
      return rows.map((row) => ({
        id: row._id,
        kind: this.#nameOf(source),
        name: [display]
          .flat()
          .map((path) => valueAt(row, path))
          .join(' '),
        address: view?.replace(':id', String(row._id)),
      }));
    } catch (error) {
      this.#logger.setLoggerError('GlobalSearchComponent', path, error);
      return [];
    }
  }
}
