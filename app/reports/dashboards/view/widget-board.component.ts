/*
 * Draws the widgets of one layout on the grid, in a frame that suits the device, or a note when
 * there are none. `device` decides the number of columns and, through `key`, the CSS class and the
 * device that each widget is read for. Moves are only passed on: nothing is kept here, and the
 * parent has to hand the new places back in through `widgets`.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DashboardWidget } from '../../../../domain/reports/dashboards/dashboard.ts';
import { deviceKey } from '../../../../domain/reports/dashboards/device-groups.ts';
import { WidgetGridComponent } from '../../../framework/widget-grid/widget-grid.component.ts';
import { WidgetComponent } from './widget.component.ts';

/**
 * Looked up by the exact `lookup_name`: MOBILE has 3 columns, TAB 6, and a type not listed falls
 * back to the 10 of `WIDE_COLUMNS`.
 */
const COLUMNS: Readonly<Record<string, number>> = { MOBILE: 3, TAB: 6 };
const WIDE_COLUMNS = 10;

/** The widgets of one device type in that device's frame. The page provides `LiveBoard`. */
@Component({
  selector: 'app-widget-board',
  imports: [TranslatePipe, WidgetComponent, WidgetGridComponent],
  template: `
    @if (items().length) {
      <app-widget-grid
        [class]="key()"
        [items]="items()"
        [columns]="columns()"
        [editable]="editable()"
        (itemChange)="itemChange.emit($event)"
      >
        <ng-template let-item>
          <app-widget [widget]="item" [device]="key()" [enterpriseId]="enterpriseId()" />
        </ng-template>
      </app-widget-grid>
    } @else {
      <p>{{ 'DASHBOARDS.NO_WIDGETS' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      padding: 48px 16px;
      color: var(--muted-text-color);
      text-align: center;
    }
    app-widget-grid {
      margin-inline: auto;
    }
    .web {
      max-width: 1100px;
    }
    .tab {
      max-width: 660px;
    }
    @media (min-width: 768px) {
      .mobile {
        max-width: 330px;
      }
      .mobile,
      .tab {
        box-sizing: content-box;
        padding: 12px 8px;
        border: 8px solid var(--muted-text-color);
        border-radius: 24px;
      }
    }
  `,
  host: { class: 'device-view' },
})
export class WidgetBoardComponent {
  readonly widgets = input.required<readonly DashboardWidget[]>();
  /** The device type's `lookup_name`. */
  readonly device = input.required<string>();
  readonly enterpriseId = input.required<number>();
  readonly editable = input(false);
  readonly itemChange = output<DashboardWidget>();

  protected readonly key = computed(() => deviceKey(this.device()));
  protected readonly columns = computed(() => COLUMNS[this.device()] ?? WIDE_COLUMNS);
  /**
   * Disabled widgets are left out, and if all are, the note appears. Each item is a copy with
   * `key` and `name` added, so a receiver of `itemChange` has to find its widget by `widget_id`
   * and not by comparing objects.
   */
  protected readonly items = computed(() =>
    this.widgets()
      .filter(({ widget_enabled }) => widget_enabled)
      .map((one) => ({ ...one, key: one.widget_id, name: one.widget_name })),
  );
}
