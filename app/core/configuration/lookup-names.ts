import { Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored, storedObject } from '../local-storage.ts';
import type { LookupCodeViewJson } from './configuration-service.ts';

/** The names of lookup codes in the person's language, from the snapshot that was taken at sign-in. */
@Injectable({ providedIn: 'root' })
export class LookupNames {
  #text: string | undefined;
  #names: LookupCodeViewJson = {};

  lookupLanguageTranslations(lookupId: number | string | undefined): string {
    const text = stored(storageKeysEnum.LOOKUPS_VIEW_JSON);
    if (text !== this.#text) {
      this.#text = text;
      this.#names = storedObject<LookupCodeViewJson>(storageKeysEnum.LOOKUPS_VIEW_JSON) ?? {};
    }
    return this.#names[String(lookupId)]?.lookup_display_name ?? '';
  }
}
