/*
 * Passes a search text to the enterprise collection as query conditions and returns the matching
 * options; the two searches differ only in the condition on is_predefined.
 */
import { inject, Injectable } from '@angular/core';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { EnterpriseOption } from '../records/record-lookups.ts';
import { Collections } from '../rest/collections.ts';

/** Searches enterprises by what they are called. */
@Injectable({ providedIn: 'root' })
export class EnterpriseDropdownService {
  readonly #enterprises = inject(Collections).of(enterprise);

  /** The free ones. */
  getEnterprisesData(search: string): Promise<EnterpriseOption[]> {
    return this.#enterprises.pick([
      ['is_predefined', 'false'],
      ['search', search],
    ]);
  }
  /**
   * Without that condition, predefined enterprises can be among the options too.
   */
  getEnterprisesAdminData(search: string): Promise<EnterpriseOption[]> {
    return this.#enterprises.pick([['search', search]]);
  }
}
