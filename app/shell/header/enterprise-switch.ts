import { inject, Injectable, Injector, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import type { RecordOption } from '../../core/records/record-lookups.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { type LoginReply, SessionService, STANDARD_HOME } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { SharedService } from '../../core/shared-service.ts';
import { askToEnter, enterWith, tellWhyNot } from './enter-enterprise.ts';

const { storeValue } = LocalStorageUtils;

/** The enterprises that the person can work in, and the change from one to another. */
@Injectable()
export class EnterpriseSwitch {
  readonly #accounts = inject(Collections).of(userAccount);
  readonly #rest = inject(AuthService);
  readonly #session = inject(SessionService);
  readonly #injector = inject(Injector);
  readonly #navigation = inject(PageNavigation);
  readonly #unsaved = inject(UnsavedInput);
  readonly #logger = inject(LoggerService);
  readonly #notifier = inject(SharedService);

  readonly enterpriseOptions = signal<readonly RecordOption[]>([]);
  readonly defaultenterpriseId = signal(session.selectedEnterpriseId);
  readonly naventerpriseShortName = signal(session.selectedEnterpriseName);
  /** The person may take part in enterprises that are open to everybody. */
  readonly subscribeEnterpriseFlag = signal(false);
  /** Blocks a second switch while one is running. */
  readonly switching = signal(false);

  constructor() {
    void this.getEnterpriseDropdown();
    void this.getSubscribeEnterprisesList();
    // Whoever has made an enterprise goes on to it.
    const edited = this.#navigation.currentEvent.pipe(filter((module) => module === 'enterprises'));
    edited.pipe(takeUntilDestroyed()).subscribe(() => void this.getEnterpriseDropdown(true));
    this.#notifier.switchEnterpriseEmitter.pipe(takeUntilDestroyed()).subscribe((chosen) => {
      const { enterprise_id, _id, ID } = (chosen ?? {}) as Partial<RecordOption> & { enterprise_id?: number };
      void this.switchTo(Number(enterprise_id ?? _id ?? ID));
    });
  }

  /** Platform roles work everywhere, all others where they are members or administer: the server knows where. */
  async getEnterpriseDropdown(force = false): Promise<void> {
    if (session.isGuest) return;
    try {
      const options = await this.#accounts.special<RecordOption[]>('enterprises', [], force);
      this.enterpriseOptions.set(options);
      const [first] = options;
      if (!first || session.hasSelectedEnterprise) return;
      storeValue(storageKeysEnum.SELECTED_ENTERPRISE_NAME, first.NAME);
      storeValue(storageKeysEnum.SELECTED_ENTERPRISE, first.ID);
      storeValue(storageKeysEnum.SELECTED_ENTERPRISE_OBJ, first);
      this.defaultenterpriseId.set(first.ID);
      this.naventerpriseShortName.set(first.NAME);
    } catch (error) {
      this.#logger.setLoggerError('EnterpriseSwitch', 'getEnterpriseDropdown', error);
    }
  }

  /** End users only when their own enterprise is an open one, too. */
  async getSubscribeEnterprisesList(): Promise<void> {
    if (session.isGuest) return;
    const { role, enterprise } = session;
    try {
      const path = 'api/v1/enterprises?type=drop&is_predefined=false&search=';
      const free = () => this.#rest.read<{ ID: number }[]>(path, { signedIn: false });
      this.subscribeEnterpriseFlag.set(
        role !== 'ENTERPRISE_END_USER' || (await free()).some(({ ID }) => ID === enterprise?.enterprise_id),
      );
    } catch (error) {
      this.#logger.setLoggerError('EnterpriseSwitch', 'getSubscribeEnterprisesList', error);
    }
  }

  async switchTo(enterpriseId: number): Promise<void> {
    if (this.switching() || enterpriseId === this.defaultenterpriseId() || Number.isNaN(enterpriseId)) return;
    if (!(await this.#unsaved.mayLeave())) return;
    this.switching.set(true);
    this.#notifier.emitChangeLoadersV2(true);
    try {
      const reply = await askToEnter(this.#injector, enterpriseId);
      await this.updateLoginUserSettings(reply, enterpriseId);
    } catch (error) {
      tellWhyNot(this.#injector, error);
      this.#notifier.emitChangeLoadersV2(false);
      this.switching.set(false);
    }
  }

  async updateLoginUserSettings(reply: LoginReply, enterpriseId: number): Promise<void> {
    await enterWith(this.#injector, reply, enterpriseId);
    let page = STANDARD_HOME;
    try {
      const settings = session.uiSettings;
      page = (await this.#session.getLoadingPageURLAfterLogin(enterpriseId, settings, false)).navigationURL;
    } catch {
      storeValue(storageKeysEnum.LANDING_PAGE_URL, page);
    }
    await this.routeToHomeAfterEnterprriseChange(page);
  }

  /** Reloads, so that no state of the previous enterprise is left. */
  async routeToHomeAfterEnterprriseChange(url: string): Promise<void> {
    await this.#navigation.redirectToUrl(url.split('/'), true);
    this.#session.reloadApp();
  }
}
