import { inject, Injectable, Injector, signal } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored, storedObject } from '../local-storage.ts';
import { session } from '../session/session.ts';
import type { LookupCodeViewJson } from './configuration-service.ts';
import { PublishedFiles } from './published-files.ts';

/** The names of lookup codes in the person's language: a snapshot that was taken at sign-in, and what it lacks. */
@Injectable({ providedIn: 'root' })
export class LookupNames {
  // The files are read by services that themselves ask for names.
  readonly #injector = inject(Injector);
  #text: string | undefined;
  #names: LookupCodeViewJson = {};
  /** Newer codes and those of another selected enterprise, by language. */
  readonly #later = signal<Readonly<Record<string, LookupCodeViewJson>>>({});
  readonly #sought = new Set<string>();
  readonly #reading = new Set<string>();

  /** A record's own enterprise may have codes that the selected one lacks: the platform lists the records of all. */
  lookupLanguageTranslations(lookupId: number | string | undefined, owner?: number | string): string {
    const text = stored(storageKeysEnum.LOOKUPS_VIEW_JSON);
    if (text !== this.#text) {
      this.#text = text;
      this.#names = storedObject<LookupCodeViewJson>(storageKeysEnum.LOOKUPS_VIEW_JSON) ?? {};
    }
    const known = this.#names[String(lookupId)] ?? this.#laterName(lookupId, owner);
    return known?.lookup_display_name ?? '';
  }

  #laterName(
    lookupId: number | string | undefined,
    owner: number | string = session.selectedEnterpriseId,
  ): LookupCodeViewJson[string] | undefined {
    // Without a snapshot nobody is signed in yet.
    if (!this.#text || !Number(lookupId)) return undefined;
    const language = session.language;
    const known = this.#later()[language]?.[String(lookupId)];
    const key = `${owner}/${language}/${lookupId}`;
    if (!known && !this.#sought.has(key)) {
      this.#sought.add(key);
      if (!this.#reading.has(`${owner}/${language}`)) void this.#read(owner, language);
    }
    return known;
  }

  async #read(enterpriseId: number | string, language: string): Promise<void> {
    this.#reading.add(`${enterpriseId}/${language}`);
    // What is drawn now asks for all its names first.
    await Promise.resolve();
    const files = this.#injector.get(PublishedFiles);
    const names = await files.getDynamicJson<LookupCodeViewJson>(enterpriseId, 'lookup_codes', 'view', true);
    this.#reading.delete(`${enterpriseId}/${language}`);
    this.#later.update((later) => ({ ...later, [language]: { ...later[language], ...names } }));
  }
}
