/*
 * Reads a record fresh with its referral codes and sends changed codes back as a patch. The caller
 * gives the collection's path each time, so nothing here is tied to one kind of record.
 */
import { inject, Injectable } from '@angular/core';
import { AuthService } from '../../core/rest/auth-service.ts';

export interface ReferralCode {
  user_type_id: number;
  /** The user type's name. */
  displayName?: string;
  referral_code: string;
}

/** The codes by which people join, of a record of any collection. */
@Injectable({ providedIn: 'root' })
export class ReferralCodeService {
  readonly #rest = inject(AuthService);

  getSelectedRecordData(
    recordId: number,
    collectionPath: string,
  ): Promise<{ referral_codes?: ReferralCode[]; is_predefined?: boolean }> {
    return this.#rest.read(`${collectionPath}/${recordId}`, { fresh: true });
  }

  patch(body: { referral_codes: readonly ReferralCode[] }, recordId: number, collectionPath: string): Promise<unknown> {
    // The flag comes after the spread, so it is true in the request whatever the body holds.
    const changes = { ...body, isInviteEnterpriseAction: true };
    return this.#rest.write('PATCH', `${collectionPath}/${recordId}?action=changeReferralCodes`, changes);
  }
}
