import { inject, Injectable } from '@angular/core';
import { lookupCode, type LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { RecordOption } from '../records/record-lookups.ts';
import { EnterpriseDropdownService } from '../tenants/enterprise-dropdown-service.ts';
import { TranslatedRecords } from './translated-records.ts';

@Injectable({ providedIn: 'root' })
export class LookupCodesService extends TranslatedRecords<LookupCode> {
  readonly #enterprises = inject(EnterpriseDropdownService);

  constructor() {
    super(lookupCode);
  }
  update(id: number | string, record: Partial<LookupCode>): Promise<LookupCode> {
    return this.records.update(id, record);
  }
  patch(id: number | string, change: Partial<LookupCode>): Promise<LookupCode> {
    return this.records.patch(id, change);
  }
  getEnterprisesDropdown(): Promise<RecordOption[]> {
    return this.#enterprises.getEnterprisesAdminData('');
  }
}
