/*
 * Loads the one option that the declaration names for the selected enterprise, and offers its
 * settings as sections that a search can narrow. The sections come from the declaration alone, so
 * they are known before the read has ended; only the stored values wait for it. An announced
 * change of the same module does not start a read here, it makes the next one a forced read.
 */
import { Component, computed, DestroyRef, inject, input, type OnInit, resource, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import { Analytics } from '../../core/analytics.ts';
import { ConfigOptionsService } from '../../core/configuration/config-options-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { InputComponent } from '../controls/input.component.ts';
import { plain } from '../controls/option.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import { SettingsSectionComponent } from './settings-section.component.ts';
import { labelsOf, sectionsOf } from './settings-values.ts';
import type { SettingsDeclaration } from './settings.ts';

/** Shows the settings of an enterprise, and lets those who may do so change them. */
@Component({
  selector: 'app-settings-page',
  imports: [ButtonComponent, InputComponent, PageheaderComponent, SettingsSectionComponent, TranslatePipe],
  templateUrl: './settings-page.component.html',
  styleUrl: '../views/record-page.scss',
})
export class SettingsPageComponent implements OnInit {
  readonly settings = input.required<SettingsDeclaration>();
  readonly #options = inject(ConfigOptionsService);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();
  readonly #navigation = inject(PageNavigation);
  readonly #analytics = inject(Analytics);
  readonly #logger = inject(LoggerService);
  readonly #destroyed = inject(DestroyRef);
  readonly #texts = inject(TranslateService);
  /**
   * A plain field and no signal: setting it does not make the resource load again, it only changes
   * what the next load passes to `getAll`.
   */
  #force = false;

  protected readonly titles = computed(() => [{ key: this.settings().title, showSubMenuDisplayName: true }]);
  protected readonly option = resource({
    params: () => this.settings().option,
    loader: async ({ params: name }): Promise<ConfigOption | null> => {
      try {
        const { rows } = await lastValueFrom(this.#options.getAll(name, this.#enterprise.enterprise_id, this.#force));
        // Falls back only after a read has succeeded, so when a forced read fails the next try is
        // forced as well.
        this.#force = false;
        return rows[0] ?? null;
      } catch (error) {
        // Logged and thrown again: the resource has to end in its error state, which `stored` asks
        // about through `hasValue()`.
        this.#logger.setLoggerError(this.settings().module, 'getAll', error);
        throw error;
      }
    },
  });
  /**
   * `value()` throws while the resource is in error, hence the question before it. A missing row,
   * which the loader gives as null, becomes undefined here like a read that has not ended.
   */
  protected readonly stored = computed(() => (this.option.hasValue() && this.option.value()) || undefined);
  protected readonly sections = computed(() => sectionsOf(this.settings()));
  protected readonly search = signal('');
  protected readonly found = computed(() => {
    // Each word must occur somewhere in the section's title or labels, in any order and also
    // inside a word. A search that comes down to empty text gives one empty word, which is part of
    // every text, so all sections stay.
    const words = plain(this.search()).split(/\s+/);
    return this.sections().filter((section) => {
      // The title is empty for fields without a section, and an empty key is not handed to the
      // translation.
      const labels = labelsOf(section).map((key) => key && String(this.#texts.instant(key)));
      const text = plain(labels.join(' '));
      return words.every((word) => text.includes(word));
    });
  });

  ngOnInit(): void {
    const { module, track } = this.settings();
    if (track) this.#analytics.trackView(track);
    // `ngOnInit` is no injection context, so the `DestroyRef` is passed explicitly.
    this.#navigation.currentEvent.pipe(takeUntilDestroyed(this.#destroyed)).subscribe((changed) => {
      if (changed === module) this.#force = true;
    });
  }
}
