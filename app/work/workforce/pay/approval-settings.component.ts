import { Component, inject, resource } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import type { ConfigOption } from '../../../../domain/admin/config/config-option.ts';
import { ConfigOptionsService } from '../../../core/configuration/config-options-service.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { LoggerService } from '../../../core/logger.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { ButtonComponent } from '../../../framework/controls/button.component.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { SettingsSectionComponent } from '../../../framework/settings/settings-section.component.ts';
import { sectionsOf } from '../../../framework/settings/settings-values.ts';
import type { SettingsDeclaration } from '../../../framework/settings/settings.ts';
import { APPROVAL_PAGE, APPROVAL_PANELS } from './approval-settings.ts';

/** Unlike other settings pages, it spans two options. */
@Component({
  selector: 'app-approval-settings',
  imports: [ButtonComponent, PageheaderComponent, SettingsSectionComponent, TranslatePipe],
  template: `
    <app-pageheader [pageName]="page" [pageTitle]="titles" />
    @if (options.hasValue()) {
      @for (panel of panels; track panel.section.title) {
        <app-settings-section
          [settings]="panel.settings"
          [section]="panel.section"
          [option]="options.value()[panel.settings.option]"
          (saved)="take($event)"
        />
      }
    } @else if (options.error()) {
      <div class="notice" role="alert">
        <p>{{ 'RECORDS.FAILED' | translate }}</p>
        <app-button label="LISTS.TRY_AGAIN" (buttonOnClick)="options.reload()" />
      </div>
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
  `,
  styleUrl: '../../../framework/views/record-page.scss',
})
export class ApprovalSettingsComponent {
  readonly #service = inject(ConfigOptionsService);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;

  protected readonly page = APPROVAL_PAGE.page;
  protected readonly titles = [{ key: APPROVAL_PAGE.title }];
  protected readonly panels = (APPROVAL_PANELS as unknown as SettingsDeclaration[]).map((settings) => ({
    settings,
    section: sectionsOf(settings)[0]!,
  }));
  protected readonly options = resource({ loader: () => this.getApprovalViewConfigurations() });

  /** By name. */
  async getApprovalViewConfigurations(): Promise<Record<string, ConfigOption | undefined>> {
    const read = async (name: string) =>
      [name, (await lastValueFrom(this.#service.getAll(name, this.#enterpriseId, true))).rows[0]] as const;
    try {
      return Object.fromEntries(await Promise.all([...new Set(APPROVAL_PANELS.map(({ option }) => option))].map(read)));
    } catch (error) {
      this.#logger.setLoggerError('ApprovalSettingsComponent', 'getApprovalViewConfigurations', error);
      throw error;
    }
  }

  protected take(saved: ConfigOption): void {
    this.options.update((options) => ({ ...options, [saved.configoption_name]: saved }));
    void this.#configuration.getUserApprovalData(this.#enterpriseId, true);
    void this.#configuration.getUserApprovarsData(this.#enterpriseId, true);
  }
}
