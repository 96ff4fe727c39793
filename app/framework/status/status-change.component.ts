/*
 * Builds a small form for one change of status and sends it as a patch of the record. The layout
 * depends on whether the kind declares reasons: either a required choice of reason or just a line
 * that shows the new status. Submitting may first run the kind's `prepare`, whose result is added
 * to the patch; then the form sends, announces and leaves. The component expects a kind with a
 * `status` declaration and reads it without a check.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import type { Direction } from '../actions/presets.ts';
import type { FormField } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import { FormComponent } from '../forms/form.component.ts';
import type { PageContext, StatusDeclaration } from '../kinds/kind.ts';

/** Switches a record with a status on or off, for a reason. */
@Component({
  selector: 'app-status-change',
  imports: [FormComponent],
  template: `
    <app-form
      [form]="form"
      [layout]="layout()"
      [submitLabel]="'COMMON_BUTTONS.BUTTON_' + direction()"
      [cancelLabel]="context().kind.status?.cancelLabel ?? 'COMMON_BUTTONS.BUTTON_CANCEL'"
      (submitted)="submit()"
      (cancelled)="leave()"
    />
  `,
})
export class StatusChangeComponent {
  readonly context = input.required<PageContext<StoredRecord>>();
  readonly direction = input.required<Direction>();
  readonly record = input.required<StoredRecord>();
  readonly #configuration = inject(ConfigurationService);
  readonly #collections = inject(Collections);
  readonly #navigation = inject(PageNavigation);
  readonly #refusals = inject(Refusals);

  protected readonly form = new FormStore();
  protected readonly layout = computed((): FormField[] => {
    const { reasons, pickFirst } = this.context().kind.status!;
    const direction = this.direction();
    // Without reasons there is nothing to enter, and the form serves as a confirmation.
    if (!reasons) {
      const text = () => (direction === 'ACTIVATE' ? 'RECORDS.ACTIVE' : 'LISTS.INACTIVE');
      return [{ name: '$status', label: 'RECORDS.NEW_STATUS', control: 'shown', view: { text } }];
    }
    return [
      {
        name: 'reason',
        label: `COMMON_FIELDS.REASON_${direction}`,
        control: 'select',
        required: true,
        // Each direction has its own list: with `reasons` 'X' and the direction 'ACTIVATE', the
        // options of 'X_ACTIVATE' are read.
        options: () => this.#configuration.lookupOptions(`${reasons}_${direction}`),
        store: 'whole',
        ...(pickFirst && { pick: 0 }),
      },
    ];
  });

  /**
   * Goes to the record's view if the kind has one, otherwise to the list, when there is no page to
   * return to.
   */
  protected leave(): Promise<void> {
    const { kind, pathTo } = this.context();
    return this.#navigation.returnOr(pathTo(kind.view ? 'view' : 'list', this.record()));
  }

  protected async submit(): Promise<void> {
    const { core, module, status, logAs } = this.context().kind;
    const { prepare, afterActivation } = status!;
    // `prepare` runs ahead of `form.submit`, so the form is checked here first; otherwise it would
    // run for a form that still lacks its reason.
    if (prepare && !this.form.check()) return;
    const more = prepare ? await this.#prepared(prepare) : {};
    // Undefined means that `prepare` failed and the form already shows why. A kind without
    // `prepare` gives an empty object, which is truthy and goes on.
    if (!more) return;
    await this.form.submit({
      send: () => this.#send(more),
      toast: `COMMON_TOAST_MESSAGES.${status!.toast ?? `TOAST_SUCCESS_${this.direction()}`}`,
      announce: module,
      log: [logAs ?? `${core.path}.status`, 'updateRecord'],
      // `afterActivation` counts only for the direction 'ACTIVATE'; every other case leaves like a
      // cancel.
      exit: () =>
        afterActivation && this.direction() === 'ACTIVATE'
          ? this.#navigation.redirectToUrl([afterActivation])
          : this.leave(),
    });
  }

  /**
   * Failures end here as a message in the form and do not reach `submit` as an exception.
   */
  async #prepared(prepare: NonNullable<StatusDeclaration['prepare']>): Promise<object | undefined> {
    try {
      return await this.form.follow(() => prepare(this.record(), this.direction()));
    } catch (failure) {
      this.form.error.set(this.#refusals.explain(failure));
      return undefined;
    }
  }

  async #send(more: object): Promise<unknown> {
    const { core, status } = this.context().kind;
    const wanted = this.direction() === 'ACTIVATE' ? 'ACTIVE' : 'INACTIVE';
    const statuses = await this.#configuration.lookupOptions(status!.statuses);
    // The whole name is compared, regardless of case: 'Active' matches 'ACTIVE', while 'Inactive'
    // does not, although it contains the word.
    const chosen = statuses.find(({ lookup_name }) => lookup_name.toUpperCase() === wanted);
    // Thrown inside `send`, before anything is patched, so no record is stored without a status.
    if (!chosen) throw new Error(`${status!.statuses} has no status ${wanted}`);
    // The reason's key carries the direction in lower case, for example `reason_activate`.
    const change = { status: chosen, [`reason_${this.direction().toLowerCase()}`]: this.form.get('reason') };
    // The kind's `body` may replace the change altogether; if it is absent or gives nothing, the
    // change goes out as built. What `prepare` returned is spread last and wins over equal names.
    return this.#collections.of(core).patch(this.record()._id, { ...(status!.body?.(change) ?? change), ...more });
  }
}
