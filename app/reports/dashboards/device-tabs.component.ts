/*
 * Lets one device type be chosen from a strip of toggles. The choice is bound both ways to
 * `current`, so a click reaches the parent and a value from the parent selects its toggle. Without
 * types nothing is rendered.
 */
import { Component, inject, input, model } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import type { LookupRef } from '../../../domain/records/references.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';

/** One toggle for each device type. */
@Component({
  selector: 'app-device-tabs',
  imports: [MatButtonToggleModule, TranslatePipe],
  template: `
    @if (types().length) {
      <mat-button-toggle-group
        hideSingleSelectionIndicator
        [attr.aria-label]="'COMMON_FIELDS.DEVICE_TYPE' | translate"
        [(value)]="current"
      >
        @for (type of types(); track type.lookup_name) {
          <mat-button-toggle [value]="type.lookup_name" [title]="type.lookup_name">
            {{ names.lookupLanguageTranslations(type.lookup_id) || type.lookup_name }}
          </mat-button-toggle>
        }
      </mat-button-toggle-group>
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: 100%;
      overflow-x: auto;
    }
  `,
  host: { class: 'strip' },
})
export class DeviceTabsComponent {
  /**
   * The toggles are tracked and chosen by `lookup_name`, so names must not repeat within the list.
   */
  readonly types = input.required<readonly LookupRef[]>();
  /** The type's `lookup_name`. */
  readonly current = model<string>();
  /**
   * Translates the labels; where it gives nothing, the template shows the `lookup_name` itself.
   */
  protected readonly names = inject(LookupNames);
}
