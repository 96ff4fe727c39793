import { Component, computed, inject, input, model, signal, viewChild } from '@angular/core';
import type { LanguageTranslationEntry } from '../../../domain/records/references.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { session } from '../../core/session/session.ts';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import { LineTableComponent } from './line-table.component.ts';
import { TranslationLanguages } from './translation-languages.ts';
import { translationKinds, translationLines } from './translations.ts';

type Entries = readonly LanguageTranslationEntry[];

/** A record's texts in other languages, as a part of its pages. They travel with the record. */
@Component({
  selector: 'app-translation-lines',
  imports: [LineTableComponent],
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
  template: `
    <app-line-table
      [table]="table()"
      [title]="title()"
      [viewonly]="mode() === 'view'"
      [(entries)]="languagesData"
      [(removedIds)]="deleted_translation_ids"
    />
  `,
})
export class TranslationLinesComponent implements EmbeddedBlock<Entries> {
  protected readonly lines = viewChild.required<LineTableComponent<LanguageTranslationEntry>>(LineTableComponent);
  readonly #languages = inject(TranslationLanguages);
  readonly #dates = inject(DatesService);
  readonly #enterprise = session.selectedEnterpriseId;

  /** The collection whose record is translated. */
  readonly kind = input.required<keyof typeof translationKinds>();
  readonly title = input('COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS');
  readonly mode = model<BlockContext['mode']>('create');
  readonly languagesData = model<Entries>([]);
  /** The stored entries that were removed since the page opened. */
  readonly deleted_translation_ids = signal<readonly (number | string)[]>([]);

  protected readonly table = computed(() =>
    translationLines(
      translationKinds[this.kind()],
      {
        languageName: (language) => this.#languages.nameOf(language),
        languages: () => this.#languages.getLanguagesList(this.#enterprise),
        date: (instant) => this.#dates.dbTimezoneFormat(instant),
      },
      this.mode() === 'create',
    ),
  );

  constructor() {
    void this.#languages.getLanguagesfromJson(this.#enterprise);
  }

  load(entries: Entries | undefined, { mode }: BlockContext): void {
    this.mode.set(mode);
    this.languagesData.set(entries ?? []);
    this.deleted_translation_ids.set([]);
  }
  check(): boolean {
    return true;
  }
  value(): Entries {
    return this.languagesData();
  }
  beside(): object {
    return this.mode() === 'edit' ? { deleted_translation_ids: this.deleted_translation_ids() } : {};
  }
  othersTexts(stored: Entries | undefined, at: readonly string[]): string | undefined {
    return this.lines().othersTexts(stored, at);
  }
  clear(): void {
    this.languagesData.set([]);
  }
}
