/*
 * Shows the query guide in a dialog, from an HTML file fetched in the current language when the
 * dialog is created. The content stays empty while the file is loading, and a message appears
 * below it if loading fails. Style encapsulation is off because elements inserted through
 * innerHTML don't get the attributes that scoped styles match on; the rules are nested under the
 * component's own tag instead, to keep them from reaching other pages.
 */
import { HttpClient } from '@angular/common/http';
import { Component, inject, resource, ViewEncapsulation } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';

/** The guide to the query language, to be read beside a query that is being written. */
@Component({
  selector: 'app-query-guide',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  encapsulation: ViewEncapsulation.None,
  template: `
    <h2 mat-dialog-title>{{ 'REPORTS.QUERY_GUIDE' | translate }}</h2>
    <mat-dialog-content [innerHTML]="guide.hasValue() ? guide.value() : ''" />
    @if (guide.error()) {
      <p role="alert">{{ 'REPORTS.QUERY_GUIDE_FAILED' | translate }}</p>
    }
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close cdkFocusInitial>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    app-query-guide {
      h2:not([mat-dialog-title]) {
        margin: 24px 0 8px;
        font-size: 1rem;
      }
      p,
      li,
      td,
      th {
        font-size: 0.875rem;
      }
      > p {
        padding-inline: 24px;
      }
      p {
        margin-block: 8px;
      }
      table {
        display: block;
        overflow-x: auto;
        border-collapse: collapse;
      }
      th,
      td {
        padding: 6px 12px 6px 0;
        border-bottom: 1px solid var(--line-color);
        text-align: start;
        vertical-align: top;
      }
      pre,
      code {
        font:
          0.8125rem / 1.5 ui-monospace,
          Menlo,
          Consolas,
          monospace;
      }
      pre {
        padding: 12px;
        border-radius: var(--radius-small);
        background: var(--quiet-color);
        white-space: pre-wrap;
        overflow-wrap: anywhere;
      }
    }
  `,
})
export class QueryGuideComponent {
  readonly #http = inject(HttpClient);
  /**
   * Worked out once per dialog: with "en" it is assets/guides/queries.en.html. A language chosen
   * later takes effect when the guide is next opened.
   */
  readonly #address = `assets/guides/queries.${inject(TranslateService).getCurrentLang()}.html`;
  protected readonly guide = resource({
    // HttpClient parses replies as JSON by default, which would fail on HTML.
    loader: () => firstValueFrom(this.#http.get(this.#address, { responseType: 'text' })),
  });
}
