/*
 * Reads, searches and patches enterprises through their shared collection, while an application to
 * join goes to its own address as a form. The form route bypasses the collection because it
 * carries a file and is sent without a sign-in.
 */
import { inject, Injectable } from '@angular/core';
import { from, type Observable } from 'rxjs';
import {
  type EnterpriseRegistration,
  enterpriseRegistration,
} from '../../../domain/admin/tenants/enterprise-registration.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { EnterpriseOption } from '../records/record-lookups.ts';
import { AuthService } from '../rest/auth-service.ts';
import { Collections } from '../rest/collections.ts';

/** A record's new status, and why it has it. */
export interface StatusChange {
  readonly status: LookupRef;
  readonly reason_activate?: LookupRef;
  readonly reason_inactivate?: LookupRef;
}

@Injectable({ providedIn: 'root' })
export class EnterprisesService {
  readonly #rest = inject(AuthService);
  readonly #enterprises = inject(Collections).of(enterprise);

  getEnterprisesViewData(enterpriseId: number | string): Observable<Enterprise> {
    // The record is requested by this call itself, not on subscription.
    return from(this.#enterprises.get(enterpriseId));
  }
  statusUpdate(change: StatusChange, enterpriseId: number | string): Promise<Enterprise> {
    return this.#enterprises.patch(enterpriseId, change);
  }
  getEnterprisesData(search = ''): Promise<EnterpriseOption[]> {
    return this.#enterprises.pick([['search', search]]);
  }

  /** An organisation applies to join, before anyone there has an account. */
  createSelfRegisterEnterprise(registration: Partial<EnterpriseRegistration>, image?: File): Promise<{ _id: number }> {
    const form = new FormData();
    // The name of the JSON part comes from the record's definition, which must have one: append
    // would turn undefined into the text "undefined".
    form.append(enterpriseRegistration.json!, JSON.stringify(registration));
    // Without a picture the part is left out altogether, not sent empty.
    if (image) form.append('enterpriseImage', image);
    return this.#rest.write('POST', 'api/v1/enterpriseregistrations?action=Apply', form, {
      signedIn: false,
      adds: true,
    });
  }
}
