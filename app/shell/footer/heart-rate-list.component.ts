import { Component, DestroyRef, inject, signal, type WritableSignal } from '@angular/core';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable, race, timer } from 'rxjs';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { CAMSECONDS, HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { session } from '../../core/session/session.ts';

/** Takes the heart rate, from a wearable or with the camera. */
@Component({
  selector: 'app-heart-rate-list',
  imports: [MatProgressBarModule, TranslatePipe],
  template: `
    <button type="button" [disabled]="bandClickTimer() < seconds" (click)="bandclick()">
      @if (bandClickTimer() === seconds) {
        <i class="fas fa-heart-pulse" aria-hidden="true"></i>
      } @else {
        <mat-progress-bar [value]="(bandClickTimer() * 100) / seconds" aria-hidden="true" />
      }
      {{ 'SHELL.HEART_RATE_WEARABLE' | translate }}
    </button>
    <button type="button" [disabled]="maxTime() < seconds" (click)="cameraClick()">
      @if (maxTime() === seconds) {
        <i class="fas fa-camera" aria-hidden="true"></i>
      } @else {
        <mat-progress-bar [value]="(maxTime() * 100) / seconds" aria-hidden="true" />
      }
      {{ 'SHELL.HEART_RATE_CAMERA' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: block;
      padding: 4px;
      border: 1px solid var(--line-color);
      border-radius: 12px;
      background: var(--surface-color);
      box-shadow: 0 8px 28px rgb(0 0 0 / 18%);
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: 8px 16px;
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: var(--body-text-color);
    }
    i,
    mat-progress-bar {
      width: 32px;
      text-align: center;
    }
  `,
})
export class HeartRateListComponent {
  readonly #devices = inject(HealthDeviceService);
  readonly #notices = inject(UiUtilsService);
  readonly #timers = new Set<ReturnType<typeof setInterval>>();
  protected readonly seconds = CAMSECONDS;
  /** The seconds that are left of a reading; the full number while there is none. */
  protected readonly bandClickTimer = signal(CAMSECONDS);
  protected readonly maxTime = signal(CAMSECONDS);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#timers.forEach(clearInterval));
  }

  async bandclick(): Promise<void> {
    if (!session.hasSelectedEnterprise) return this.toastMsgForEnterpriseSelection();
    if (!(await this.#devices.reachDevice()) || !this.#devices.deviceSupportsHR()) return this.toastMsgForDeviceCheck();
    if (this.#devices.getBLEHR()) await this.#show(this.#devices.subjectBLEHR, this.bandClickTimer);
  }

  async cameraClick(): Promise<void> {
    if (!this.#devices.getCAMHR()) return;
    this.toastMsgForCAMHR();
    await this.#show(this.#devices.subjectCAMHR, this.maxTime);
  }

  toastMsgForCAMHR(): void {
    this.#notices.displayNotice('COMMON_TOAST_MESSAGES.TOAST_MESSAGE_CAMERA_HEARTRATE', 5000);
  }
  toastMsgForDeviceCheck(): void {
    this.#notices.displayNotice('COMMON_VALIDATION_MESSAGES.VALID_DEVICE_CONNECTION', 5000);
  }
  toastMsgForEnterpriseSelection(): void {
    this.#notices.displayNotice('COMMON_VALIDATION_MESSAGES.VALID_ENTERPRISE_SELECTION', 2000);
  }

  /** Counts down until the reading is there, or for as long as one may take. */
  async #show(readings: Observable<[string, string]>, left: WritableSignal<number>): Promise<void> {
    const countdown = setInterval(() => left.update((seconds) => Math.max(0, seconds - 1)), 1000);
    this.#timers.add(countdown);
    left.update((seconds) => seconds - 1);
    await firstValueFrom(race(readings, timer(CAMSECONDS * 1000)));
    clearInterval(countdown);
    left.set(CAMSECONDS);
  }
}
