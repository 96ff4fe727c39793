import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { ButtonComponent } from '../controls/button.component.ts';

/** Stands in for a record that could not be read. Trying again is offered only where it can help. */
@Component({
  selector: 'app-record-unread',
  imports: [ButtonComponent, TranslatePipe],
  template: `
    <div class="card" role="alert">
      <p>{{ (isMissing() ? 'RECORDS.MISSING' : 'RECORDS.FAILED') | translate }}</p>
      <div class="actions">
        @if (!isMissing()) {
          <app-button label="LISTS.TRY_AGAIN" (buttonOnClick)="retried.emit()" />
        }
        <app-button
          [label]="list() === '/' ? 'PAGE_HEADER.BACK' : 'RECORDS.TO_LIST'"
          [primary]="isMissing()"
          (buttonOnClick)="leave()"
        />
      </div>
    </div>
  `,
  styleUrl: './record-page.scss',
})
export class RecordUnreadComponent {
  readonly failure = input.required<Error | undefined>();
  /** The list's address; "/" where only the record could have told its parent. */
  readonly list = input.required<string>();
  readonly retried = output<void>();
  readonly #navigation = inject(PageNavigation);

  protected readonly isMissing = computed(() => [403, 404].includes(parseApiError(this.failure()).status));

  protected leave(): Promise<void> {
    return this.list() === '/' ? this.#navigation.returnOr('/') : this.#navigation.redirectToUrl([this.list()]);
  }
}
