import { inject, Injectable } from '@angular/core';
import type { OnboardingScreen } from '../../../../domain/admin/config/onboarding-screen.ts';
import type { ListReply } from '../../../../domain/records/list-reply.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';

@Injectable({ providedIn: 'root' })
export class OnboardingService {
  readonly #rest = inject(AuthService);

  /** Visitors belong to no enterprise yet: they see the platform's slides, whichever one they have chosen. */
  getOnboardJson(_enterpriseId?: string | number): Promise<ListReply<OnboardingScreen>> {
    return this.#rest.read('api/v1/onboardscreens?type=list&enterprise.enterprise_id=0', { signedIn: false });
  }
}
