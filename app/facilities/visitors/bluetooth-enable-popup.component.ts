import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { stored } from '../../core/local-storage.ts';
import { Bluetooth } from '../../core/platform/bluetooth.ts';

/** Asks the person to turn Bluetooth on, and closes with whether it is. */
@Component({
  selector: 'app-bluetooth-enable-popup',
  imports: [MatButtonModule, MatDialogModule, MatProgressSpinnerModule, TranslatePipe],
  template: `
    <div class="picture" [style.background-image]="backGroundImageDisplay">
      @if (loginImgSrc) {
        <img [src]="loginImgSrc" alt="" />
      }
    </div>
    <h2 mat-dialog-title>{{ 'BLUETOOTH.WELCOME' | translate }}</h2>
    <mat-dialog-content>
      <p>
        {{ 'BLUETOOTH.TURN_ON' | translate }}<br />{{ 'BLUETOOTH.TO_GUIDE' | translate }}<br />
        {{ 'BLUETOOTH.THROUGHOUT' | translate }}
      </p>
      @if (state() === 'asking') {
        <mat-spinner diameter="32" [attr.aria-label]="'BLUETOOTH.ENABLE' | translate" />
      } @else if (state() === 'still off') {
        <p class="fault" role="alert">{{ 'BLUETOOTH.STILL_OFF' | translate }}</p>
      }
      <button matButton="filled" type="button" [disabled]="state() === 'asking'" (click)="enableBluetooth()">
        <i class="fas fa-tower-broadcast" aria-hidden="true"></i>{{ 'BLUETOOTH.ENABLE' | translate }}
      </button>
      <button matButton type="button" (click)="checkAndOpenLaunchPage()">
        <i class="fas fa-clock" aria-hidden="true"></i> {{ 'BLUETOOTH.LATER' | translate }}
      </button>
    </mat-dialog-content>
  `,
  styles: `
    :host {
      text-align: center;
    }
    .picture {
      display: grid;
      place-items: center;
      height: 144px;
      background-position: center bottom;
      background-size: cover;
    }
    img {
      max-width: 60%;
      max-height: 72px;
    }
    mat-dialog-content {
      display: grid;
      justify-items: center;
      gap: 12px;
    }
  `,
})
export class BluetoothEnablePopupComponent {
  readonly #bluetooth = inject(Bluetooth);
  readonly #dialog = inject<MatDialogRef<unknown, boolean>>(MatDialogRef);

  protected readonly backGroundImageDisplay = `url("${inject(EnterpriseLook).getBackGroundImage()}")`;
  protected readonly loginImgSrc = stored(storageKeysEnum.ENTERPRISE_LOGIN_LOGO);
  protected readonly state = signal<'new' | 'asking' | 'still off'>('new');

  protected async enableBluetooth(): Promise<void> {
    this.state.set('asking');
    // Declining the device's own question rejects; the check below tells the outcome either way.
    await this.#bluetooth.requestOn().catch(() => undefined);
    if (await this.#bluetooth.isOn()) this.#dialog.close(true);
    else this.state.set('still off');
  }

  protected checkAndOpenLaunchPage(): void {
    this.#dialog.close(false);
  }
}
