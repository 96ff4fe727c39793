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

  /** `otherwise` names records of which the reference copies nothing. */
  of(spec: ReferenceSpec, reference: Record<string, unknown>, otherwise = ''): string {
    const name = referenceName(spec, reference) || otherwise;
    return name && spec.texts ? namedText(spec.texts, name, (key) => this.#texts.instant(key) as string) : name;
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
