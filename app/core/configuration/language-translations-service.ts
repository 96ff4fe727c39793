import { Injectable } from '@angular/core';
import { labelTranslation, type LabelTranslation } from '../../../domain/admin/config/label-translation.ts';
import type { RecordOption } from '../records/record-lookups.ts';
import { TranslatedRecords } from './translated-records.ts';

/** The labels that an enterprise can show in place of a field's own. */
@Injectable({ providedIn: 'root' })
export class LanguageTranslationsService extends TranslatedRecords<LabelTranslation> {
  constructor() {
    super(labelTranslation);
  }
  update(id: number | string, record: Partial<LabelTranslation>): Promise<LabelTranslation> {
    return this.records.update(id, record);
  }
  /** The labels of one group. */
  getLanguageTranslationDropdownList(groupId: number | string, search = ''): Promise<RecordOption[]> {
    return this.records.pick([
      ['label_group.lookup_id', groupId],
      ['search', search],
    ]);
  }
}
