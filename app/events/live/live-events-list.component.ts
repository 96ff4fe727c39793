import { Component, computed, DestroyRef, inject, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { timeLeft } from '../../../domain/events/live/live-event.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { KeptPage } from '../../core/navigation/route-reuse.ts';
import type { Kind } from '../../framework/kinds/kind.ts';
import { ListPageComponent } from '../../framework/lists/list-page.component.ts';
import { NextEvent } from './next-event.ts';

/** The list of tournament events, below a countdown to the next one. */
@Component({
  selector: 'app-live-events-list',
  imports: [ListPageComponent, TranslatePipe],
  providers: [NextEvent],
  template: `
    <app-list-page [kind]="kind()">
      @if (remaining(); as left) {
        <div role="timer" aria-labelledby="next-event">
          <h2 id="next-event">{{ 'NEW_VARIABLES.NEXT_EVENT_START_IN' | translate }}</h2>
          <p>
            <b>{{ left.days }}</b> {{ 'TIME_LEFT.DAYS' | translate: { count: left.days } }} <b>{{ left.hours }}</b>
            {{ 'TIME_LEFT.HOURS' | translate: { count: left.hours } }} <b>{{ left.minutes }}</b>
            {{ 'TIME_LEFT.MINUTES' | translate: { count: left.minutes } }} <b>{{ left.seconds }}</b>
            {{ 'NEW_VARIABLES.SEC' | translate }}
          </p>
        </div>
      }
    </app-list-page>
  `,
  styles: `
    div {
      margin-bottom: var(--gap);
      padding: 12px 16px;
      background: var(--surface-color);
      border: 1px solid var(--line-color);
      border-radius: var(--surface-radius);
      color: var(--muted-text-color);
      text-align: center;
    }
    h2,
    p {
      margin: 0;
      font-size: 0.875rem;
      font-weight: 400;
    }
    b {
      display: inline-block;
      min-width: 2.4ch;
      color: var(--accent-text-color);
      font-size: 1.5rem;
      font-variant-numeric: tabular-nums;
      line-height: 1.5;
      text-align: end;
    }
  `,
})
export class LiveEventsListComponent implements KeptPage {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly #next = inject(NextEvent);
  readonly #now = signal(new Date());
  #clock?: ReturnType<typeof setInterval>;
  protected readonly page = viewChild.required(ListPageComponent);
  protected readonly remaining = computed(() => {
    const deadline = this.#next.deadline();
    return deadline ? timeLeft(deadline, this.#now()) : undefined;
  });

  constructor() {
    this.#startClock();
    inject(DestroyRef).onDestroy(() => this.left());
  }

  entered(): void {
    this.#startClock();
    this.page().entered();
  }
  renew(): Promise<void> | undefined {
    return this.page().renew();
  }
  left(): void {
    clearInterval(this.#clock);
  }

  #startClock(): void {
    this.left();
    this.#now.set(new Date());
    this.#clock = setInterval(() => {
      const deadline = this.#next.deadline();
      this.#now.set(new Date());
      if (!deadline || new Date(deadline) > this.#now()) return;
      this.#next.deadline.set(undefined);
      this.#next.started.next();
    }, 1000);
  }
}
