import { inject, Injectable } from '@angular/core';
import type { LookupRef } from '../../../domain/records/references.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { session } from '../../core/session/session.ts';
import type { Options } from '../forms/form-field.ts';

type Id = number | string;

/** The lookups that contacts and addresses offer and show. */
@Injectable({ providedIn: 'root' })
export class LineLookups {
  readonly #configuration = inject(ConfigurationService);
  readonly #names = inject(LookupNames);

  /** The enterprise that the person signed in to. */
  ownEnterprise(): Id | undefined {
    const own = session.enterprise;
    return own?._id ?? own?.enterprise_id;
  }

  of(enterprise: () => Id | undefined) {
    return {
      options: (type: string) => (): Promise<Options> => this.#configuration.lookupOptions(type, '', enterprise()),
      nameOf: (lookup: LookupRef | null | undefined): string =>
        this.#names.lookupLanguageTranslations(lookup?.lookup_id) || (lookup?.lookup_name ?? ''),
    };
  }
}
