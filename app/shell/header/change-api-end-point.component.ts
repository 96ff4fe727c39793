import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { MatRadioModule } from '@angular/material/radio';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { API_END_POINT, INSTANCES } from '../../core/environment.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { SignOut } from '../menus/sign-out.ts';

/** Lets support staff use the app with another of its servers. */
@Component({
  selector: 'app-change-api-end-point',
  imports: [MatButtonModule, MatDialogModule, MatRadioModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'SHELL.CHANGE_SERVER' | translate }}</h2>
    <mat-dialog-content>
      <p>{{ 'SHELL.CHANGE_SERVER_TEXT' | translate }}</p>
      <mat-radio-group
        [attr.aria-label]="'SHELL.CHANGE_SERVER' | translate"
        [value]="chosen()"
        (change)="chosen.set($event.value)"
      >
        @for (instance of instances; track instance.name) {
          <mat-radio-button [value]="instance.name"
            >{{ instance.name.toUpperCase() }} <small>{{ instance.apiUrl }}</small></mat-radio-button
          >
        }
      </mat-radio-group>
      @if (unreachable()) {
        <p class="error" role="alert">{{ 'SHELL.SERVER_UNREACHABLE' | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      <button matButton="filled" type="button" [disabled]="chosen() === current || checking()" (click)="submit()">
        {{ 'COMMON_BUTTONS.BUTTON_SUBMIT' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    mat-radio-group {
      display: flex;
      flex-direction: column;
    }
    small {
      margin-inline-start: 4px;
      color: var(--muted-text-color);
    }
    .error {
      color: var(--danger-color);
    }
  `,
})
export class ChangeApiEndPointComponent {
  readonly #signOut = inject(SignOut);
  readonly #endPoint = inject(API_END_POINT);
  protected readonly instances = Object.entries(inject(INSTANCES)).map(([name, { apiUrl }]) => ({ name, apiUrl }));
  protected readonly current = this.instances.find(({ apiUrl }) => apiUrl === this.#endPoint)?.name ?? '';
  protected readonly chosen = signal(this.current);
  protected readonly checking = signal(false);
  protected readonly unreachable = signal(false);

  /** Switch only to a server that responds. Sessions are per server, so this one ends. */
  async submit(): Promise<void> {
    const { name, apiUrl } = this.instances.find((instance) => instance.name === this.chosen())!;
    this.checking.set(true);
    this.unreachable.set(false);
    try {
      await fetch(`${apiUrl}api/v1/ipaddress`, { mode: 'no-cors' });
    } catch {
      this.unreachable.set(true);
      this.checking.set(false);
      return;
    }
    this.#signOut.logout();
    LocalStorageUtils.storeValue(storageKeysEnum.SELECTED_INSTANCE, name);
    LocalStorageUtils.storeValue(storageKeysEnum.API_END_POINT, apiUrl);
    location.assign('/login');
  }
}
