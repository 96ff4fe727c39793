import { Component, computed, inject, input, resource } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { DataVersion } from '../../../domain/admin/publishing/data-version.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FormComponent } from '../../framework/forms/form.component.ts';
import type { Layout } from '../../framework/forms/layout.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { SyncSettingsService } from './sync-settings-service.ts';

const SOURCE = 'RollbackComponent';

/** Brings an earlier version of a page's published data back. */
@Component({
  selector: 'app-rollback',
  imports: [ButtonComponent, FormComponent, PageheaderComponent, TranslatePipe],
  styleUrl: '../../framework/views/record-page.scss',
  template: `
    <app-pageheader pageName="DATA_PUBLISH" [pageTitle]="titles()" />
    @if (found.error()) {
      <div class="notice" role="alert">
        <p>{{ 'RECORDS.FAILED' | translate }}</p>
        <app-button label="LISTS.TRY_AGAIN" (buttonOnClick)="found.reload()" />
      </div>
    } @else if (!found.hasValue()) {
      <div class="card skeleton" aria-busy="true"></div>
    } @else if (found.value().versions.length) {
      <app-form [form]="form" [layout]="layout()" [submitLabel]="label()" (submitted)="submit()" (cancelled)="leave()">
        <p before>
          {{ (isMaster() ? 'DATA_PUBLISH.ABOUT_MASTER_ROLLBACK' : 'DATA_PUBLISH.ABOUT_ROLLBACK') | translate }}
        </p>
      </app-form>
    } @else {
      <div class="card notice">
        <p>{{ (isMaster() ? 'DATA_PUBLISH.NO_MASTER_VERSIONS' : 'DATA_PUBLISH.NO_VERSIONS') | translate }}</p>
        <app-button label="COMMON_BUTTONS.BUTTON_BACK" [primary]="false" (buttonOnClick)="leave()" />
      </div>
    }
  `,
})
export class RollbackComponent {
  /** The id of the page's entry in the module manager. */
  readonly id = input.required<string>();
  readonly isMaster = input.required<boolean>();
  readonly #service = inject(SyncSettingsService);
  readonly #navigation = inject(PageNavigation);
  readonly #dates = inject(DatesService);
  readonly #texts = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;

  protected readonly form = new FormStore<{ version: number }>();
  protected readonly label = computed(() => `COMMON_BUTTONS.BUTTON_${this.isMaster() ? 'MASTER_' : ''}ROLLBACK`);
  protected readonly found = resource({ params: () => this.id(), loader: ({ params }) => this.#load(params) });
  protected readonly titles = computed(() => [
    { key: 'COMMON_PAGE_TITLES.DATA_PUBLISH', value: this.found.hasValue() ? this.found.value().name : undefined },
    { value: '-' },
    { key: this.label() },
  ]);
  protected readonly layout = computed((): Layout<{ version: number }> => {
    const versions = this.found.value()?.versions ?? [];
    const beforeCurrent = versions.findIndex(({ is_current }) => is_current) + 1;
    return [
      {
        name: 'version',
        label: 'ABOUT_US.VERSION',
        control: 'select',
        required: true,
        wide: true,
        options: versions.map((version) => ({ ID: version._id, NAME: this.#nameOf(version) })),
        pick: Math.min(beforeCurrent, versions.length - 1),
      },
    ];
  });

  protected submit(): Promise<boolean> {
    return this.form.submit({
      confirm: 'DATA_PUBLISH.CONFIRM_ROLLBACK',
      send: ({ values }) => this.#service.rollback(values.version!, this.isMaster()),
      codes: { 409: 'DATA_PUBLISH.NOT_RESTORABLE' },
      toast: 'DATA_PUBLISH.ROLLED_BACK',
      announce: 'datapublish',
      log: [SOURCE, 'rollback'],
      exit: () => this.leave(),
    });
  }

  protected leave(): Promise<void> {
    return this.#navigation.returnOr('/admin/data');
  }

  #nameOf({ version, createdAt, is_current }: DataVersion): string {
    const date = this.#dates.dbTimezoneFormatWithHours(createdAt!);
    return this.#texts.instant(`DATA_PUBLISH.${is_current ? 'CURRENT_' : ''}VERSION_OF`, { version, date }) as string;
  }

  async #load(pageId: string) {
    try {
      const [pages, versions] = await Promise.all([
        this.#service.getPublishablePages(this.#enterpriseId),
        this.#service.getVersions(this.#enterpriseId, pageId, this.isMaster()),
      ]);
      return { name: pages.find(({ ID }) => ID === Number(pageId))?.NAME, versions };
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'getVersions', error);
      throw error;
    }
  }
}
