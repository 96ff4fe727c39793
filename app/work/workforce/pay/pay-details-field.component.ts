/*
 * Shows the pay elements held in the bound field as rows of name and amount, with a button beside
 * them while the field isn't locked. A click checks the inputs named in CALCULATED_FROM, asks the
 * server through getPayDetails and writes the reply into the field, from which the rows then
 * follow. Inputs may change during the wait, so they are compared before and after it. A failure
 * leaves the field's value alone and appears as the form's error.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PayDetail, PayProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import { detailName } from '../../../../domain/work/workforce/pay/payslip-lines.ts';
import { amountText } from '../../../core/amounts.ts';
import { LoggerService } from '../../../core/logger.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { ButtonComponent } from '../../../framework/controls/button.component.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import type { FormStore } from '../../../framework/forms/form-store.ts';
import { AmountTableComponent } from './amount-table.component.ts';
import { CALCULATED_FROM, getPayDetails } from './pay-details.ts';

/** The amounts of a pay profile's elements, and the button that has them worked out. */
@Component({
  selector: 'app-pay-details-field',
  imports: [AmountTableComponent, ButtonComponent, TranslatePipe],
  template: `
    <h2>{{ field().label() | translate }}</h2>
    @if (!field().locked()) {
      <app-button
        label="WORK_RESOURCE_PAY_PROFILES.CALCULATE"
        icon="calculator"
        [primary]="false"
        [disabled]="isBusy()"
        (buttonOnClick)="calculate()"
      />
    }
    @if (rows().length) {
      <app-amount-table [rows]="rows()" />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      margin-block: 8px;
    }
    h2 {
      font-size: 1rem;
      font-weight: 600;
    }
    app-button {
      justify-self: start;
    }
  `,
})
export class PayDetailsFieldComponent extends BoundControl {
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);

  protected readonly isBusy = signal(false);
  /**
   * A missing value and a zero both show as a bare '0', without going through amountText.
   */
  protected readonly rows = computed(() =>
    ((this.field().value() ?? []) as PayDetail[]).map((detail) => ({
      name: detailName(detail),
      amount: detail.value ? amountText(detail.value) : '0',
    })),
  );

  protected async calculate(): Promise<void> {
    const form = this.field().form() as unknown as FormStore<PayProfile>;
    form.error.set('');
    // An input that doesn't pass ends the click here, before isBusy is set, so there is nothing to
    // undo.
    if (!form.checkOnly(CALCULATED_FROM)) return;
    // The text stands for the inputs at one moment. If the cost is 500 when asking and 600 when
    // the reply comes, the two texts differ and the reply is dropped.
    const grounds = () => JSON.stringify(CALCULATED_FROM.map((name) => form.get(name)));
    const askedFor = grounds();
    this.isBusy.set(true);
    try {
      const asking = form.follow(getPayDetails);
      form.waitFor(asking);
      const details = await asking;
      if (grounds() === askedFor) this.field().change(details);
    } catch (error) {
      this.#logger.setLoggerError('PayDetailsFieldComponent', 'getPayDetails', error);
      form.error.set(this.#refusals.explain(error));
    } finally {
      // This runs after a failure too, else the button would stay disabled.
      this.isBusy.set(false);
    }
  }
}
