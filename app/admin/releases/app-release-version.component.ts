import { Component, inject, resource } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { appReleaseVersion } from '../../../domain/admin/releases/app-release-version.ts';
import { isPlatformRole } from '../../../domain/admin/users/roles.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { session } from '../../core/session/session.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { bodyOf } from '../../framework/forms/form-body.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FormComponent } from '../../framework/forms/form.component.ts';
import { asNewRecord } from '../../framework/forms/new-record.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { FormFields } from '../../framework/kinds/form-fields.ts';
import { inSection } from '../../framework/kinds/in-section.ts';

const fields = {
  app_version: { label: 'RELEASES.APP_VERSION' },
  ios_version: { label: 'RELEASES.IOS_VERSION' },
  android_version: { label: 'RELEASES.ANDROID_VERSION' },
  ...inSection('RELEASES.STORES', {
    ios_url: { label: 'RELEASES.IOS_URL' },
    android_url: { label: 'RELEASES.ANDROID_URL' },
  }),
  ...inSection('RELEASES.MESSAGES', {
    header_message: { label: 'RELEASES.HEADER_MESSAGE', wide: true },
    ios_message: { label: 'RELEASES.IOS_MESSAGE', wide: true },
    android_message: { label: 'RELEASES.ANDROID_MESSAGE', wide: true },
  }),
  ...inSection('RELEASES.SWITCHES', {
    ios_maintenance_mode: { label: 'COMMON_FIELDS.IOS_MAINTENANCE_MODE' },
    android_maintenance_mode: { label: 'COMMON_FIELDS.ANDROID_MAINTENANCE_MODE' },
    is_clear_force_update: { label: 'COMMON_FIELDS.IS_CLEAR_FORCE_UPDATE' },
    is_force_update: { label: 'COMMON_FIELDS.IS_FORCE_UPDATE' },
  }),
};
const INPUTS = Object.keys(fields).slice(0, 8);

/** The platform's one record of the current release of the phone apps. */
@Component({
  selector: 'app-release-version',
  imports: [ButtonComponent, FormComponent, PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader pageName="APP_RELEASE_VERSION" [pageTitle]="[{ key: 'COMMON_PAGE_TITLES.APP_RELEASE_VERSION' }]" />
    @if (!isAuthorized) {
      <p class="card" role="alert">
        {{ 'COMMON_VALIDATION_MESSAGES.NOT_AUTHORIZED_FOR_THE_ENTERPRISE' | translate }} {{ enterprise.short_name }}
      </p>
    } @else if (loaded.error()) {
      <div class="notice" role="alert">
        <p>{{ 'RECORDS.FAILED' | translate }}</p>
        <app-button label="LISTS.TRY_AGAIN" (buttonOnClick)="loaded.reload()" />
      </div>
    } @else if (loaded.hasValue()) {
      <p class="card" role="note">{{ 'GENERAL_SETTINGS.ONLY_KEPT' | translate }}</p>
      <app-form [form]="form" [layout]="layout" (submitted)="submitBtn()" (cancelled)="leave()" />
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
  `,
  styleUrl: '../../framework/views/record-page.scss',
})
export class AppReleaseVersionComponent {
  readonly #rest = inject(AuthService);
  readonly #versions = inject(Collections).of(appReleaseVersion);
  readonly #navigation = inject(PageNavigation);
  protected readonly enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();
  protected readonly isAuthorized = isPlatformRole(session.role) && Number(this.enterprise.enterprise_id) === 0;
  protected readonly form = new FormStore();
  protected readonly layout = inject(FormFields).layout({ core: appReleaseVersion, fields }, 'edit');
  protected readonly loaded = resource({
    params: () => this.isAuthorized || undefined,
    loader: () => this.getVersionData(),
  });

  async getVersionData(): Promise<boolean> {
    const { rows } = await this.#versions.list([], true);
    this.form.load({ ...asNewRecord(appReleaseVersion), ...rows[0] });
    return true;
  }

  protected submitBtn(): Promise<boolean> {
    return this.form.submit({
      order: INPUTS,
      send: () => this.#rest.write('PUT', 'api/v1/appversion/', bodyOf(this.form, this.layout).body),
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
      log: ['AppReleaseVersionComponent', 'submitBtn'],
      exit: () => this.leave(),
    });
  }

  protected leave(): Promise<void> {
    return this.#navigation.returnOr('/');
  }
}
