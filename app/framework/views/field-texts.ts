import { inject, Injectable } from '@angular/core';
import { DEFAULT_LANGUAGE, languageTag } from '../../../domain/admin/config/languages.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { showDate } from '../../../domain/dates/date-text.ts';
import { durationParts } from '../../../domain/dates/duration.ts';
import { amountText } from '../../../domain/records/amounts.ts';
import { formatOf } from '../../../domain/records/field-specs.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { stored } from '../../core/local-storage.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import type { FormStore } from '../forms/form-store.ts';
import { storedOptions } from '../references/reference-choices.ts';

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

  of(
    { name: path, spec, view, fileName }: FormField,
    form: { values(): Values } & Pick<FormStore, 'follow'>,
  ): FieldText {
    const values = form.values();
    if (view?.text) {
      const text = form.follow(view.text) ?? '';
      return { text, isKey: !!text };
    }
    if (view?.pattern)
      return { text: valueAt(values, path) ? showDate(new Date(valueAt(values, path) as string), view.pattern) : '' };
    // Inside lines, a picture has no spec and names its file itself.
    const nameAt = spec ? spec.kind === 'image' && spec.name : fileName;
    if (nameAt) {
      const [folder, name] = [valueAt(values, path), valueAt(values, nameAt)];
      return {
        text: '',
        picture: folder && name ? this.#media.imageManipulation(String(folder), String(name)) : undefined,
      };
    }
    if (spec?.kind === 'reference')
      return {
        text: storedOptions(spec, values, path)
          .map(({ NAME }) => NAME)
          .join(', '),
      };
    return this.ofValue(valueAt(values, path), view?.format ?? formatOf(spec));
  }

  ofValue(value: unknown, format: string | undefined): FieldText {
    if (format === 'secret') return { text: value ? 'SECRET.SET' : 'SECRET.NOT_SET', isKey: true };
    if (value === undefined || value === null || value === '')
      return format === 'flag' ? this.#flag(false) : { text: '' };
    if (format === 'flag' || typeof value === 'boolean') return this.#flag(value === true || value === 'Yes');
    if (format === 'amount') return { text: amountText(value as number) };
    if (format === 'duration') return { text: this.#duration(Number(value)) };
    if (format === 'date') return { text: this.#dates.dbTimezoneFormat(value as string) };
    if (format === 'datetime') return { text: this.#dates.dbTimezoneFormatWithHours(value as string) };
    if (format === 'richtext' || format === 'markup') return { text: String(value), isMarkup: true };
    if (Array.isArray(value))
      return {
        text: value
          .map((entry) => this.ofValue(entry, format).text)
          .filter(Boolean)
          .join(', '),
      };
    if (typeof value === 'object') return { text: this.#name(value as Reference) };
    return { text: String(value) };
  }

  #duration(length: number): string {
    const { days: day, hours: hour, minutes: minute } = durationParts(length);
    const language = languageTag(stored(storageKeysEnum.LOGIN_USER_LANGUAGE) ?? DEFAULT_LANGUAGE);
    return Object.entries({ day, hour, minute })
      .filter(([unit, count]) => count || (!length && unit === 'minute'))
      .map(([unit, count]) => count.toLocaleString(language, { style: 'unit', unit, unitDisplay: 'long' }))
      .join(' ');
  }

  #flag(on: boolean): FieldText {
    return { text: on ? 'COMMON_BUTTONS.BUTTON_YES' : 'COMMON_BUTTONS.BUTTON_NO', isKey: true };
  }

  /** A lookup by its name in the person's language, any other reference by the name it carries. */
  #name(reference: Reference): string {
    const translated =
      reference.lookup_id === undefined ? '' : this.#lookups.lookupLanguageTranslations(reference.lookup_id);
    const named = Object.entries(reference).find(
      ([name, text]) => /(^|_)name$/i.test(name) && typeof text === 'string',
    );
    return translated || reference.NAME || String(named?.[1] ?? '');
  }
}
