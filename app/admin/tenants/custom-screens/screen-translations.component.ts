import { Component, computed, effect, inject, untracked } from '@angular/core';
import type { Language } from '../../../../domain/admin/config/languages.ts';
import {
  type ContentTranslation,
  type CustomScreenContent,
  isSameTranslation,
  translationsInUse,
} from '../../../../domain/admin/tenants/custom-screen-content.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import type { Values } from '../../../framework/forms/form-field.ts';
import { LineTableComponent } from '../../../framework/lines/line-table.component.ts';
import type { LineTable } from '../../../framework/lines/line-table.ts';
import { TranslationLanguages } from '../../../framework/lines/translation-languages.ts';

const NONE: readonly ContentTranslation[] = [];
const COLUMNS = [
  ['PREFERENCES.LANGUAGE', 'language_name_value'],
  ['CUSTOM_SCREENS.BLOCK', 'block_name'],
  ['COMMON_FIELDS.DISPLAY_NAME', 'display_name'],
  ['COMMON_FIELDS.ENABLED', 'is_enabled_value'],
] as const;

/** The translations of a custom screen and of its blocks. */
@Component({
  selector: 'app-screen-translations',
  imports: [LineTableComponent],
  providers: [TranslationLanguages],
  template: `
    <app-line-table
      [table]="table"
      [title]="field().label()"
      [entries]="entries()"
      [viewonly]="field().locked()"
      (entriesChange)="field().change($event)"
    />
  `,
})
export class ScreenTranslationsComponent extends BoundControl {
  readonly #languages = inject(TranslationLanguages);
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;
  readonly #screen = computed(() => this.field().form().values() as Partial<CustomScreenContent>);
  readonly #stored = computed(() => this.field().form().place().record as Partial<CustomScreenContent> | undefined);
  readonly #blocks = computed(() => this.#screen().block_details ?? []);

  protected readonly entries = computed(() => (this.field().value() || NONE) as readonly ContentTranslation[]);
  protected readonly table: LineTable<ContentTranslation> = {
    name: 'CUSTOM_SCREENS.TRANSLATION',
    columns: COLUMNS.map(([header, field]) => ({ header, field })),
    phone: COLUMNS,
    row: (entry) => this.#shown(entry),
    fields: [
      {
        name: 'language',
        label: 'PREFERENCES.LANGUAGE',
        control: 'search',
        required: true,
        options: () => this.#languages.getLanguagesList(this.#enterpriseId),
        store: (option) => {
          const { language_id, language_name, language_code } = option as unknown as Language;
          return { language_id, language_name, language_code };
        },
      },
      {
        name: 'block_id',
        label: 'CUSTOM_SCREENS.BLOCK_OR_SCREEN',
        control: 'select',
        options: () => this.#blocks().map(({ block_id, block_name }) => ({ ID: block_id, NAME: block_name })),
      },
      { name: 'display_name', label: 'COMMON_FIELDS.DISPLAY_NAME', control: 'text', required: true, max: 120 },
      { name: 'is_enabled', label: 'COMMON_FIELDS.ENABLED', control: 'check' },
      { name: 'description', label: 'COMMON_FIELDS.DESCRIPTION', control: 'richtext' },
    ],
    lockedOnEdit: ['language', 'block_id'],
    values: (entry) =>
      entry ?? {
        content_page_display_name:
          this.#screen().content_page_display_name || this.#stored()?.content_page_display_name,
        is_enabled: true,
      },
    entry: (values) => {
      const entry = { ...values, block_id: values['block_id'] || '' } as ContentTranslation;
      return { ...entry, ...this.#shown(entry) };
    },
    same: isSameTranslation,
    bodyClass: 'modale-popup-open',
    ids: {
      ADD: { dialog: 'exampleModal5' },
      EDIT: { dialog: 'exampleModal6' },
      DELETE: { dialog: 'exampleModal7' },
      VIEW: {},
    },
  };

  constructor() {
    super();
    void this.#languages.getLanguagesfromJson(this.#enterpriseId);
    effect(() => {
      const kept = translationsInUse(this.entries(), this.#blocks());
      if (kept.length < this.entries().length) untracked(() => this.field().change(kept));
    });
  }

  sent(): object | undefined {
    const kept = new Set(this.entries().map(({ _id }) => _id));
    const stored = this.#stored()?.language_translations;
    return stored && { deleted_translation_ids: stored.flatMap(({ _id }) => (kept.has(_id) ? [] : [_id])) };
  }

  #shown({ language, block_id, is_enabled }: ContentTranslation): Values {
    return {
      language_name_value: language && (this.#languages.nameOf(language.language_name) || language.language_name),
      block_name: this.#blocks().find((block) => block.block_id === Number(block_id))?.block_name ?? '',
      is_enabled_value: !!is_enabled,
    };
  }
}
