import { inject, Injectable } from '@angular/core';
import { showDate } from '../../../domain/dates/date-text.ts';
import { formatOf } from '../../../domain/records/field-specs.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { choicesOf } from '../../../domain/records/rules.ts';
import { valueText } from '../../../domain/records/value-text.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { OwnWording } from '../../core/texts/own-wording.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import type { FormStore } from '../forms/form-store.ts';
import { ReferenceNames } from '../references/reference-names.ts';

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
  readonly #wording = inject(OwnWording);
  readonly #dates = inject(DatesService);
  readonly #media = inject(MediaUrls);
  readonly #references = inject(ReferenceNames);

  of(
    { name: path, spec, view, fileName, decimals }: FormField,
    form: { values(): Values } & Pick<FormStore, 'follow'>,
  ): FieldText {
    const values = form.values();
    if (view?.text) {
      const text = form.follow(view.text) ?? '';
      return { text, isKey: !!text };
    }
    if (view?.pattern) {
      const day = this.#dates.getDateObj(valueAt(values, path) as string | undefined, view.pattern);
      return { text: showDate(day, view.pattern) };
    }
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
        text: this.#references
          .stored(spec, values, path)
          .map(({ NAME }) => NAME)
          .join(', '),
      };
    if (spec?.kind === 'text' && spec.texts)
      return { text: this.#references.text(spec, valueAt(values, path) as string | undefined) };
    const choice = choicesOf(spec)?.[String(valueAt(values, path))];
    if (choice) return { text: choice, isKey: true };
    return this.ofValue(valueAt(values, path), decimals === 'point' ? undefined : (view?.format ?? formatOf(spec)));
  }

  ofValue(value: unknown, format: string | undefined): FieldText {
    if (format === 'secret') return { text: value ? 'SECRET.SET' : 'SECRET.NOT_SET', isKey: true };
    if (format === 'flag' || typeof value === 'boolean') return this.#flag(value === true || value === 'Yes');
    if ((format === 'richtext' || format === 'markup') && value) return { text: String(value), isMarkup: true };
    return { text: valueText(value, format, this.#wording) };
  }

  #flag(on: boolean): FieldText {
    return { text: on ? 'COMMON_BUTTONS.BUTTON_YES' : 'COMMON_BUTTONS.BUTTON_NO', isKey: true };
  }
}
