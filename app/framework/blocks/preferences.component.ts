import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  linkedSignal,
  model,
  output,
  signal,
  untracked,
} from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import type { UserPreferences } from '../../../domain/admin/users/preferences.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LoggerService } from '../../core/logger.ts';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import { FormFieldComponent } from '../forms/form-field.component.ts';
import { FormStore } from '../forms/form-store.ts';
import {
  completed,
  NEEDED,
  preferenceFields,
  PREFERENCE_LOOKUPS,
  type PreferenceLists,
  rowsPerPage,
} from './preference-fields.ts';
import { preferencesEnterprise } from './preferences-enterprise.ts';

/** The preferences block of the user and enterprise forms. */
@Component({
  selector: 'app-preferences',
  imports: [FormFieldComponent, TranslatePipe],
  styleUrl: '../views/record-page.scss',
  styles: `
    .fields {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 16.25rem), 1fr));
      gap: 16px 24px;
    }
  `,
  template: `
    <div class="fields" [class.held-back]="isReading()">
      @for (field of fields(); track field.name) {
        <app-form-field [field]="field" [form]="form" />
      }
    </div>
    @if (error()) {
      <p class="fault" role="alert">{{ error() | translate }}</p>
    }
  `,
})
export class PreferencesComponent implements EmbeddedBlock<UserPreferences> {
  readonly #configuration = inject(ConfigurationService);
  readonly #files = inject(PublishedFiles);
  readonly #logger = inject(LoggerService);
  readonly #path = inject(Router).url;
  readonly #route = inject(ActivatedRoute);

  /** Off on forms of new records, which start with the first choice of each list. */
  readonly enabledFlag = model(false);
  /** What the record that is edited has stored. */
  readonly objData = model<UserPreferences>();
  readonly valueChange = output<{ readonly value: UserPreferences; readonly error: string }>();
  readonly changePreferencesObj = output<UserPreferences>();

  enterpriseId: number | string | undefined;
  protected readonly form = new FormStore();
  /** Empty while nothing is wrong, and again after the next change. */
  readonly error = linkedSignal({ source: this.form.values, computation: () => '' });
  readonly #lists = signal<PreferenceLists | undefined>(undefined);
  protected readonly fields = computed(() => preferenceFields(this.#lists(), this.objData(), !this.enabledFlag()));
  readonly isReading = signal(true);
  #reading?: Promise<void>;

  constructor() {
    this.#start();
    const switches = inject(EventBusService).subscribe(eventTopicsEnum.Counts, () => this.#start());
    inject(DestroyRef).onDestroy(() => switches.unsubscribe());
    effect(() => {
      const preferences = { default_font_size: '1', ...this.objData() };
      untracked(() => this.#show(preferences));
    });
    effect(() => {
      this.form.values();
      untracked(() => this.changePreferencesObj.emit(this.value()));
    });
  }

  preferenceObj(): UserPreferences {
    const value = this.value();
    this.valueChange.emit({ value, error: this.error() });
    return value;
  }
  isValidPreferences(): boolean {
    const valid = this.form.check();
    this.error.set(valid ? '' : 'PREFERENCES.INCOMPLETE');
    return valid;
  }

  load(preferences: UserPreferences | undefined, { mode, enterpriseId }: BlockContext): void {
    this.enabledFlag.set(mode !== 'create');
    this.objData.set(preferences);
    if (enterpriseId) this.#start(enterpriseId);
  }
  check(): boolean {
    return this.isValidPreferences();
  }
  value(): UserPreferences {
    const values = this.form.values() as UserPreferences;
    return { ...values, default_rows_per_page: rowsPerPage(values.default_rows_per_page) };
  }
  othersTexts(stored: UserPreferences | undefined, at: readonly string[]): string | undefined {
    return this.form.tellOthers({ ...stored }, at).length ? '' : undefined;
  }
  /** What a new record starts with comes with the lists, unless its form has brought it. */
  pending(): Promise<unknown> | undefined {
    const isReady = this.enabledFlag() || NEEDED.every((name) => this.form.get(name));
    return isReady ? undefined : (this.#reading ?? this.form.pending());
  }
  clear(): void {
    this.objData.set(undefined);
    this.#show({ default_font_size: '1' });
  }

  #start(ofForm?: number | string): void {
    this.enterpriseId = preferencesEnterprise(this.#path, this.#route.snapshot.paramMap.get('id') ?? undefined, ofForm);
    const reading = this.#loadLists().finally(() => {
      if (this.#reading === reading) this.#reading = undefined;
    });
    this.#reading = reading;
  }

  async #loadLists(): Promise<void> {
    const enterprise = this.enterpriseId ?? '0';
    try {
      const [codes, languages] = await Promise.all([
        this.#configuration.getLookupCodesListJson(enterprise, 'list'),
        this.#files.getDynamicJsonByPath<PreferenceLists['languages']>(enterpriseFolder(enterprise), 'languages.json'),
      ]);
      const options = PREFERENCE_LOOKUPS.map(async (type) => [
        type,
        await this.#configuration.getFilteredLookupCodes(codes[type], ''),
      ]);
      this.#lists.set({ codes: Object.fromEntries(await Promise.all(options)), languages });
      this.#show(this.form.values());
    } catch (error) {
      this.#logger.setLoggerError('PreferencesComponent', 'getLookupCodesListJson', error);
    }
    this.isReading.set(false);
  }

  #show(preferences: UserPreferences): void {
    const lists = this.#lists();
    this.form.load({ ...(lists && this.enabledFlag() ? completed(preferences, lists) : preferences) });
  }
}
