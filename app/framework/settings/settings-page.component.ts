import { Component, computed, DestroyRef, inject, input, linkedSignal, type OnInit, resource, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import { type ConfigOption, configOption } from '../../../domain/config/config-option.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { Analytics } from '../../core/analytics.ts';
import { ConfigOptionsService } from '../../core/configuration/config-options-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { FormFieldComponent } from '../forms/form-field.component.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import { FieldTexts } from '../views/field-texts.ts';
import type { SettingsDeclaration } from './settings.ts';

/** Shows the settings of an enterprise, and lets those who may do so change them. */
@Component({
  selector: 'app-settings-page',
  imports: [ButtonComponent, FormFieldComponent, PageheaderComponent, TranslatePipe],
  templateUrl: './settings-page.component.html',
  styleUrl: '../views/record-page.scss',
})
export class SettingsPageComponent implements OnInit {
  readonly settings = input.required<SettingsDeclaration>();
  readonly #options = inject(ConfigOptionsService);
  readonly #collection = inject(Collections).of(configOption);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();
  readonly #rights = inject(RightsService);
  readonly #texts = inject(FieldTexts);
  readonly #navigation = inject(PageNavigation);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #analytics = inject(Analytics);
  readonly #logger = inject(LoggerService);
  readonly #destroyed = inject(DestroyRef);
  #force = false;

  protected readonly form = new FormStore();
  protected readonly isEditing = signal(false);
  protected readonly isSubmitButtonDisabled = signal(false);
  protected readonly error = linkedSignal({ source: this.form.values, computation: () => '' });
  protected readonly titles = computed(() => [{ key: 'COMMON_FIELDS.ALL' }, { key: this.settings().title }]);
  protected readonly mayEdit = computed(() => this.#rights.can(this.settings().page, 'EDIT'));
  protected readonly option = resource({
    params: () => this.settings().option,
    loader: async ({ params: name }): Promise<ConfigOption | null> => {
      try {
        const { rows } = await lastValueFrom(this.#options.getAll(name, this.#enterprise.enterprise_id, this.#force));
        this.#force = false;
        return rows[0] ?? null;
      } catch (error) {
        this.#logger.setLoggerError(this.settings().module, 'getAll', error);
        throw new Error(String(error));
      }
    },
  });
  readonly #stored = computed(() => ((this.option.hasValue() && this.option.value()?.configoption_json) || {}) as Values);
  protected readonly fields = computed((): FormField[] => Object.entries(this.settings().fields).map(([name, field]) => ({ name, ...field })));
  protected readonly shown = computed(() =>
    Object.entries(this.settings().fields).map(([name, { label, view }]) => ({ name, label, ...this.#texts.ofValue(valueAt(this.#stored(), name), view?.format) })),
  );

  ngOnInit(): void {
    const { module, track } = this.settings();
    if (track) this.#analytics.trackView(track);
    this.#navigation.currentEvent.pipe(takeUntilDestroyed(this.#destroyed)).subscribe((changed) => {
      if (changed === module) this.#force = true;
    });
  }

  protected edit(): void {
    this.form.load(this.#stored());
    this.isEditing.set(true);
  }

  /** Writes all settings back: those that the page does not show stay as they are. */
  protected async submit(): Promise<void> {
    if (this.isSubmitButtonDisabled() || !this.form.check()) return;
    this.isSubmitButtonDisabled.set(true);
    const { option: configoption_name, module } = this.settings();
    const record = { enterprise: this.#enterprise, configoption_name, description: configoption_name, configoption_json: structuredClone(this.form.values()) };
    try {
      const id = this.option.value()?._id;
      await (id === undefined ? this.#collection.create(record) : this.#collection.update(id, record));
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT');
      this.#navigation.changeEvent(module);
      this.isEditing.set(false);
      this.option.reload();
    } catch (error) {
      this.#logger.setLoggerError(module, 'updateRecord', error);
      this.error.set(this.#refusals.explain(error));
    } finally {
      this.isSubmitButtonDisabled.set(false);
    }
  }
}
