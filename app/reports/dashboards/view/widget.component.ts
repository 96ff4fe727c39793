/*
 * Reads the result of one widget from the server and shows it, or says why it can't. The widget's
 * id, its parameters, the device and the enterprise make up the request, and a change in one of
 * them reads anew. The template tries the states in order: a result, a final refusal, another
 * failure with a button to retry, and else a placeholder. A timer reads again every minute unless
 * that would be of no use.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { interval } from 'rxjs';
import { EVENT_PARAMETER, type DashboardWidget } from '../../../../domain/reports/dashboards/dashboard.ts';
import { liveKindOf } from '../../../../domain/reports/dashboards/widget-markers.ts';
import { valueOf } from '../../../../domain/reports/parameter-values.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { DashboardService } from '../dashboard-service.ts';
import { LiveWidgetComponent } from '../live/live-widget.component.ts';
import { ResultWidgetComponent } from './result-widget.component.ts';

/** A dashboard may hang on a wall all day. */
const REFRESH_MS = 60_000;
/** By status: refusals that trying again would not change. */
const REASONS: Readonly<Record<number, string>> = { 403: 'DASHBOARDS.NO_ACCESS', 410: 'DASHBOARDS.SWITCHED_OFF' };
const THEME_COLOURS: Readonly<Record<string, string>> = {
  BLUE: '#2f6fde',
  BURGANDY: '#b0304f',
  CERULEAN: '#0b87b5',
  CHAMOISEE: '#a0785a',
  HUNTER_GREEN: '#3d8557',
  LIGHT_CYAN: '#1fa3b5',
  LIGHT_BROWN: '#c07a26',
  PURPLE_HEART: '#7a4bc4',
  VERDIGRIS: '#249a91',
};

/** One placed widget. It reads by itself, so that its failure leaves the others standing. */
@Component({
  selector: 'app-widget',
  imports: [LiveWidgetComponent, MatButtonModule, ResultWidgetComponent, TranslatePipe],
  template: `
    <h2 class="ellipsis" [title]="widget().widget_description ?? ''">{{ widget().widget_name }}</h2>
    @if (result(); as result) {
      @if (liveKind(); as kind) {
        <app-live-widget [kind]="kind" />
      } @else {
        <app-result-widget [result]="result" [name]="widget().widget_name" />
      }
    } @else if (reason(); as reason) {
      <p>{{ reason | translate }}</p>
    } @else if (reply.error()) {
      <p role="alert">
        {{ 'DASHBOARDS.FAILED' | translate }}
        <button matButton type="button" (click)="reply.reload()">{{ 'DASHBOARDS.RETRY' | translate }}</button>
      </p>
    } @else {
      <div class="waiting" aria-busy="true"></div>
    }
  `,
  styles: `
    :host {
      --widget-ink: color-mix(in srgb, var(--accent-color) 70%, var(--body-text-color));
      display: flex;
      flex-direction: column;
      gap: 4px;
      box-sizing: border-box;
      height: 100%;
      padding: 10px 14px;
      container-type: size;
    }
    h2 {
      flex: none;
      margin: 0;
      font-size: 0.875rem;
      font-weight: 600;
    }
    p {
      margin: 0;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    .waiting {
      flex: 1;
      border-radius: var(--radius-small);
      background: var(--quiet-color);
    }
  `,
  host: { '[style.--accent-color]': 'colour()' },
})
export class WidgetComponent {
  readonly widget = input.required<DashboardWidget>();
  /** The device key, such as "bigscreen". */
  readonly device = input.required<string>();
  readonly enterpriseId = input.required<number>();
  /** Takes the place of the value that the event parameter was placed with. */
  readonly eventId = input<number>();
  readonly #dashboards = inject(DashboardService);

  /**
   * A move makes a new widget object but leaves this id and the parameter text equal, so it causes
   * no new request.
   */
  readonly #id = computed(() => this.widget().widget_id);
  readonly #parameters = computed(() => {
    // A parameter without a value is sent as empty: `a` with 7 and `b` with none give "a=7&b=".
    const values = (this.widget().widget_params ?? []).map((one) => [one.parameter_name, String(valueOf(one) ?? '')]);
    const text = new URLSearchParams(values);
    // `set` replaces the placed value, or adds the parameter if the widget has none; an id of 0
    // counts as no event.
    if (this.eventId()) text.set(EVENT_PARAMETER, String(this.eventId()));
    return text.toString();
  });
  protected readonly reply = resource({
    params: () => [this.#id(), this.#parameters(), this.device(), this.enterpriseId()] as const,
    // Refusals are texts, which a resource would wrap.
    loader: ({ params }) =>
      this.#dashboards.getWidgetResponse(...params).catch((failure: unknown) => {
        // The status travels as `cause`, where `reason` finds it; without it a final refusal would
        // look like a failure worth retrying.
        throw new Error('The widget was not read', { cause: parseApiError(failure).status });
      }),
  });
  /**
   * While `reload` is under way the old reply stays, so the widget isn't blanked every minute.
   */
  protected readonly result = computed(() => (this.reply.hasValue() ? this.reply.value()[0] : undefined));
  protected readonly liveKind = computed(() => liveKindOf(this.result()?.widget_html));
  /**
   * Undefined for a status other than 403 and 410, or for none, and then the button to retry
   * appears.
   */
  protected readonly reason = computed(() => REASONS[Number(this.reply.error()?.cause)]);
  /**
   * A theme without an entry leaves `--accent-color` unset here, so the inherited one applies.
   */
  protected readonly colour = computed(() => THEME_COLOURS[this.result()?.widget_theme ?? '']);

  constructor() {
    // Skips hidden pages, live widgets, which aren't given the result, and final refusals. Other
    // failures are read again, so a widget can recover by itself. `takeUntilDestroyed` without an
    // argument needs the injection context of the constructor.
    interval(REFRESH_MS)
      .pipe(takeUntilDestroyed())
      .subscribe(() => document.hidden || this.liveKind() || this.reason() || this.reply.reload());
  }
}
