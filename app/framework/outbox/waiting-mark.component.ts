import { Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { Outbox, type Waiting } from '../../core/outbox/outbox.ts';
import { Refusals } from '../../core/rest/refusals.ts';

/** Says why something has not been sent yet; after a refusal it offers to try again or to discard it. */
@Component({
  selector: 'app-waiting-mark',
  imports: [MatButtonModule, TranslatePipe],
  host: { role: 'status', '[class.refused]': 'isRefused()' },
  template: `
    <span>
      <i class="fas" [class]="isRefused() ? 'fa-circle-exclamation' : 'fa-clock'" aria-hidden="true"></i>
      {{ text() | translate: { reason: reason() | translate } }}
    </span>
    @if (isRefused()) {
      <button matButton type="button" (click)="outbox.retry(entry().id)">{{ 'OUTBOX.RETRY' | translate }}</button>
      <button matButton type="button" (click)="outbox.discard(entry().id)">{{ 'OUTBOX.DISCARD' | translate }}</button>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 4px;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    :host(.refused) {
      color: var(--danger-color);
    }
  `,
})
export class WaitingMarkComponent {
  readonly entry = input.required<Pick<Waiting, 'id' | 'state' | 'failure'>>();
  /** Why it was refused, where the page words that itself. */
  readonly why = input<string>();
  protected readonly outbox = inject(Outbox);
  readonly #refusals = inject(Refusals);

  protected readonly isRefused = computed(() => this.entry().state === 'refused');
  protected readonly reason = computed(() => {
    const { failure } = this.entry();
    return failure === undefined ? '' : (this.why() ?? this.#refusals.reason(failure));
  });
  protected readonly text = computed(() => {
    if (this.isRefused()) return 'OUTBOX.REFUSED';
    if (!this.outbox.online()) return 'OUTBOX.OFFLINE';
    return this.entry().state === 'sending' ? 'OUTBOX.SENDING' : 'OUTBOX.WAITING';
  });
}
