import { inject, Injectable } from '@angular/core';
import type { OnboardingScreen } from '../../../../domain/admin/config/onboarding-screen.ts';
import { enterpriseFolder, PublishedFiles } from '../../../core/configuration/published-files.ts';

@Injectable({ providedIn: 'root' })
export class OnboardinguiService {
  readonly #files = inject(PublishedFiles);

  /** The enterprise's slides in the person's language. */
  getOnboard(enterpriseId: string | number): Promise<OnboardingScreen[]> {
    const folder = `${enterpriseFolder(enterpriseId)}onboard_screens/`;
    const file = `${this.#files.language()}.json`;
    return this.#files.getStaticApiCall(folder + file, folder, file);
  }
}
