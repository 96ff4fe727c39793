import { Injectable } from '@angular/core';
import { lookupType, type LookupType } from '../../../domain/admin/config/lookup-type.ts';
import { TranslatedRecords } from './translated-records.ts';

@Injectable({ providedIn: 'root' })
export class LookupTypeService extends TranslatedRecords<LookupType> {
  constructor() {
    super(lookupType);
  }
  update(record: Partial<LookupType>, id: number | string): Promise<LookupType> {
    return this.records.update(id, record);
  }
  activateInactivate(change: Pick<LookupType, 'is_enabled' | 'enterprise'>, id: number | string): Promise<LookupType> {
    return this.records.patch(id, change);
  }
}
