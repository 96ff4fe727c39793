import { inject, Injectable } from '@angular/core';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import type { Kind, KindField } from '../kinds/kind.ts';

type Reference = { lookup_id?: number; lookup_name?: string; NAME?: string; [field: string]: unknown };

/** A record's field as a translation key, a text, markup or a picture. */
export interface FieldText {
  readonly text: string;
  readonly isKey?: boolean;
  readonly isMarkup?: boolean;
  /** The picture's address. */
  readonly picture?: string;
}

/** How the fields of records read where they can't be changed. */
@Injectable({ providedIn: 'root' })
export class FieldTexts {
  readonly #lookups = inject(LookupNames);
  readonly #dates = inject(DatesService);
  readonly #media = inject(MediaUrls);

  of<T>(kind: Kind<T>, path: string, record: T): FieldText {
    const field = (kind.fields as Readonly<Record<string, KindField | undefined>>)[path];
    if (field?.view?.text) {
      const text = field.view.text(record as never);
      return { text, isKey: !!text };
    }
    const spec = (kind.core.fields as Readonly<Record<string, FieldSpec | undefined>> | undefined)?.[path];
    if (spec?.kind === 'image') {
      const [folder, name] = [valueAt(record, path), valueAt(record, spec.name)];
      return { text: '', picture: folder && name ? this.#media.imageManipulation(String(folder), String(name)) : undefined };
    }
    return this.ofValue(valueAt(record, path), field?.view?.format ?? spec?.kind);
  }

  ofValue(value: unknown, format: string | undefined): FieldText {
    if (value === undefined || value === null || value === '') return format === 'flag' ? this.#flag(false) : { text: '' };
    if (format === 'flag' || typeof value === 'boolean') return this.#flag(value === true || value === 'Yes');
    if (format === 'date') return { text: this.#dates.dbTimezoneFormat(value as string) };
    if (format === 'datetime') return { text: this.#dates.dbTimezoneFormatWithHours(value as string) };
    if (format === 'richtext' || format === 'markup') return { text: String(value), isMarkup: true };
    if (Array.isArray(value)) return { text: value.map((entry) => this.ofValue(entry, format).text).filter(Boolean).join(', ') };
    if (typeof value === 'object') return { text: this.#name(value as Reference) };
    return { text: String(value) };
  }

  #flag(on: boolean): FieldText {
    return { text: on ? 'COMMON_BUTTONS.BUTTON_YES' : 'COMMON_BUTTONS.BUTTON_NO', isKey: true };
  }

  /** A lookup by its name in the person's language, any other reference by the name it carries. */
  #name(reference: Reference): string {
    const translated = reference.lookup_id === undefined ? '' : this.#lookups.lookupLanguageTranslations(reference.lookup_id);
    const named = Object.entries(reference).find(([name, text]) => /(^|_)name$/i.test(name) && typeof text === 'string');
    return translated || reference.NAME || String(named?.[1] ?? '');
  }
}
