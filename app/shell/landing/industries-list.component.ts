import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { LookupCodeListJson } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { NavigationService } from '../../core/navigation/navigation-service.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { session } from '../../core/session/session.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { EnterpriseSwitch } from '../header/enterprise-switch.ts';
import { DemoEnterprisesService, type EnterpriseTile } from '../public/demo-enterprises-service.ts';
import { EnterpriseEntry } from '../public/enterprise-entry.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { isMember } from './first-page-of-members.ts';
import { guestHomeOf, homeOf } from './next-screen.ts';

type IndustryEnterprise = EnterpriseTile & { readonly index: number };

interface Industry {
  readonly name: string;
  readonly enterprises: readonly IndustryEnterprise[];
}

/** The enterprises that can be tried, by their industry. */
@Component({
  selector: 'app-industries-list',
  imports: [ListNoticeComponent, MatButtonModule, PublicFrameComponent, TranslatePipe],
  providers: [EnterpriseSwitch],
  templateUrl: './industries-list.component.html',
  styles: `
    .industries {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(220px, 1fr));
      gap: 24px;
      margin-bottom: 16px;
    }
    h2 {
      margin-bottom: 8px;
      font-size: 1rem;
    }
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      border-radius: 8px;
    }
    .even {
      background: var(--quiet-color);
    }
    li button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 56px;
      padding: 8px;
      border: 0;
      border-radius: 8px;
      background: none;
      color: inherit;
      text-align: start;
      cursor: pointer;
    }
    li button:hover {
      color: var(--accent-text-color);
    }
    .avatar {
      display: grid;
      flex: none;
      place-items: center;
      width: 40px;
      height: 40px;
      overflow: hidden;
      border-radius: 10px;
      font-weight: 600;
    }
    .fas {
      margin-inline-end: 8px;
    }
  `,
})
export class IndustriesListComponent {
  readonly #demoEnterprisesService = inject(DemoEnterprisesService);
  readonly #files = inject(PublishedFiles);
  readonly #entry = inject(EnterpriseEntry);
  readonly #switch = isMember() ? inject(EnterpriseSwitch) : undefined;
  readonly #texts = inject(TextForms);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);
  readonly #history = inject(NavigationService);
  readonly #navigation = inject(PageNavigation);
  readonly #router = inject(Router);
  readonly #base = session.filesUrl ?? inject(AuthService).apiEndPoint;

  protected readonly industriesList = signal<readonly Industry[]>([]);
  protected readonly withoutPicture = signal<ReadonlySet<number>>(new Set());
  protected readonly busy = signal(true);
  protected readonly hasFailed = signal(false);

  constructor() {
    void this.load();
  }

  /** Members go on in the chosen enterprise as themselves, everybody else enters it as its guest. */
  async getEnterpriseHome(entry: EnterpriseTile): Promise<void> {
    this.busy.set(true);
    try {
      if (this.#switch) await this.#goOnIn(entry, this.#switch);
      else {
        const settings = await this.#entry.enterAsGuest(entry.ID, {
          id: entry.ID,
          name: entry.enterprise_name,
          record: entry,
        });
        await this.#router.navigateByUrl(guestHomeOf(settings));
        void this.#entry.loadSettings(entry.ID, true);
      }
    } catch (error) {
      this.#logger.setLoggerError('IndustriesListComponent', 'getEnterpriseHome', error);
      this.#refusals.show(error);
    }
    this.busy.set(false);
  }

  /** A picture that can't be loaded gives way to the name's first letter. */
  protected getMediaFile({ ID }: EnterpriseTile): void {
    this.withoutPicture.update((known) => new Set([...known, ID]));
  }

  protected back(): void {
    if (this.#history.getPreviousUrl()) void this.#navigation.redirectToPreviousUrl();
    else void this.#router.navigateByUrl('/');
  }

  async #goOnIn({ ID }: EnterpriseTile, enterprises: EnterpriseSwitch): Promise<void> {
    const home = homeOf(
      await firstValueFrom(this.#demoEnterprisesService.getDefaultviewData(ID, 'default_ui_settings')),
    );
    if (session.selectedEnterpriseId === ID) return void (await this.#router.navigateByUrl(home));
    // After a change of the enterprise people who try the app would start on this page again.
    LocalStorageUtils.storeValue(storageKeysEnum.REQUEST_URL, home);
    await enterprises.switchTo(ID);
    LocalStorageUtils.removeValue(storageKeysEnum.REQUEST_URL);
  }

  protected async load(): Promise<void> {
    this.busy.set(true);
    this.hasFailed.set(false);
    try {
      const [found, codes] = await Promise.all([
        firstValueFrom(this.#demoEnterprisesService.getAll('', '', 'enterprise_name$1', '', false)),
        this.#files.getDynamicJson<LookupCodeListJson>(0, 'lookup_codes', 'list'),
      ]);
      let index = 0;
      const industries = (codes['ENTERPRISE_TYPES'] ?? []).map(({ lookup_name, lookup_display_name }) => ({
        name: lookup_display_name ?? lookup_name,
        enterprises: found
          .filter((entry) => entry.enterprise_type?.lookup_name === lookup_name)
          .map((entry) => this.#shown(entry, index++)),
      }));
      this.industriesList.set(industries.filter(({ enterprises }) => enterprises.length));
    } catch (error) {
      this.#logger.setLoggerError('IndustriesListComponent', 'getIndustriesList', error);
      this.hasFailed.set(true);
    }
    this.busy.set(false);
  }

  #shown(entry: EnterpriseTile, index: number): IndustryEnterprise {
    const enterpriseBgColor = this.#texts.getDynamicColor(entry.ID);
    const enterpriseIconFile = `${this.#base}${entry.enterprise_icon_file_path}/${entry.enterprise_icon}`;
    return { ...entry, index, enterpriseBgColor, enterpriseIconFile };
  }
}
