import { Component, computed, effect, inject, input, output, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type ConfigOption, configOption } from '../../../domain/admin/config/config-option.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { bodyOf } from '../forms/form-body.ts';
import { FormLayoutComponent } from '../forms/form-layout.component.ts';
import { FormStore } from '../forms/form-store.ts';
import { FormComponent } from '../forms/form.component.ts';
import { FormFields } from '../kinds/form-fields.ts';
import { coreOf, optionWith, type SettingsSection, valuesOf } from './settings-values.ts';
import type { SettingsDeclaration } from './settings.ts';

/** Some settings to read, and their form for those who may change them. */
@Component({
  selector: 'app-settings-section',
  imports: [ButtonComponent, FormComponent, FormLayoutComponent, TranslatePipe],
  template: `
    @let title = section().title;
    @if (isEditing()) {
      <app-form [form]="form" [layout]="layout()" (submitted)="submit()" (cancelled)="show(false)">
        @if (title) {
          <h2 before>{{ title | translate }} - {{ 'COMMON_BUTTONS.BUTTON_EDIT' | translate }}</h2>
        }
      </app-form>
    } @else {
      <section class="card">
        @if (title) {
          <h2>{{ title | translate }}</h2>
        }
        <app-form-layout [form]="form" [layout]="layout()" />
        @if (mayEdit()) {
          <div class="actions">
            <app-button label="COMMON_BUTTONS.BUTTON_EDIT" icon="pen" (buttonOnClick)="show(true)" />
          </div>
        }
      </section>
    }
  `,
  styleUrl: '../views/record-page.scss',
})
export class SettingsSectionComponent {
  readonly settings = input.required<SettingsDeclaration>();
  readonly section = input.required<SettingsSection>();
  readonly option = input<ConfigOption>();
  readonly saved = output<ConfigOption>();
  readonly #collection = inject(Collections).of(configOption);
  readonly #fields = inject(FormFields);
  readonly #rights = inject(RightsService);

  protected readonly isEditing = signal(false);
  readonly #mode = computed(() => (this.isEditing() ? 'edit' : 'view'));
  readonly #values = computed(() => valuesOf(this.settings(), this.option()));
  protected readonly form: FormStore = new FormStore({}, () => ({ mode: this.#mode(), record: this.#values() }));
  protected readonly mayEdit = computed(() => this.#rights.can(this.settings().page, 'EDIT'));
  protected readonly layout = computed(() =>
    this.#fields.layout({ core: coreOf(this.settings()), fields: this.section().fields }, this.#mode()),
  );

  constructor() {
    // What is being typed here outlasts the save of another section.
    effect(() => {
      this.#values();
      untracked(() => this.isEditing() || this.show(false));
    });
  }

  protected show(isEditing: boolean): void {
    this.form.load(this.#values());
    this.isEditing.set(isEditing);
  }

  protected async submit(): Promise<void> {
    const { module, toast = 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT', saved, ...checks } = this.settings();
    await this.form.submit({
      ...checks,
      toast,
      send: () => this.#send(),
      announce: module,
      log: [module, 'updateRecord'],
      exit: (option) => {
        this.isEditing.set(false);
        this.saved.emit(option);
        return saved?.(valuesOf(this.settings(), option));
      },
    });
  }

  #send(): Promise<ConfigOption> {
    const [settings, option] = [this.settings(), this.option()];
    const { body, files } = bodyOf(this.form, this.layout(), coreOf(settings));
    const record = {
      enterprise: this.form.place().enterprise,
      ...optionWith(settings, option, { ...body, ...this.form.follow(settings.body) }),
    };
    return option ? this.#collection.update(option._id, record, files) : this.#collection.create(record, files);
  }
}
