import { Component, inject, signal } from '@angular/core';
import { MatExpansionModule } from '@angular/material/expansion';
import { firstValueFrom } from 'rxjs';
import { TranslatePipe } from '@ngx-translate/core';
import {
  figuresOf,
  FINANCE_REPORT_NAMES,
  type FinanceReportName,
  type FinanceReportReply,
} from '../../../domain/finance/reports/finance-report.ts';
import { date, lookup } from '../../../domain/records/fields.ts';
import { endsAfter } from '../../../domain/records/period-rules.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { amountText } from '../../core/amounts.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { WORKBOOK } from '../../core/records/spreadsheets.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { GENERAL_WARNING } from '../../../domain/records/error-text.ts';
import { inOwnLanguage } from '../../core/rest/in-own-language.ts';
import { queryText } from '../../core/rest/query-text.ts';
import { saveFile } from '../../core/save-file.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { shown, type Values } from '../../framework/forms/form-field.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FormComponent } from '../../framework/forms/form.component.ts';
import { FormFields } from '../../framework/kinds/form-fields.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { resultList } from './result-list.ts';

const QUESTION = {
  core: {
    fields: {
      entity: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
      report: lookup('FINANCE_REPORT_NAMES', { required: true }),
      start: date({ required: true }),
      end: date({ required: true }),
    },
    rules: [endsAfter<Values>('start', 'end', { or: 'sameDay' })],
  },
  fields: {
    entity: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    report: { label: 'REPORTS.REPORT_NAME', pick: 0 },
    start: { label: 'COMMON_FIELDS.START_DATE' },
    end: { label: 'COMMON_FIELDS.END_DATE' },
    $enterprise: shown('COMMON_PAGE_TITLES.ENTERPRISE', ({ enterprise }) => enterprise.short_name),
  },
};

function resultOf(
  name: FinanceReportName,
  { data = [], totals = {}, profit, currencies = [], report_path }: FinanceReportReply,
) {
  return {
    list: resultList(name, data),
    totals: figuresOf(name).map(([key, heading]) => ({ heading, text: amountText(totals[key] ?? 0) })),
    profit: profit && { key: profit.current < 0 ? 'LOSS' : 'PROFIT', amount: amountText(Math.abs(profit.current)) },
    currencies,
    path: report_path,
  };
}

/** The trial balance, the balance sheet or the profit and loss of a business entity for a period. */
@Component({
  selector: 'app-finance-reports',
  imports: [
    ButtonComponent,
    FormComponent,
    MatExpansionModule,
    PageheaderComponent,
    RecordListComponent,
    TranslatePipe,
  ],
  templateUrl: './finance-reports.component.html',
  styleUrl: './finance-reports.component.scss',
})
export class FinanceReportsComponent {
  readonly #rest = inject(AuthService);
  readonly #logger = inject(LoggerService);
  readonly #notices = inject(UiUtilsService);
  readonly #today = inject(DatesService).today();

  protected readonly titles = [{ key: 'FINANCE_REPORTS.PAGE', value: '' }];
  protected readonly form = new FormStore({ start: this.#today, end: this.#today }, () => ({ kind: QUESTION }));
  protected readonly layout = inject(FormFields).layout(QUESTION, 'create');
  protected readonly result = signal<ReturnType<typeof resultOf> | undefined>(undefined);
  protected readonly message = signal('');

  protected generateReport(): Promise<boolean> {
    return this.form.submit({
      send: async ({ values, enterprise }) => {
        this.result.set(undefined);
        const asked = (values['report'] as LookupRef).lookup_name;
        const query = queryText([
          ['type', 'list'],
          ['enterprise_id', enterprise.enterprise_id],
          ['business_entity_id', (values['entity'] as LookupRef).lookup_id],
          ['report_name', asked],
          ['start_date', String(values['start']).slice(0, 10)],
          ['end_date', String(values['end']).slice(0, 10)],
          inOwnLanguage(),
        ]);
        const reply = await this.#rest.read<FinanceReportReply>(`api/v1/financetrialbalances?${query}`, {
          fresh: true,
        });
        const name = FINANCE_REPORT_NAMES.find((one) => one === asked);
        const refusal = reply.code ? `FINANCE_REPORTS.${reply.code}` : (reply.error ?? '');
        this.message.set(reply.data ? '' : refusal);
        if (reply.data && name) this.result.set(resultOf(name, reply));
        this.#logger.setLoggerInfo(1, 'FinanceReportsComponent', 'getReportData', 'Data fetched successfully');
      },
      log: ['FinanceReportsComponent', 'generateReport'],
    });
  }

  protected async downloadReport(path = ''): Promise<void> {
    try {
      saveFile(await firstValueFrom(this.#rest.getReport(path)), path.split('/').at(-1)!, WORKBOOK);
    } catch (error) {
      this.#logger.setLoggerError('FinanceReportsComponent', 'downloadReport', error);
      this.#notices.displayWarningMessage(GENERAL_WARNING);
    }
  }
}
