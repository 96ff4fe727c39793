/*
 * Shows the UI settings of the selected enterprise as cards and lets those with the right edit
 * them in a form with tabs. Loading fills two signals, the pages and the record, from which tabs,
 * layouts and the form's context are computed. The form holds its own values, so show() loads them
 * from the record whenever the page switches between viewing and editing. Submitting sends only
 * what differs from the record, takes the reply as the new record and returns to the view.
 */
import { ApplicationRef, Component, computed, inject, resource, signal } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  completeUiSettings,
  type DefaultUiSettings,
  defaultUiSettings,
} from '../../../../domain/admin/tenants/default-ui-settings.ts';
import { LoggerService } from '../../../core/logger.ts';
import { InterruptedInput } from '../../../core/navigation/interrupted-input.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { UiSettingsInUse } from '../../../core/session/ui-settings-in-use.ts';
import { ButtonComponent } from '../../../framework/controls/button.component.ts';
import { bodyOf } from '../../../framework/forms/form-body.ts';
import type { KindField } from '../../../framework/forms/form-declaration.ts';
import { FormLayoutComponent } from '../../../framework/forms/form-layout.component.ts';
import { FormStore } from '../../../framework/forms/form-store.ts';
import { FormComponent } from '../../../framework/forms/form.component.ts';
import { merged } from '../../../framework/forms/merged.ts';
import { inputKey } from '../../../framework/forms/typed-input.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { FormFields } from '../../../framework/kinds/form-fields.ts';
import { changedPart } from './changed-part.ts';
import { DefaultUiSettingsService, type PageChoice } from './default-ui-settings-service.ts';
import { TabGroupComponent } from './tab-group.component.ts';
import { editorValues, uiSettingsTabs } from './ui-settings-tabs.ts';

const SOURCE = 'DefaultUiSettingsComponent';
const TITLE = { key: 'COMMON_PAGE_TITLES.DEFAULT_UI_SETTINGS' };

/** Shows how the app looks and starts for the selected enterprise, and lets its administrators change that. */
@Component({
  selector: 'app-default-ui-settings',
  imports: [ButtonComponent, FormComponent, FormLayoutComponent, PageheaderComponent, TabGroupComponent, TranslatePipe],
  styleUrl: '../../../framework/views/record-page.scss',
  styles: `
    app-form-layout[hidden] {
      display: none;
    }
  `,
  template: `
    <app-pageheader pageName="DEFAULT_UI_SETTINGS" [pageTitle]="titles()" />
    @if (loading.error()) {
      <div class="notice" role="alert">
        <p>{{ 'RECORDS.FAILED' | translate }}</p>
        <app-button label="LISTS.TRY_AGAIN" (buttonOnClick)="loading.reload()" />
      </div>
    } @else if (!viewData()) {
      <div class="card skeleton" aria-busy="true"></div>
    } @else if (editDefaultSettings()) {
      <app-form inPlace [form]="form" [layout]="[]" (submitted)="submit()" (cancelled)="show(false)">
        <app-tabgroup
          before
          [displayTabTitleData]="tabTitles()"
          [selected]="selectedTab()"
          (valueChange)="selectedTab.set(tabTitles().indexOf($event))"
        />
        @for (layout of layouts(); track $index) {
          <app-form-layout [form]="form" [layout]="layout" [hidden]="$index !== selectedTab()" />
        }
      </app-form>
    } @else {
      @if (mayEdit) {
        <div class="actions record-buttons">
          <app-button label="COMMON_BUTTONS.BUTTON_EDIT" icon="pen" (buttonOnClick)="show(true)" />
        </div>
      }
      @for (layout of layouts(); track $index) {
        <section class="card"><app-form-layout [form]="form" [layout]="layout" /></section>
      }
    }
  `,
})
export class DefaultUiSettingsComponent {
  readonly #service = inject(DefaultUiSettingsService);
  readonly #inUse = inject(UiSettingsInUse);
  readonly #fields = inject(FormFields);
  readonly #texts = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  readonly #application = inject(ApplicationRef);
  /**
   * Read once on creation, so loading and reloading stay with this enterprise.
   */
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;
  /**
   * Empty until the first load is through; the tabs are computed again once it is set.
   */
  readonly #pages = signal<readonly PageChoice[]>([]);
  readonly #tabs = computed(() => uiSettingsTabs(this.#pages()));
  readonly #mode = computed(() => (this.editDefaultSettings() ? 'edit' : 'view'));

  readonly #interrupted = inject(InterruptedInput);
  protected readonly mayEdit = inject(RightsService).can('DEFAULT_UI_SETTINGS', 'EDIT');
  protected readonly viewData = signal<DefaultUiSettings | undefined>(undefined);
  protected readonly editDefaultSettings = signal(false);
  protected readonly selectedTab = signal(0);
  /**
   * The context is a function, so each call sees the current mode, record and tabs. The fields of
   * all tabs are merged into one object, so their names must differ between tabs, or the later one
   * would replace the earlier.
   */
  protected readonly form: FormStore = new FormStore({}, () => ({
    mode: this.#mode(),
    record: { ...this.viewData() },
    kind: { core: defaultUiSettings, fields: Object.assign({}, ...this.#tabs().map(({ fields }) => fields)) as object },
  }));
  /**
   * Loads on creation and again on reload(). The loader returns nothing and fills the signals
   * instead; the template uses the resource only for its error.
   */
  protected readonly loading = resource({ loader: () => this.#load() });
  protected readonly titles = computed(() =>
    this.editDefaultSettings() ? [TITLE, { value: '-' }, { key: 'COMMON_BUTTONS.BUTTON_EDIT' }] : [TITLE],
  );
  /**
   * The strip of tabs reports a title, which the template turns back into an index with indexOf().
   * Two equal titles would therefore both lead to the first of them.
   */
  protected readonly tabTitles = computed(() => this.#tabs().map(({ title }) => this.#texts.instant(title) as string));
  /**
   * One layout for each tab in the same order, so an index into one list fits the other.
   */
  protected readonly layouts = computed(() =>
    this.#tabs().map(({ fields }) =>
      this.#fields.layout({ core: defaultUiSettings, fields }, this.#mode()).map((entry) =>
        // Layouts preselect on create pages only.
        this.editDefaultSettings() ? { ...entry, pick: (fields[entry.name] as KindField).pick } : entry,
      ),
    ),
  );

  /**
   * Needs viewData to be set. It loads the stored values in both directions: before editing, and
   * on cancel so that the view does not go on with what was typed.
   */
  protected show(isEditing: boolean): void {
    this.form.load(editorValues(this.viewData()!, this.#pages()));
    this.selectedTab.set(0);
    this.editDefaultSettings.set(isEditing);
  }

  protected async submit(): Promise<void> {
    // The record is checked as it would be after saving, and only the first fault is used to find
    // a tab.
    const [fault] = this.form.faults(this.#next());
    // The first tab with an invalid field or with the field of that fault. The name is compared
    // without its $, so an entry 'icon$' matches a fault on 'icon'.
    const faulty = this.layouts().findIndex(
      (layout) =>
        !this.form.checkOnly(layout.map(({ name }) => name)) ||
        layout.some(({ name }) => name.replace('$', '') === fault?.field),
    );
    // Comes before form.submit(), so that the faulty field is in sight by then. With no such tab
    // the index is -1 and the selection stays.
    if (faulty >= 0) this.#select(faulty);
    await this.form.submit({
      record: () => this.#next(),
      // Compares with viewData at the moment of sending. After renew() that is the newer record,
      // so what others changed in it is not sent back with old values.
      send: () => {
        const { body, files } = this.#body();
        return this.#service.update(this.viewData()!, changedPart(body, this.viewData()), files);
      },
      // The record is replaced first, because the form's new values, the next comparison and the
      // updatedAt of the next update all come from it. The callback opens the tab that holds the
      // named field.
      renew: async () => {
        this.viewData.set(await this.#read());
        return this.form.renew(editorValues(this.viewData()!, this.#pages()), (name) =>
          this.#select(this.layouts().findIndex((layout) => layout.some((entry) => entry.name === name))),
        );
      },
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
      log: [SOURCE, 'submit'],
      // viewData comes first, as both following calls work with it: one passes the settings on to
      // the running app, the other loads the form and leaves editing.
      exit: (saved) => {
        this.viewData.set(completeUiSettings(saved));
        this.#inUse.apply(this.viewData()!);
        this.show(false);
      },
    });
  }

  /** A field can take the focus only once its tab is in sight. */
  #select(tab: number): void {
    this.selectedTab.set(tab);
    // Setting the signal does not update the page at once. tick() renders right here, so the tab
    // is no longer hidden when the caller goes on.
    this.#application.tick();
  }
  #body() {
    // Takes the layouts of all tabs together, so input in a tab that is out of sight is saved too.
    return bodyOf(this.form, this.layouts().flat(), defaultUiSettings);
  }
  /**
   * The stored record with the form's values merged over it. It serves for checking, whereas only
   * the difference is sent.
   */
  #next(): object {
    return merged({ ...this.viewData() }, this.#body().body);
  }

  async #read(): Promise<DefaultUiSettings> {
    const { rows } = await this.#service.get(this.#enterpriseId);
    // An empty list becomes an error, so that loading ends in the notice with its button to try
    // again and not in an endless skeleton.
    if (!rows[0]) throw new Error('The enterprise has no UI settings');
    return completeUiSettings(rows[0]);
  }
  async #load(): Promise<void> {
    try {
      // Neither signal is set before both replies are there, so a failed load leaves them as they
      // were.
      const [pages, settings] = await Promise.all([this.#service.getPages(this.#enterpriseId), this.#read()]);
      this.#pages.set(pages);
      this.viewData.set(settings);
      // Runs last because it reads both signals. The page opens in edit mode at once if the person
      // may edit and interrupted input is found for this form.
      this.show(this.mayEdit && !!this.#interrupted.find(inputKey([])));
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'initializeComponent', error);
      // Thrown again after logging, since the template shows its notice only if the resource
      // itself fails.
      throw error;
    }
  }
}
