/*
 * Carries out the server calls for a record's attachments. Uploads go as one form built by
 * `attachmentForm` and file contents come through `AuthService` directly, while listing, removing
 * and reading an enterprise go through the typed `Collections`. It keeps no list of its own, so
 * callers must read again after a change.
 */
import { inject, Injectable } from '@angular/core';
import { type Observable } from 'rxjs';
import { attachment, type Attachment } from '../../../domain/media/attachment.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { attachmentForm, type AttachmentEntry } from './attachment-entries.ts';

type Id = string | number;

/** The attachments of records. */
@Injectable({ providedIn: 'root' })
export class AttachmentService {
  readonly #rest = inject(AuthService);
  readonly #collections = inject(Collections);

  /**
   * Takes the whole list, stored entries included, and not just the new files; `attachmentForm`
   * puts each entry behind its file or its stored place.
   */
  createAttachment(entries: readonly AttachmentEntry[], deletedAttachments: readonly number[]): Promise<object> {
    return this.#rest.write('POST', `api/v1/${attachment.path}`, attachmentForm(entries, deletedAttachments), {
      adds: true,
    });
  }
  getAttachmentsList(
    objectType: string,
    objectId: Id,
    skip: Id = '',
    limit: Id = '',
    sort = '',
  ): Promise<ListReply<Attachment>> {
    // `as const` keeps each pair a name and its value in the type, instead of a loose array of
    // strings and numbers.
    const query = [
      ['object_type', objectType],
      ['object_id', objectId],
      ['skip', skip],
      ['limit', limit],
      ['sort', sort],
    ] as const;
    return this.#collections.of(attachment).list(query);
  }
  /** The contents of a stored file, by its place. */
  getFilepath(location: string): Observable<Blob> {
    return this.#rest.getReport(location);
  }
  getEnterprisesViewData(enterpriseId: Id): Promise<Enterprise> {
    return this.#collections.of(enterprise).get(enterpriseId);
  }
  deleteAttachmentsViewData(attachmentId: Id): Promise<{ _id: number }> {
    return this.#collections.of(attachment).remove(attachmentId);
  }
}
