/*
 * Shows the store's pages as tabs, with the chosen one in a frame below. The route's key selects
 * the page, and a change of page makes the resource load the address again: it reads the stored
 * settings, settles on a variant, takes that variant's address and extends it for the page,
 * signing in first if the page asks for it. The template follows the resource's state, so a
 * failure shows a notice with a retry, and a missing address is left to the frame to explain.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { lastValueFrom } from 'rxjs';
import {
  chosenVariant,
  STORE_OPTION,
  STORE_PAGES,
  storePage,
  storePageAddress,
  type StorePage,
  type StoreSettings,
  type StoreVariant,
} from '../../../domain/commerce/store/store-settings.ts';
import { ConfigOptionsService } from '../../core/configuration/config-options-service.ts';
import { environment } from '../../core/environment.ts';
import { LoggerService } from '../../core/logger.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { session } from '../../core/session/session.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { siteAddresses, StoreFrameComponent } from './store-frame.component.ts';

/** A page of the store that the route names, or else of the one that the enterprise has chosen. */
@Component({
  selector: 'app-estore',
  imports: [ListNoticeComponent, MatTabsModule, PageheaderComponent, RouterLink, StoreFrameComponent, TranslatePipe],
  template: `
    <app-pageheader pageName="ESTORE" [pageTitle]="[{ key: page().title }]" />
    <nav mat-tab-nav-bar mat-stretch-tabs="false" [tabPanel]="panel">
      @for (name of keys; track name) {
        <a mat-tab-link [routerLink]="['..', name]" queryParamsHandling="preserve" [active]="name === key()">
          {{ 'ESTORE.TAB_' + name.toUpperCase() | translate }}
        </a>
      }
    </nav>
    <mat-tab-nav-panel #panel>
      @if (address.error()) {
        <app-list-notice reason="failed" (retried)="address.reload()" />
      } @else if (address.isLoading()) {
        <div class="card skeleton" aria-busy="true"></div>
      } @else {
        <app-store-frame [address]="address.value()" [name]="page().title" />
      }
    </mat-tab-nav-panel>
  `,
  styleUrl: '../../framework/views/record-page.scss',
  styles: `
    :host {
      gap: 0;
      max-width: none;
    }
    /* The tabs and the site below them are one surface. */
    .mat-mdc-tab-header {
      border-radius: var(--surface-radius) var(--surface-radius) 0 0;
    }
    app-store-frame {
      height: max(320px, 100dvh - 220px);
      border-radius: 0 0 var(--surface-radius) var(--surface-radius);
    }
  `,
})
export class EstoreComponent {
  readonly key = input.required<string>();
  /**
   * Read once, from the route's data. The plain 'store/:key' route sets none, and then the
   * enterprise's settings decide which variant is shown.
   */
  readonly #variant = inject(ActivatedRoute).snapshot.data['variant'] as StoreVariant | undefined;
  readonly #options = inject(ConfigOptionsService);
  readonly #rest = inject(AuthService);
  readonly #logger = inject(LoggerService);
  /**
   * Has to be called here, while the component is being built, because it injects; the loader that
   * uses the result runs outside that context.
   */
  readonly #siteAddress = siteAddresses();

  protected readonly keys = [...STORE_PAGES.keys()];
  protected readonly page = computed(() => storePage(this.key()));
  /**
   * The page is the resource's parameter, so another tab starts a new load and the result of the
   * one it replaces is dropped. Calling reload() repeats the load for the same page.
   */
  protected readonly address = resource({ params: this.page, loader: ({ params }) => this.#getEstoreSettings(params) });

  async #getEstoreSettings(page: StorePage): Promise<string | undefined> {
    const isOwnStore = this.#variant === 'enterprise_estore';
    try {
      const enterpriseId = session.selectedEnterpriseId;
      const { rows } = await lastValueFrom(this.#options.getAll(STORE_OPTION, enterpriseId, true));
      // The enterprise's own store reads the last row and the others read the first: of two rows,
      // 'enterprise_estore' gets the second. With a single row both get the same, and with none
      // the settings are undefined.
      const settings = rows.at(isOwnStore ? -1 : 0)?.configoption_json as Partial<StoreSettings> | undefined;
      const variant = this.#variant ?? chosenVariant(settings?.estoreConfigOptions);
      // The address is stored under the variant's name with '_url' added, so 'vorlan_estore' reads
      // 'vorlan_estore_url'. A new variant has to keep to this naming.
      const store = variant && this.#siteAddress(settings?.estoreConfigOptions?.[`${variant}_url`]);
      // The order spares requests: without a store address nothing is signed in, and a page that
      // doesn't need it passes false instead of sign-in values.
      return store && storePageAddress(store, page, page.signsIn && (await this.#signIn()));
    } catch (error) {
      // Logs and then throws again. If the error ended here, the resource would resolve to
      // undefined and the page would say that no store is set up, instead of offering a retry.
      this.#logger.setLoggerError('EstoreComponent', isOwnStore ? 'getUrl' : 'getEstoreSettings', error);
      throw error;
    }
  }

  /** Guests get no token. */
  async #signIn(): Promise<Record<string, string>> {
    const reply = await this.#rest.write<{ token?: string }>('POST', 'api/v1/storesignin', {});
    // The reply is spread last, so anything it contains wins over the theme set here. A reply
    // without a token leaves just the theme and what else came with it.
    return { theme: environment.estore.theme, ...reply };
  }
}
