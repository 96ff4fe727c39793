/*
 * Shows one section of an option and turns it into a form on demand. The option flows from the
 * input into a local copy, from there into merged values, and from these into the form; the mode
 * signal decides whether the same fields are laid out for reading or for editing. Saving merges
 * what this section sent into the whole option and either updates that option or creates it. The
 * option is then handed out through `saved`, while sections that are still being edited take over
 * new values without closing.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, inject, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import { type ConfigOption, configOption } from '../../../domain/admin/config/config-option.ts';
import { ConfigOptionsService } from '../../core/configuration/config-options-service.ts';
import { InterruptedInput } from '../../core/navigation/interrupted-input.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { bodyOf } from '../forms/form-body.ts';
import type { Mode } from '../forms/form-context.ts';
import { FormLayoutComponent } from '../forms/form-layout.component.ts';
import { FormStore } from '../forms/form-store.ts';
import type { Layout } from '../forms/layout.ts';
import { FormComponent } from '../forms/form.component.ts';
import { inputKey } from '../forms/typed-input.ts';
import { FormFields } from '../kinds/form-fields.ts';
import { coreOf, optionWith, type SettingsSection, valuesOf } from './settings-values.ts';
import type { SettingsDeclaration } from './settings.ts';

/** Some settings to read, and their form for those who may change them. */
@Component({
  selector: 'app-settings-section',
  imports: [ButtonComponent, FormComponent, FormLayoutComponent, NgTemplateOutlet, TranslatePipe],
  templateUrl: './settings-section.component.html',
  styleUrl: './settings-section.component.scss',
})
export class SettingsSectionComponent {
  readonly settings = input.required<SettingsDeclaration>();
  readonly section = input.required<SettingsSection>();
  readonly option = input<ConfigOption>();
  readonly startsOpen = input(true);
  readonly saved = output<ConfigOption>();
  readonly #collection = inject(Collections).of(configOption);
  readonly #options = inject(ConfigOptionsService);
  readonly #fields = inject(FormFields);
  readonly #rights = inject(RightsService);

  protected readonly isOpen = linkedSignal(this.startsOpen);
  protected readonly isEditing = signal(false);
  readonly #mode = computed(() => (this.isEditing() ? 'edit' : 'view'));
  /**
   * Follows the input, but can be set in between: `submit` puts a freshly read option here, and
   * the next change of the input replaces it.
   */
  readonly #stored = linkedSignal(this.option);
  readonly #values = computed(() => valuesOf(this.settings(), this.#stored()));
  protected readonly form: FormStore = new FormStore({}, () => ({
    mode: this.#mode(),
    record: this.#values(),
    kind: { core: coreOf(this.settings()), fields: this.section().fields },
  }));
  /**
   * Four conditions: the right EDIT, the declared `formRight` (EDIT again if there is none), the
   * core's own `changedBy`, which counts as true when absent, and at least one field that is not
   * just a block.
   */
  protected readonly mayEdit = computed(
    () =>
      this.#rights.can(this.settings().page, 'EDIT') &&
      this.#rights.can(this.settings().page, this.settings().formRight ?? 'EDIT') &&
      (this.settings().core?.changedBy?.(session) ?? true) &&
      Object.values(this.section().fields).some((entry) => !('block' in entry)),
  );
  protected readonly layout = computed(() => this.#layout(this.#mode()));

  constructor() {
    const interrupted = inject(InterruptedInput);
    // What is being typed here outlasts the save of another section.
    effect(() => {
      // The only tracked read: the effect runs when the values change, not when the mode or the
      // form's state does.
      const values = this.#values();
      untracked(() => {
        // Outside editing, the values are loaded anew, and the form opens by itself if interrupted
        // input is kept under the key of its edit layout. That layout is asked for by name,
        // because the current mode is still 'view'.
        if (!this.isEditing()) this.show(this.mayEdit() && !!interrupted.find(inputKey(this.#layout('edit'))));
        else if (!this.form.busy()) void this.form.renew(values);
      });
    });
  }

  protected show(isEditing: boolean): void {
    this.form.load(this.#values());
    this.isEditing.set(isEditing);
    // Editing opens the section, but leaving the form does not close it again.
    if (isEditing) this.isOpen.set(true);
  }
  #layout(mode: Mode): Layout {
    return this.#fields.layout({ core: coreOf(this.settings()), fields: this.section().fields }, mode);
  }

  protected async submit(): Promise<void> {
    // `module`, `toast` and `saved` are taken out, since they are passed on differently or used
    // here; the rest of the declaration goes to the form as it is.
    const { module, toast = 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT', saved, ...checks } = this.settings();
    await this.form.submit({
      ...checks,
      toast,
      send: () => this.#send(),
      renew: async () => {
        // The new option must be set before `#values` is read: the computed then merges it at
        // once, and the form gets the current state rather than the old one.
        this.#stored.set(await this.#read());
        return this.form.renew(this.#values());
      },
      announce: module,
      log: [module, 'updateRecord'],
      exit: (option) => {
        // The form is closed before the parent and the declaration's own `saved` hear of the
        // option. The latter gets the merged values, not the bare option.
        this.isEditing.set(false);
        this.saved.emit(option);
        return saved?.(valuesOf(this.settings(), option));
      },
    });
  }

  async #send(): Promise<ConfigOption> {
    const [settings, { enterprise }] = [this.settings(), this.form.place()];
    const { body, files } = bodyOf(this.form, this.layout(), coreOf(settings));
    // Values from the declaration's `body` are spread last and win over fields of the same name.
    const sent = { ...body, ...this.form.follow(settings.body) };
    // Without a known option the server is asked once more, so one that has been stored since is
    // updated and not created a second time.
    const option = this.#stored() ?? (await this.#read());
    const record = { enterprise, ...optionWith(settings, option, sent) };
    return option
      ? this.#collection.update(option._id, record, files, option.updatedAt)
      : this.#collection.createFirst(record, files);
  }

  /**
   * Gives undefined when there is no row yet. The last argument forces the read, as the page does
   * after an announced change.
   */
  async #read(): Promise<ConfigOption | undefined> {
    const { enterprise_id } = this.form.place().enterprise;
    return (await lastValueFrom(this.#options.getAll(this.settings().option, enterprise_id, true))).rows[0];
  }
}
