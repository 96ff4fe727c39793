/*
 * Shows the placed widgets of one device type at a time and stores changes to them in the
 * dashboard's list. The selected tab picks a group out of the field's value, the table edits that
 * group's widgets, and take puts the result back as a new list, from which tabs, group and table
 * entries are derived again.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DashboardDeviceWidgets, DashboardWidget } from '../../../../domain/reports/dashboards/dashboard.ts';
import { groupFor } from '../../../../domain/reports/dashboards/device-groups.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import { LineTableComponent } from '../../../framework/lines/line-table.component.ts';
import { DeviceTabsComponent } from '../device-tabs.component.ts';
import { PlacedWidgetTable } from './placed-widget-table.ts';

/** The widgets of a dashboard: a tab and a table for each of its device types. */
@Component({
  selector: 'app-placed-widgets',
  imports: [DeviceTabsComponent, LineTableComponent, TranslatePipe],
  providers: [PlacedWidgetTable],
  template: `
    <app-device-tabs [types]="types()" [(current)]="printvalue" />
    @if (group(); as group) {
      <app-line-table
        [table]="table()"
        [form]="field().form()"
        [title]="field().label()"
        [entries]="group.widgets"
        [viewonly]="field().locked()"
        (entriesChange)="take($event)"
      />
      @if (!group.widgets.length && group !== groups()[0]) {
        <p>{{ 'DASHBOARDS.TAKES_FIRST' | translate }}</p>
      }
    } @else {
      <p>{{ 'DASHBOARDS.CHOOSE_DEVICE' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      grid-template-columns: minmax(0, 1fr);
    }
    p {
      margin: 0;
      color: var(--muted-text-color);
    }
  `,
})
export class PlacedWidgetsComponent extends BoundControl {
  readonly #tables = inject(PlacedWidgetTable);
  protected readonly groups = computed(() => (this.field().value() || []) as DashboardDeviceWidgets[]);
  protected readonly types = computed(() => this.groups().map(({ device_type }) => device_type));
  protected readonly printvalue = linkedSignal<DashboardDeviceWidgets[], string | undefined>({
    source: this.groups,
    // Every edit produces a new list and reruns this, so the earlier tab is kept as long as its
    // device type is still there. Otherwise the first group is taken, or undefined when there is
    // none.
    computation: (groups, before) => (groupFor(groups, before?.value) ?? groups[0])?.device_type.lookup_name,
  });
  protected readonly group = computed(() => groupFor(this.groups(), this.printvalue()));
  /**
   * The widgets are passed as a function, so the declaration is rebuilt when the place changes but
   * not on each edit or change of tab.
   */
  protected readonly table = computed(() =>
    this.#tables.of(this.field().form().place(), () => this.group()?.widgets ?? []),
  );

  protected take(widgets: readonly DashboardWidget[]): void {
    // Only the shown group, recognised by identity, is replaced.
    this.field().change(this.groups().map((one) => (one === this.group() ? { ...one, widgets } : one)));
  }
}
