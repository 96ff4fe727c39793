/*
 * Offers display modes and languages in one drop panel and stores the choice on the device. Both
 * kinds of choice are ModeItems in groups, and a language_code is what marks an item as a
 * language. The modes are there from the start, while the languages join once their file has
 * loaded. A mode takes effect at once through ThemeService, whereas a language is stored and then
 * needs a reload of the app.
 */
import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Language, languageTag } from '../../../domain/admin/config/languages.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { themeModesEnum } from '../../../domain/constants/vocabulary.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { BUILD_JSON } from '../../core/environment.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { ThemeService } from '../../core/themes/theme-service.ts';
import { DropPanelComponent } from './drop-panel.component.ts';

/** A display mode, or a language of the app. */
interface ModeItem {
  /**
   * Also the track key in the template, so it must be unique within its group. For a mode it is
   * the stored value and the end of the translation key as well.
   */
  readonly displayName: string;
  /**
   * The end of a Font Awesome class: 'sun' becomes 'fa-sun'. Languages have none.
   */
  readonly icon?: string;
  readonly language_id?: number;
  readonly language_name?: string;
  /**
   * Its presence sends an item down the language path in label and themeMode, so a mode must never
   * carry one.
   */
  readonly language_code?: string;
}
interface ModeGroup {
  /**
   * A translation key, and the key by which the template tracks the groups.
   */
  readonly menuName: string;
  readonly submenuName: readonly ModeItem[];
}

const { LIGHT_MODE, DARK_MODE, DEFAULT_MODE } = themeModesEnum;
const MODES: ModeGroup = {
  menuName: 'SHELL.DISPLAY_MODE',
  submenuName: [
    { displayName: LIGHT_MODE, icon: 'sun' },
    { displayName: DARK_MODE, icon: 'moon' },
    { displayName: DEFAULT_MODE, icon: 'circle-half-stroke' },
  ],
};
/**
 * Taken off their object, the two functions are called without a this.
 */
const { removeValue, storeValue } = LocalStorageUtils;

/** The display mode and the language, both for this device only. */
@Component({
  selector: 'app-modes-languages',
  imports: [DropPanelComponent, TranslatePipe],
  template: `
    <app-drop-panel [label]="'NAVBAR.SETTINGS' | translate">
      <i class="fas fa-gear" aria-hidden="true"></i>
      <ng-template #panel>
        @for (group of themeSettingArry(); track group.menuName) {
          <details [open]="$first || showsLanguages">
            <summary>{{ group.menuName | translate }}</summary>
            @for (item of group.submenuName; track item.displayName) {
              <button
                type="button"
                [title]="label(item) | translate"
                [class.mode-link-active]="isActive(item)"
                [attr.aria-pressed]="isActive(item)"
                [attr.lang]="item.language_code && tag(item.language_code)"
                (click)="themeMode(item.displayName, item)"
              >
                @if (item.icon) {
                  <i class="fas fa-{{ item.icon }}" aria-hidden="true"></i>
                }
                {{ label(item) | translate }}
                @if (isActive(item)) {
                  <i class="fas fa-check" aria-hidden="true"></i>
                }
              </button>
            }
          </details>
        }
      </ng-template>
    </app-drop-panel>
  `,
  styleUrl: './choices.scss',
  styles: `
    details {
      padding: 4px;
    }
    details + details {
      border-top: 1px solid var(--line-color);
    }
    button i {
      width: 20px;
      text-align: center;
    }
  `,
})
export class ModesLanguagesComponent {
  readonly #theme = inject(ThemeService);
  readonly #files = inject(PublishedFiles);
  readonly #session = inject(SessionService);
  readonly #unsaved = inject(UnsavedInput);
  /** Otherwise the languages are folded away. */
  protected readonly showsLanguages = inject(BUILD_JSON).show_header_languages_list;
  protected readonly tag = languageTag;
  /**
   * A plain value is enough, because a change of language ends in a reload that creates this
   * component anew.
   */
  protected readonly defaultSelectedLanguage = session.language;
  /**
   * No stored entry means the default mode, which is why themeMode removes the entry for it
   * instead of storing a name.
   */
  protected readonly defaultSelectedTheme = signal<string>(stored(storageKeysEnum.LIGHT_MODE) ?? DEFAULT_MODE);
  protected readonly themeSettingArry = signal<readonly ModeGroup[]>([MODES]);

  /**
   * The stored look is applied without waiting for the languages, which load in the background.
   */
  constructor() {
    this.#theme.applyStoredLook();
    void this.getLanguage();
  }

  /** The enterprise chooses which of the app's languages it offers. */
  async getLanguage(): Promise<void> {
    const folder = enterpriseFolder(session.selectedEnterpriseId);
    const languages = await this.#files.getDynamicJsonByPath<Language[]>(folder, 'languages.json');
    // The spread keeps id, name and code on each item, and #changeLanguage stores these three
    // later.
    const submenuName = languages.map((language) => ({ ...language, displayName: language.language_display_name }));
    // A single language leaves no choice, so its group is not added. Two languages give two
    // groups: the modes first, then the languages.
    if (submenuName.length > 1) this.themeSettingArry.set([MODES, { menuName: 'PREFERENCES.LANGUAGE', submenuName }]);
  }

  /**
   * A language shows its own name, while a mode is looked up under SHELL, as 'SHELL.' followed by
   * its displayName.
   */
  protected label(item: ModeItem): string {
    return item.language_code ? item.displayName : `SHELL.${item.displayName}`;
  }
  /**
   * One test serves both groups: a mode matches by its name, a language by its code.
   */
  protected isActive(item: ModeItem): boolean {
    return item.displayName === this.defaultSelectedTheme() || item.language_code === this.defaultSelectedLanguage;
  }

  themeMode(name: string, item: ModeItem): void {
    // Languages leave here, so that their name is never stored as a display mode.
    if (item.language_code) return void this.#changeLanguage(item);
    this.defaultSelectedTheme.set(name);
    if (name === DEFAULT_MODE) removeValue(storageKeysEnum.LIGHT_MODE);
    else storeValue(storageKeysEnum.LIGHT_MODE, name);
    // Has to follow the change in storage, since it is the stored look that gets applied.
    this.#theme.applyStoredLook();
  }

  async #changeLanguage({ language_id, language_name, language_code }: ModeItem): Promise<void> {
    // Asked before anything is stored: the reload would lose unsaved input, and a refusal must
    // leave the old language fully in place.
    if (!(await this.#unsaved.mayLeave())) return;
    const preferences = session.preferences;
    storeValue(storageKeysEnum.LOGIN_USER_LANGUAGE, language_code);
    // The spread keeps the person's other preferences, and only default_language is replaced.
    storeValue(storageKeysEnum.LOGIN_USER_PREFERENCES, {
      ...preferences,
      default_language: { language_id, language_name, language_code },
    });
    // The stored names are in the previous language; offline they stay as they are.
    await this.#session.setMenuDataInLocalStorage(session.enterpriseId).catch(() => undefined);
    // Runs last, after the language is stored and the menu data has been fetched or has failed, so
    // the app starts again with all of it in place.
    location.reload();
  }
}
