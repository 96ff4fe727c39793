import { inject, Injectable } from '@angular/core';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { RecordLookups, type RecordOption } from '../records/record-lookups.ts';
import { AuthService } from '../rest/auth-service.ts';

export interface Referral {
  user_type_id: number;
  referral_code: string;
  /** Accept only this enterprise's code. */
  enterpriseId?: number;
}

/** What people who register need to know before they have an account. */
@Injectable({ providedIn: 'root' })
export class RegistrationLookups {
  readonly #rest = inject(AuthService);
  readonly #lookups = inject(RecordLookups);

  /** The enterprise that a referral code belongs to. */
  validateUserSelfRegistrationReferralCode(
    referral: Referral,
  ): Promise<Omit<EnterpriseRef, 'enterprise_id'> & { _id: number }> {
    return this.#rest.write('POST', 'api/v1/enterprises?action=CheckReferral', referral, { signedIn: false });
  }

  getRegistrationStatesList(
    countryId: number | string,
    search = '',
    enterpriseId: number | string = '',
  ): Promise<ListReply<RecordOption>> {
    return this.#lookups.getStatesList(countryId, search, enterpriseId);
  }
}
