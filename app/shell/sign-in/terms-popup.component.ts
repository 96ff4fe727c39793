import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { LoginReply } from '../../core/session/session-service.ts';
import { PolicyComponent } from '../public/policy.component.ts';

/** Asks a person to agree to the terms, which a device forgets when they log out. Closes with true when they do. */
@Component({
  selector: 'app-terms-popup',
  imports: [MatButtonModule, MatDialogModule, PolicyComponent, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'POLICIES.WELCOME' | translate: { name } }}</h2>
    <mat-dialog-content>
      <p>{{ 'POLICIES.AGREE_FIRST' | translate }}</p>
      @for (kind of kinds; track kind) {
        <details [open]="kind === 'TERMS'">
          <summary>{{ 'POLICIES.' + kind | translate }}</summary>
          <app-policy [kind]="kind" />
        </details>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton [mat-dialog-close]="false">{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      <button matButton="filled" [mat-dialog-close]="true" cdkFocusInitial>
        {{ 'COMMON_BUTTONS.BUTTON_ACCEPT' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    details {
      margin-top: 16px;
    }
    summary {
      margin-bottom: 8px;
    }
  `,
})
export class TermsPopupComponent {
  protected readonly name = inject<{ data: LoginReply }>(MAT_DIALOG_DATA).data.body?.user.f_name;
  protected readonly kinds = ['TERMS', 'PRIVACY', 'COOKIES'] as const;
}
