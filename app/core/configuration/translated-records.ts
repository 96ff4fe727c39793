import { inject } from '@angular/core';
import { from, type Observable } from 'rxjs';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { Collections, type CollectionClient } from '../rest/collections.ts';
import { ConfigOptionsService } from './config-options-service.ts';

type Id = number | string;

/** A record with the settings that an enterprise has for it. */
export type SeenBy<T> = T & { enterpriseObj: T & { enterprise: EnterpriseRef } };

/** Base class of the services for records with translations. */
export abstract class TranslatedRecords<T extends object> {
  readonly #options = inject(ConfigOptionsService);
  protected readonly records: CollectionClient<T>;

  constructor(core: CoreOf<T>) {
    this.records = inject(Collections).of(core);
  }

  /** The record as the enterprise sees it. */
  get(id: Id, enterpriseId: Id): Observable<SeenBy<T>> {
    return from(this.records.get(id, [['enterprise.enterprise_id', enterpriseId]]) as Promise<SeenBy<T>>);
  }
  create(record: Partial<T>): Promise<T> {
    return this.records.create(record);
  }
  getTranslateLanguages(enterpriseId: Id): Promise<ConfigOption[]> {
    return this.#options.getTranslateLanguages(enterpriseId);
  }
}
