import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export interface AmountRow {
  readonly name: string;
  readonly amount: string;
}

/** Named amounts, one below the other. */
@Component({
  selector: 'app-amount-table',
  imports: [TranslatePipe],
  template: `
    <table>
      <thead>
        <tr>
          <th scope="col">{{ nameHeader() | translate }}</th>
          <th scope="col">{{ 'WORK_RESOURCE_PAY_PROFILES.VALUE' | translate }}</th>
        </tr>
      </thead>
      <tbody>
        @for (row of rows(); track $index) {
          <tr>
            <th scope="row">{{ row.name }}</th>
            <td>{{ row.amount }}</td>
          </tr>
        }
      </tbody>
      @if (total()) {
        <tfoot>
          <tr>
            <th scope="row">{{ 'LINES.TOTAL' | translate }}</th>
            <td>{{ total() }}</td>
          </tr>
        </tfoot>
      }
    </table>
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
      max-width: 560px;
      border: 1px solid var(--line-color);
      border-radius: var(--radius);
    }
    table {
      width: 100%;
      border-spacing: 0;
      font-size: 0.875rem;
      font-variant-numeric: tabular-nums;
    }
    tr > * {
      padding: 8px 12px;
      font-weight: inherit;
      text-align: start;
    }
    tr > :last-child {
      text-align: end;
      white-space: nowrap;
    }
    thead {
      background: var(--table-header-bg-color);
      color: var(--table-header-text-color);
    }
    thead,
    tfoot {
      font-weight: 600;
    }
    :is(tbody, tfoot) tr > * {
      border-top: 1px solid var(--line-color);
    }
  `,
})
export class AmountTableComponent {
  readonly nameHeader = input('WORK_RESOURCE_PAY_PROFILES.NAME');
  readonly rows = input.required<readonly AmountRow[]>();
  readonly total = input('');
}
