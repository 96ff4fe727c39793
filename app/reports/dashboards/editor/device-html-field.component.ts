/*
 * Edits a list that holds one HTML text per device type, showing one entry at a time. The field's
 * value is the source: the chosen tab picks an entry, an effect copies its HTML into a small inner
 * form, and the editor works on that form. Edits go the other way, through the inner field's
 * change handler into #store, which hands the outer field a new list. A second effect compares the
 * list with the device types looked up for the enterprise and adds entries for those it lacks.
 */
import { Component, computed, effect, inject, linkedSignal, resource, untracked } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { groupFor, withGroupsFor } from '../../../../domain/reports/dashboards/device-groups.ts';
import type { WidgetDeviceHtml } from '../../../../domain/reports/dashboards/widget-definition.ts';
import { EMPTY_FRAME, LIVE_MARKERS, RESULT_MARKERS } from '../../../../domain/reports/dashboards/widget-markers.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { DropdownSingleselectComponent } from '../../../framework/controls/dropdown-singleselect.component.ts';
import { RichTextFieldComponent } from '../../../framework/controls/rich-text-field.component.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import { FieldState } from '../../../framework/forms/field-state.ts';
import type { FormField } from '../../../framework/forms/form-field.ts';
import { FormStore } from '../../../framework/forms/form-store.ts';
import { MARKUP_EDITOR } from '../../markup-editor.ts';
import { DeviceTabsComponent } from '../device-tabs.component.ts';

/** A widget's HTML, one device type at a time. */
@Component({
  selector: 'app-device-html-field',
  imports: [DeviceTabsComponent, DropdownSingleselectComponent, RichTextFieldComponent, TranslatePipe],
  template: `
    <div class="choices">
      <app-device-tabs [types]="types()" [(current)]="device" />
      @if (!field().locked()) {
        <app-dropdown-singleselect
          label="DASHBOARDS.BUILT_IN"
          [options]="markers"
          [defaultValue]="marker()"
          (valueChange)="take($event.value)"
        />
      }
    </div>
    <!-- A new editor for each device type, so that undoing stays within it. -->
    @for (shown of device() ? [device()] : []; track shown) {
      <app-rich-text-field
        source
        [field]="html"
        [height]="editor.height"
        [placeholder]="editor.placeholder"
        [without]="editor.without"
      />
    }
    @if (!field().locked()) {
      <p>{{ 'DASHBOARDS.WIDGET_HELP' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
      grid-template-columns: minmax(0, 1fr);
      margin-block: 12px;
    }
    .choices {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      justify-content: space-between;
      gap: 12px;
    }
    app-dropdown-singleselect {
      flex: 0 1 320px;
    }
    p {
      margin: 0;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
})
export class DeviceHtmlFieldComponent extends BoundControl {
  readonly #configuration = inject(ConfigurationService);
  readonly #texts = inject(TranslateService);
  readonly #form = computed(() => this.field().form());
  readonly #groups = computed(() => (this.field().value() || []) as WidgetDeviceHtml[]);
  /**
   * The enterprise id is the parameter, so the device types are looked up again when the form
   * moves to another enterprise.
   */
  readonly #codes = resource({
    params: () => this.#form().place().enterprise.enterprise_id,
    loader: ({ params }) => this.#configuration.lookupOptions('WIDGET_TYPES', '', params),
  });

  protected readonly editor = MARKUP_EDITOR;
  /**
   * The marker text itself serves as the option's ID, so the value picked in the dropdown can be
   * written straight into the HTML.
   */
  protected readonly markers = Object.entries({ ...RESULT_MARKERS, frame: EMPTY_FRAME, ...LIVE_MARKERS }).map(
    ([kind, ID]) => ({
      ID,
      NAME: this.#texts.instant(`DASHBOARDS.KINDS.${kind}`) as string,
    }),
  );
  protected readonly types = computed(() => this.#groups().map(({ device_type }) => device_type));
  readonly #first = computed(() => this.types()[0]?.lookup_name);
  /**
   * Goes back to the first tab only when the name of the first device type changes. #first yields
   * a plain string, so an edit that rebuilds the list leaves the user's tab alone.
   */
  protected readonly device = linkedSignal(this.#first);
  readonly #group = computed(() => groupFor(this.#groups(), this.device()));
  /** The editor's own form, which holds the HTML of the chosen device type. */
  readonly #shown = new FormStore();
  protected readonly html = new FieldState(
    computed((): FormField => ({
      name: 'html',
      label: this.field().label(),
      control: 'richtext',
      locked: this.field().locked(),
      // Runs on edits of the inner form and carries the text out to the list; a missing value is
      // stored as an empty text.
      changed: ({ values }) => void this.#store(String(values['html'] ?? '')),
    })),
    computed(() => this.#shown),
  );
  /**
   * Matches only when the HTML is exactly one marker. With a single character typed beside it,
   * nothing is found and the dropdown falls back to ''.
   */
  protected readonly marker = computed(() => this.markers.find(({ ID }) => ID === this.html.value())?.ID ?? '');

  constructor() {
    super();
    effect(() => {
      const html = this.#group()?.widget_html ?? '';
      // Untracked, so that only the chosen entry triggers this copy and not whatever the inner
      // form reads while it is set.
      untracked(() => this.#shown.set('html', html));
    });
    // A device type that is newer than the definition starts empty.
    effect(() => {
      // value() throws once a resource has failed, so hasValue() is asked first. While loading or
      // after a failure no types are offered.
      const groups = withGroupsFor(this.#groups(), this.#codes.hasValue() ? this.#codes.value() : [], {
        widget_html: '',
      });
      // The write changes #groups and so reruns this effect. Writing only a longer list lets it
      // come to rest.
      if (groups.length > this.#groups().length) untracked(() => this.#form().set('widget_html', groups));
    });
  }

  protected take(marker: unknown): void {
    // A chosen marker replaces the whole HTML. The empty choice is ignored, so it does not wipe
    // what was written.
    if (marker) this.html.change(marker);
  }

  #store(widget_html: string): void {
    // The entry is found by identity, so groupFor must return the object from the list and not a
    // copy. Other entries keep their identity.
    this.field().change(this.#groups().map((one) => (one === this.#group() ? { ...one, widget_html } : one)));
  }
}
