/*
 * Shows a payslip's figures as one table of amounts for each section, with its total. The bound
 * value goes through payslipSections, and the result is turned into texts ready for the amount
 * tables. Nothing is edited here.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { payslipSections } from '../../../../domain/work/workforce/pay/payslip-lines.ts';
import type { PayrollDetail } from '../../../../domain/work/workforce/pay/work-payroll.ts';
import { amountText } from '../../../core/amounts.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import { AmountTableComponent } from './amount-table.component.ts';

/** What a payslip's net pay is made of. */
@Component({
  selector: 'app-payslip-figures',
  imports: [AmountTableComponent],
  template: `
    @for (section of sections(); track section.title) {
      <app-amount-table [nameHeader]="section.title" [rows]="section.rows" [total]="section.total" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 280px), 1fr));
      align-items: start;
      gap: var(--gap);
      margin-block: 8px;
    }
  `,
})
export class PayslipFiguresComponent extends BoundControl {
  readonly #texts = inject(TranslateService);

  /**
   * Each section's key, in capitals, makes the key of its title. A line that has a name of its own
   * shows it; another is named by the translation for its field.
   */
  protected readonly sections = computed(() => {
    const figures = this.field().value() as PayrollDetail | undefined;
    // Without a value there are no sections, and a section without lines is left out, along with
    // its total.
    return (figures ? Object.entries(payslipSections(figures)) : [])
      .filter(([, { lines }]) => lines.length)
      .map(([name, { lines, total }]) => ({
        title: `WORK_PAYSLIPS.${name.toUpperCase()}`,
        total: amountText(total),
        rows: lines.map((line) => ({
          name: 'name' in line ? line.name : (this.#texts.instant(`WORK_PAYSLIPS.${line.field}`) as string),
          amount: amountText(line.value),
        })),
      }));
  });
}
