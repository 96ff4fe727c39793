import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { ReferenceSpec } from '../../../domain/records/fields.ts';
import { namedText } from '../../../domain/records/named-text.ts';
import { idKeyOf, referenceName, referencesIn } from '../../../domain/records/reference-values.ts';
import type { Option, OptionId } from '../controls/option.ts';

/** What pages call the records that references name, in the person's language where the app has it. */
@Injectable({ providedIn: 'root' })
export class ReferenceNames {
  readonly #texts = inject(TranslateService);

  of(spec: ReferenceSpec, reference: Record<string, unknown>): string {
    return this.#text(spec, referenceName(spec, reference));
  }
  #text({ texts }: ReferenceSpec, name: string): string {
    return name && texts ? namedText(texts, name, (key) => this.#texts.instant(key) as string) : name;
  }

  /** Options in the order of the names that the person reads. */
  sorted<O extends Option>(spec: ReferenceSpec, options: readonly O[]): readonly O[] {
    if (!spec.texts) return options;
    const named = options.map((option) => ({ ...option, NAME: this.#text(spec, option.NAME) }));
    return named.sort((a, b) => a.NAME.localeCompare(b.NAME));
  }

  /** What the field names, as options; the name is empty where no copy tells it. */
  stored(spec: ReferenceSpec, values: unknown, field: string): Option[] {
    return referencesIn(spec, values, field)
      .filter((reference) => reference[idKeyOf(spec)] !== undefined)
      .map((reference) => ({
        ...reference,
        ID: reference[idKeyOf(spec)] as OptionId,
        NAME: this.of(spec, reference),
      }));
  }
}
