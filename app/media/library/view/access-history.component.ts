import { Component, inject, input } from '@angular/core';
import type { AssetAccessEntry } from '../../../../domain/media/asset-access.ts';
import { session } from '../../../core/session/session.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { LineTableComponent } from '../../../framework/lines/line-table.component.ts';
import type { LinesDeclaration } from '../../../framework/lines/lines-declaration.ts';

/** Who did what with an asset, and when. */
@Component({
  selector: 'app-access-history',
  imports: [LineTableComponent],
  template: `<app-line-table [table]="table" [entries]="entries()" [viewonly]="true" />`,
})
export class AccessHistoryComponent {
  readonly entries = input.required<readonly AssetAccessEntry[]>();

  readonly #names = inject(TextForms);
  readonly #isEndUser = session.role === 'ENTERPRISE_END_USER';

  protected readonly table: LinesDeclaration<AssetAccessEntry> = {
    label: 'DIGITAL_ASSETS.ACCESS_HISTORY',
    fields: {
      createdUser: {
        label: 'DIGITAL_ASSETS.ACCESSED_BY',
        view: { text: ({ values }) => this.#names.changeUserNameFormat(values.createdUser ?? undefined) },
      },
      action: { label: 'DIGITAL_ASSETS.ACTION', view: { text: ({ values }) => `DIGITAL_ASSETS.DID_${values.action}` } },
      accessed_at: { label: 'COMMON_FIELDS.DATE', view: { format: 'datetime' } },
    },
    phone: (text) => [...(this.#isEndUser ? [] : [text('createdUser')]), text('action'), text('accessed_at')],
  };
}
