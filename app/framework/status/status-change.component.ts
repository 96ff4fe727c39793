import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { FormFieldComponent } from '../forms/form-field.component.ts';
import type { FormField } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import type { Kind } from '../kinds/kind.ts';
import { pathOf } from '../kinds/record-routes.ts';

type WithStatus = StoredRecord & { status?: LookupRef };

/** Switches a record with a status on or off, for a reason. */
@Component({
  selector: 'app-status-change',
  imports: [ButtonComponent, FormFieldComponent, TranslatePipe],
  template: `
    <form class="card" (submit)="$event.preventDefault(); submit()" novalidate>
      <app-form-field [field]="reason()" [form]="form" />
      @if (error()) {
        <p class="fault" role="alert">{{ error() | translate }}</p>
      }
      <div class="actions">
        <app-button [label]="'COMMON_BUTTONS.BUTTON_' + verb()" [disabled]="isSending()" (buttonOnClick)="submit()" />
        <app-button label="COMMON_BUTTONS.BUTTON_CANCEL" [primary]="false" (buttonOnClick)="leave()" />
      </div>
    </form>
  `,
  styleUrl: '../views/record-page.scss',
})
export class StatusChangeComponent {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly record = input.required<StoredRecord>();
  readonly #configuration = inject(ConfigurationService);
  readonly #collections = inject(Collections);
  readonly #navigation = inject(PageNavigation);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);

  protected readonly form = new FormStore();
  protected readonly isSending = signal(false);
  protected readonly error = signal('');
  /** Whoever is inactive can only be activated, and the other way round. */
  protected readonly verb = computed(() => ((this.record() as WithStatus).status?.lookup_name === 'INACTIVE' ? 'ACTIVATE' : 'INACTIVATE'));
  protected readonly reason = computed((): FormField => {
    const { reasons, pickFirst } = this.kind().status!;
    const verb = this.verb();
    return {
      name: 'reason',
      label: `COMMON_FIELDS.REASON_${verb}`,
      control: 'select',
      required: true,
      options: () => this.#configuration.lookupOptions(`${reasons}_${verb}`),
      store: 'whole',
      ...(pickFirst && { pick: 0 }),
    };
  });

  protected leave(): Promise<void> {
    return this.#navigation.returnOr(pathOf(this.kind(), 'view', this.record()._id));
  }

  protected async submit(): Promise<void> {
    if (this.isSending() || !this.form.check()) return;
    this.isSending.set(true);
    const { core, module, status } = this.kind();
    const verb = this.verb();
    try {
      const statuses = await this.#configuration.lookupOptions(status!.statuses);
      const chosen = statuses.find(({ lookup_name }) => lookup_name === (verb === 'ACTIVATE' ? 'ACTIVE' : 'INACTIVE'));
      if (!chosen) throw new Error(`${status!.statuses} has no such status`);
      await this.#collections.of(core).patch(this.record()._id, { status: chosen, [`reason_${verb.toLowerCase()}`]: this.form.get('reason') });
      this.#notices.displaytoastMessage(`COMMON_TOAST_MESSAGES.${status!.toast ?? `TOAST_SUCCESS_${verb}`}`);
      this.#kept.clearModuleRouteCache(module);
      this.#navigation.changeEvent(module);
      await this.leave();
    } catch (error) {
      this.#logger.setLoggerError(`${core.path}.status`, 'updateRecord', error);
      this.error.set(this.#refusals.explain(error));
    } finally {
      this.isSending.set(false);
    }
  }
}
