import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { firstValueFrom } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { BUILD_JSON } from '../../core/environment.ts';
import { stored } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { DeviceFacts } from '../../core/platform/device-facts.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { session } from '../../core/session/session.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { DemoEnterprisesService, type EnterpriseTile } from '../public/demo-enterprises-service.ts';
import { EnterpriseEntry } from '../public/enterprise-entry.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { landingRequest, nextScreen } from './next-screen.ts';

/** Another installation of the platform, with a landing page of its own. */
interface ExternalInstance {
  ID: string | number;
  short_name: string;
  instance_url: string;
  enterpriseBgColor?: string;
}

const SETTLE_MS = 500;

/** The first page of a visitor: the enterprises that can be entered. An address that names one enters it at once. */
@Component({
  selector: 'app-landing-page',
  imports: [ListNoticeComponent, MatButtonModule, PublicFrameComponent, TranslatePipe],
  templateUrl: './landing-page.component.html',
  styleUrl: './landing-page.component.scss',
})
export class LandingPageComponent {
  readonly #demoEnterprisesService = inject(DemoEnterprisesService);
  readonly #entry = inject(EnterpriseEntry);
  readonly #look = inject(EnterpriseLook);
  readonly #texts = inject(TextForms);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);
  readonly #router = inject(Router);
  readonly #page = inject(DestroyRef);
  readonly #apiEndPoint = session.filesUrl ?? inject(AuthService).apiEndPoint;
  readonly #request = landingRequest(inject(ActivatedRoute).snapshot.params);
  /** The way back to such an address would enter again, and end the session of whoever has signed in since. */
  protected readonly entersAtOnce = !!this.#request.enterpriseId;
  /** That of the address. A build that is made for one enterprise opens on it. */
  readonly #enterpriseId =
    this.#request.enterpriseId ||
    (!inject(ConfigurationService).isDemoEnterprisesEnabled && inject(BUILD_JSON).enterprise_id);

  protected readonly demoEnterprisesListData = signal<readonly EnterpriseTile[]>([]);
  protected readonly externalEnterprisesListData = signal<readonly ExternalInstance[]>([]);
  readonly #parents = signal<readonly EnterpriseTile[]>([]);
  protected readonly parentEnterprise = computed(() => this.#parents().at(-1));
  protected readonly busy = signal(true);
  protected readonly hasFailed = signal(false);
  protected readonly dynamicColor = this.#texts.getDynamicColor('0');

  constructor() {
    void inject(DeviceFacts).getDeviceId();
    this.open();
  }

  protected open(): void {
    if (this.#enterpriseId) void this.getLandingPage(this.#enterpriseId);
    else this.#showChooser();
  }

  async getLandingPage(enterpriseId: string): Promise<void> {
    this.busy.set(true);
    this.hasFailed.set(false);
    try {
      const [found] = await firstValueFrom(this.#demoEnterprisesService.get(enterpriseId));
      if (this.#page.destroyed) return;
      // The way back would enter again, and end the session of whoever has signed in since.
      if (found) return await this.redirectToEnterpriseview({ ...found, ID: found._id }, true);
      this.#showChooser();
    } catch (error) {
      this.#log('getEnterprisesList', error);
      this.hasFailed.set(true);
      this.busy.set(false);
    }
  }

  async getEnterprisesList(): Promise<void> {
    this.busy.set(true);
    this.hasFailed.set(false);
    const parentId = this.parentEnterprise()?.ID;
    // Meanwhile the visitor may have moved on to another level.
    const isLate = () => parentId !== this.parentEnterprise()?.ID;
    try {
      const found = await firstValueFrom(
        this.#demoEnterprisesService.getAll('', '', '', '', parentId === undefined, parentId),
      );
      if (isLate()) return;
      const tiles = found.map((entry) => ({
        ...entry,
        enterpriseIconFile: `${this.#apiEndPoint}${entry.enterprise_icon_file_path}/${entry.enterprise_icon}`,
        enterpriseBgColor: this.#texts.getDynamicColor(entry.ID),
      }));
      const name = (tile: EnterpriseTile) => tile.enterprise_name.toLowerCase();
      this.demoEnterprisesListData.set(tiles.sort((a, b) => (name(a) < name(b) ? -1 : name(a) > name(b) ? 1 : 0)));
    } catch (error) {
      this.#log('getEnterprisesList', error);
      if (isLate()) return;
      this.demoEnterprisesListData.set([]);
      this.hasFailed.set(true);
    }
    this.busy.set(false);
  }

  async getExternalEnterprises(): Promise<void> {
    try {
      const instances = await this.#look.getJsonFileData<ExternalInstance[]>(
        `${this.#apiEndPoint}assets/demo-jsons/externalenterprises.json`,
      );
      this.externalEnterprisesListData.set(
        instances.map((entry) => ({ ...entry, enterpriseBgColor: this.#texts.getDynamicColor(entry.ID) })),
      );
    } catch (error) {
      this.#log('getExternalEnterprises', error);
    }
  }

  /** Enters an enterprise as its guest and goes on to whatever its settings and the address ask for. */
  async redirectToEnterpriseview(entry: EnterpriseTile, replaceUrl = false): Promise<void> {
    this.busy.set(true);
    try {
      const settings = await this.#entry.enterAsGuest(entry.ID, {
        id: entry.ID,
        name: entry.enterprise_name,
        record: entry,
      });
      await new Promise((resolve) => setTimeout(resolve, SETTLE_MS));
      // Somebody who logs in meanwhile would lose what they have typed.
      if (this.#page.destroyed) return;
      const now = dayjs().format('YYYY-MM-DD HH:mm:ss');
      const arrival = this.#router.navigateByUrl(
        nextScreen(this.#request, settings, now, stored(storageKeysEnum.DRIVER_RULES_TIMEOUT)),
        { replaceUrl },
      );
      void this.#entry.loadSettings(entry.ID, true);
      // The next page's code may still be loading.
      await arrival;
    } catch (error) {
      this.#log('getGuestUserData', error);
      this.#refusals.show(error);
      this.hasFailed.set(true);
    }
    this.busy.set(false);
  }

  protected openParent(entry: EnterpriseTile): void {
    this.#parents.update((parents) => [...parents, entry]);
    void this.getEnterprisesList();
  }
  protected stepBack(): void {
    this.#parents.update((parents) => parents.slice(0, -1));
    void this.getEnterprisesList();
  }

  #showChooser(): void {
    void this.getEnterprisesList();
    void this.getExternalEnterprises();
  }
  #log(operation: string, error: unknown): void {
    this.#logger.setLoggerError('LandingPageComponent', operation, error);
  }
}
