import { Component, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { AssetAccessEntry } from '../../../../domain/media/asset-access.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { session } from '../../../core/session/session.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { LineTableComponent } from '../../../framework/lines/line-table.component.ts';
import type { LineTable } from '../../../framework/lines/line-table.ts';

/** Who did what with an asset, and when. */
@Component({
  selector: 'app-access-history',
  imports: [LineTableComponent],
  template: `<app-line-table
    title="DIGITAL_ASSETS.ACCESS_HISTORY"
    [table]="table"
    [entries]="entries()"
    [viewonly]="true"
  />`,
})
export class AccessHistoryComponent {
  readonly entries = input.required<readonly AssetAccessEntry[]>();

  readonly #dates = inject(DatesService);
  readonly #names = inject(TextForms);
  readonly #texts = inject(TranslateService);
  readonly #isEndUser = session.role === 'ENTERPRISE_END_USER';

  protected readonly table: LineTable<AssetAccessEntry> = {
    columns: [
      { header: 'DIGITAL_ASSETS.ACCESSED_BY', field: 'createdUserName' },
      { header: 'DIGITAL_ASSETS.ACTION', field: 'done' },
      { header: 'COMMON_FIELDS.DATE', field: 'time' },
    ],
    row: ({ createdUser, action, accessed_at }) => ({
      createdUserName: this.#names.changeUserNameFormat(createdUser),
      done: this.#texts.instant(`DIGITAL_ASSETS.DID_${action}`) as string,
      time: this.#dates.dbTimezoneFormatWithHours(accessed_at),
    }),
    phone: (row) => [...(this.#isEndUser ? [] : [row['createdUserName']]), row['done'], row['time']].map(String),
    fields: [],
  };
}
