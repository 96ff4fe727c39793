import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type EnterpriseRegistration, enterpriseRegistration } from '../../../domain/tenants/enterprise-registration.ts';
import { AuthService } from '../rest/auth-service.ts';

@Injectable({ providedIn: 'root' })
export class EnterprisesService {
  readonly #rest = inject(AuthService);

  /** An organisation applies to join, before anyone there has an account. */
  createSelfRegisterEnterprise(registration: Partial<EnterpriseRegistration>, image?: File): Promise<{ _id: number }> {
    const form = new FormData();
    form.append(enterpriseRegistration.json!, JSON.stringify(registration));
    if (image) form.append('enterpriseImage', image);
    return firstValueFrom(this.#rest.postApiCallWithoutToken('api/v1/enterpriseregistrations?action=Apply', form));
  }
}
