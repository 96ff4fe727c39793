import { Component, input } from '@angular/core';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Mode } from '../forms/form-context.ts';
import type { Kind } from '../kinds/kind.ts';
import { RecordListComponent } from './record-list.component.ts';

/** The records that belong to the one that a page shows. */
@Component({
  selector: 'app-list-block',
  imports: [RecordListComponent],
  template: `
    @if (record(); as parent) {
      <app-record-list [kind]="listed()" [parent]="parent" [toolbar]="toolbar()" />
    }
  `,
})
export class ListBlockComponent {
  readonly listed = input.required<Kind<StoredRecord>>();
  readonly toolbar = input(true);
  readonly mode = input<Mode>();
  readonly record = input<StoredRecord | null>();
}
