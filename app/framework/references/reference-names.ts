import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { FieldSpecs, ReferenceSpec } from '../../../domain/records/fields.ts';
import { namedText } from '../../../domain/records/named-text.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { copiesOf, idKeyOf, referenceName, referencesIn } from '../../../domain/records/reference-values.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { OwnWording } from '../../core/texts/own-wording.ts';
import type { Option, OptionId } from '../controls/option.ts';

/** What pages call the records that references name, in the person's language where the app has it. */
@Injectable({ providedIn: 'root' })
export class ReferenceNames {
  readonly #texts = inject(TranslateService);
  readonly #wording = inject(OwnWording);

  of(spec: ReferenceSpec, reference: Record<string, unknown>): string {
    return this.text(spec, referenceName(spec, reference));
  }
  text({ texts }: { readonly texts?: string }, name = ''): string {
    return name && texts ? namedText(texts, name, (key) => this.#texts.instant(key) as string) : name;
  }

  /** Options in the order of the names that the person reads. */
  sorted<O extends Option>(spec: ReferenceSpec, options: readonly O[]): readonly O[] {
    if (!spec.texts) return options;
    const named = options.map((option) => ({ ...option, NAME: this.text(spec, option.NAME) }));
    return named.sort((a, b) => a.NAME.localeCompare(b.NAME));
  }

  nameOf({ fields, display }: Pick<AnyCore, 'fields' | 'display'>, record: object): string {
    const [, coded] = /^(.+)\.lookup_name$/.exec(display) ?? [];
    if (coded) return this.#wording.code(valueAt(record, coded) as LookupRef);
    return this.shown(fields, display, record) ?? String(valueAt(record, display) ?? '');
  }

  /** A record's text, or one that it copies, as lists show it. In place of a copied name stands what pages show of it. */
  shown(fields: FieldSpecs | undefined, path: string, record: object): string | undefined {
    const value = valueAt(record, path);
    if (typeof value !== 'string') return undefined;
    const own = fields?.[path];
    if (own) return own.kind === 'text' ? this.text(own, value) : undefined;
    const [, holder = '', key = ''] = /^(.+)\.(.+)$/.exec(path) ?? [];
    const spec = fields?.[holder];
    if (spec?.kind !== 'reference') return undefined;
    const isName = copiesOf(spec)[0]?.[0] === key && !spec.shown?.includes(key);
    return isName ? this.of(spec, valueAt(record, holder) as Record<string, unknown>) : this.text(spec, value);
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
