import { Component, computed, inject, input, resource, viewChild } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { Attachment } from '../../../domain/media/attachment.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { LoggerService } from '../../core/logger.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { ColumnHeader } from '../columns/column-header.ts';
import type { Mode } from '../forms/form-context.ts';
import { ListNoticeComponent } from '../table/list-notice.component.ts';
import { AttachmentService } from './attachment-service.ts';
import { AttachmentsComponent } from './attachments.component.ts';

/** Loads the files of the record that a page shows; on edit pages those who may edit can change them. */
@Component({
  selector: 'app-record-attachments',
  imports: [AttachmentsComponent, ListNoticeComponent],
  template: `
    @if (files.error()) {
      <app-list-notice reason="failed" (retried)="files.reload()" />
    } @else if (files.value(); as stored) {
      <app-attachments
        [objectType]="objectType()"
        [objectId]="id()!"
        [actionType]="actionType()"
        [header]="header"
        [data]="stored.rows"
        [totalRecords]="stored.totalCount"
      />
    }
  `,
})
export class RecordAttachmentsComponent {
  readonly #attachments = inject(AttachmentService);
  readonly #rights = inject(RightsService);
  readonly #logger = inject(LoggerService);

  readonly objectType = input.required<PageKind>();
  readonly mode = input.required<Mode>();
  readonly record = input<StoredRecord | null>();

  protected readonly list = viewChild(AttachmentsComponent);
  protected readonly header = inject(ColumnHeader).getAttachmentsColumnHeaders();
  protected readonly actionType = computed(() =>
    this.mode() === 'edit' && this.#rights.can(this.objectType(), 'EDIT') ? 'edit' : '',
  );
  protected readonly id = computed(() => this.record()?._id);
  protected readonly files = resource({
    params: () => this.id(),
    loader: async ({ params: id }): Promise<Pick<ListReply<Attachment>, 'rows' | 'totalCount'>> => {
      try {
        return await this.#attachments.getAttachmentsList(this.objectType(), id);
      } catch (error) {
        this.#logger.setLoggerError('RecordAttachmentsComponent', 'getAttachmentsList', error);
        throw error;
      }
    },
  });

  async saveUnsent(): Promise<void> {
    await this.list()?.saveUnsent();
  }
}
