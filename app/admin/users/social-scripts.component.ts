/*
 * Shows a tab for each social medium configured for an enterprise, with a text area for the
 * script. The embedding form hands over the stored scripts through `load` and then works with
 * `check`, `value` and `clear`. The scripts live in this block's own `FormStore`, while the tabs
 * follow from the media that are looked up separately.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { LONGEST_SCRIPT } from '../../../domain/admin/users/user-profile.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import type { BlockContext, EmbeddedBlock } from '../../framework/forms/embedded-block.ts';
import { FormFieldComponent } from '../../framework/forms/form-field.component.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { FormStore } from '../../framework/forms/form-store.ts';

type Scripts = Readonly<Record<string, unknown>>;

/** A person's embed script for each social medium, one tab each. */
@Component({
  selector: 'app-user-social-scripts',
  imports: [FormFieldComponent, MatTabsModule],
  template: `
    <mat-tab-group mat-stretch-tabs="false" animationDuration="0">
      @for (tab of tabs(); track tab.field.name) {
        <mat-tab [label]="tab.name"><app-form-field [field]="tab.field" [form]="form" /></mat-tab>
      }
    </mat-tab-group>
  `,
  styles: `
    :host {
      min-width: 0;
    }
    app-form-field {
      display: block;
      padding-top: 16px;
    }
  `,
})
export class SocialScriptsComponent implements EmbeddedBlock<Scripts> {
  readonly #configuration = inject(ConfigurationService);
  readonly #media = signal<readonly { NAME: string; lookup_name: string }[]>([]);
  protected readonly form = new FormStore();
  /**
   * `lookup_name` is the key of a script in the form, and so in `value()`; `NAME` serves only as
   * the tab's label.
   */
  protected readonly tabs = computed(() =>
    this.#media().map(({ NAME, lookup_name: name }) => {
      const field: FormField = { name, label: 'GENERAL_SETTINGS.SCRIPT', control: 'textarea', max: LONGEST_SCRIPT };
      return { name: NAME, field };
    }),
  );

  load(scripts: Scripts | undefined, { enterpriseId }: BlockContext): void {
    // Spreading `undefined` gives an empty object, so a person without scripts starts with an
    // empty form.
    this.form.load({ ...scripts });
    // Nothing waits for the media: until they arrive there are no tabs and `isEmpty()` is true.
    void this.#configuration.lookupOptions('SOCIAL_MEDIAS', '', enterpriseId).then((media) => this.#media.set(media));
  }
  check(): boolean {
    return this.form.check();
  }
  value(): Scripts {
    return this.form.values();
  }
  clear(): void {
    this.form.load({});
  }
  /**
   * `undefined` means that `tellOthers` came back with nothing; missing stored scripts are passed
   * as an empty object.
   */
  othersTexts(stored: Scripts | undefined, at: readonly string[]): string | undefined {
    return this.form.tellOthers({ ...stored }, at).length ? '' : undefined;
  }
  /**
   * Counts media, not scripts: three media without any script still make the block non-empty.
   */
  isEmpty(): boolean {
    return !this.tabs().length;
  }
}
