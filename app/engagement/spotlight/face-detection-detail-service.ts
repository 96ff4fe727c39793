/*
 * Reads an enterprise's spotlight screens from a JSON file in that enterprise's published folder,
 * named after the current language.
 */
import { inject, Injectable } from '@angular/core';
import type { SpotlightScreens } from '../../../domain/facilities/spotlights/spotlight-screens.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';

@Injectable({ providedIn: 'root' })
export class FaceDetectionDetailService {
  readonly #files = inject(PublishedFiles);

  getAnimalDetails(enterpriseId: number): Promise<SpotlightScreens> {
    const folder = `${enterpriseFolder(enterpriseId)}facility_spotlight_screens/`;
    // With the language "en" the file is "en.json".
    const name = `${this.#files.language()}.json`;
    return this.#files.getStaticApiCall(folder + name, folder, name);
  }
}
