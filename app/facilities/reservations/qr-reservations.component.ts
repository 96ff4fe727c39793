import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { LoggerService } from '../../core/logger.ts';
import type { KeptPage } from '../../core/navigation/route-reuse.ts';
import { Platform } from '../../core/platform/platform.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { PageActionsComponent } from '../../framework/header/page-actions.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { PageContexts } from '../../framework/kinds/page-context.ts';
import { headerActionsOf, headerItemsOf } from '../../framework/lists/header-actions.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { FacilitiesService } from '../sites/facilities-service.ts';
import { QrScanDialogComponent, type ScanResult } from './qr-scan-dialog.component.ts';
import { ReservationsService } from './reservations-service.ts';
import { reservationsOfFacility } from './reservations.ts';

/** At the door, what is on now and what comes next belong on one tab. */
const scannedReservations = mount(reservationsOfFacility, {
  base: reservationsOfFacility.base,
  paths: reservationsOfFacility.paths,
  list: {
    tabs: [
      { label: 'QR_SCANNER.CURRENT', name: 'OPEN' },
      { label: 'COMMON_FIELDS.CLOSED', name: 'CLOSED' },
    ],
    fetch: ({ enterprise, parent, query }) =>
      inject(ReservationsService).getQRScannerReservation(enterprise.enterprise_id, parent!._id, query),
  },
});

/** The reservations of the facility whose code is on the first line of a scanned QR code. */
@Component({
  selector: 'app-qr-reservations',
  imports: [ButtonComponent, PageActionsComponent, PageheaderComponent, RecordListComponent, TranslatePipe],
  template: `
    <app-pageheader [pageTitle]="titles()">
      @if (facility()) {
        <app-page-actions
          besideTitle
          [actionsList]="pageActions()"
          (selectedAction)="list()?.runHeaderAction($event.actionName)"
        />
      }
    </app-pageheader>
    <div class="scan" [class.alone]="!facility()">
      <i class="fas fa-qrcode" aria-hidden="true"></i>
      <app-button label="QR_SCANNER.SCAN" [primary]="!facility()" (buttonOnClick)="goToQrScan()" />
      @if (notice()) {
        <p role="alert">{{ notice() | translate }}</p>
      }
    </div>
    @if (facility(); as found) {
      <app-record-list [kind]="kind" [parent]="found" toolbar="false" />
      <app-page-actions
        [isFabDisplay]="true"
        [actionsList]="pageActions()"
        (selectedAction)="list()?.runHeaderAction($event.actionName)"
      />
    }
  `,
  styles: `
    .scan {
      display: flex;
      align-items: center;
      gap: 16px;
      margin-bottom: 8px;
    }
    i {
      color: var(--muted-text-color);
      font-size: 2rem;
    }
    .alone {
      flex-direction: column;
      padding: 48px 16px;
      text-align: center;
    }
    .alone i {
      font-size: 8rem;
    }
  `,
})
export class QrReservationsComponent implements KeptPage {
  readonly #dialogs = inject(MatDialog);
  readonly #facilities = inject(FacilitiesService);
  readonly #contexts = inject(PageContexts);
  readonly #route = inject(ActivatedRoute);
  readonly #logger = inject(LoggerService);
  readonly #isHandheld = inject(Platform).isHandheld();
  readonly #isPhoneWindow = inject(Screen).phoneWindow;

  protected readonly kind = scannedReservations;
  protected readonly list = viewChild(RecordListComponent);
  protected readonly facility = signal<Facility | undefined>(undefined);
  protected readonly notice = signal('');
  protected readonly titles = computed(() => {
    const name = this.facility()?.facility_display_name;
    return [name ? { value: name } : { key: 'QR_SCANNER.TITLE' }];
  });
  protected readonly pageActions = computed(() =>
    headerItemsOf(headerActionsOf(this.#contexts.of(this.kind, this.#route, this.facility()), this.#contexts)),
  );

  entered(): void {
    void this.list()?.refresh();
  }
  renew(): Promise<void> | undefined {
    return this.list()?.renew();
  }

  protected async goToQrScan(): Promise<void> {
    if (!this.#isHandheld && !this.#isPhoneWindow()) return this.notice.set('QR_SCANNER.PHONES_ONLY');
    this.notice.set('');
    const scanning = this.#dialogs.open<unknown, void, ScanResult>(QrScanDialogComponent, { width: '420px' });
    const result = await firstValueFrom(scanning.afterClosed());
    // Whoever closes the camera goes on with the room that they had.
    if (!result) return;
    this.facility.set(undefined);
    if ('text' in result) return this.#find(result.text.split('\n')[0]!.trim());
    const isRefused = (result.failure as Error).name === 'NotAllowedError';
    if (isRefused) console.log('camera permission denied');
    else console.log('Error is', result.failure);
    this.notice.set(isRefused ? 'QR_SCANNER.CAMERA_REFUSED' : 'QR_SCANNER.NO_CAMERA');
  }

  async #find(code: string): Promise<void> {
    try {
      // An empty code would filter nothing, and so find the first facility.
      const found = code
        ? await this.#facilities.getFacilityScanDetails(session.selectedEnterpriseId, code)
        : undefined;
      this.facility.set(found?.rows[0]);
      if (!this.facility()) this.notice.set('QR_SCANNER.NO_FACILITY');
    } catch (error) {
      this.#logger.setLoggerError('QrReservationsComponent', 'getFacilityScanDetails', error);
      this.notice.set('LISTS.FAILED');
    }
  }
}
