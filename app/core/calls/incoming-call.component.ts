import { Component, computed, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { CallSignal } from '../../../domain/messaging/call-signals.ts';

export const callerName = ({ user }: CallSignal) => [user?.f_name, user?.l_name].filter(Boolean).join(' ');

/** Closes with true for an answer and false for a refusal. */
@Component({
  selector: 'app-incoming-call',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ name }}</h2>
    <mat-dialog-content>
      <p>{{ 'CALL.INCOMING_CALL' | translate }}</p>
      @if (others()) {
        <p class="others">{{ others() }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions>
      <button matButton="outlined" [mat-dialog-close]="false">
        <i class="fas fa-phone-slash" aria-hidden="true"></i> {{ 'CALL.DECLINE' | translate }}
      </button>
      <button matButton="filled" [mat-dialog-close]="true">
        <i class="fas fa-phone" aria-hidden="true"></i> {{ 'CALL.ANSWER' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    p { margin: 0; }
    .others { margin-top: 4px; color: var(--muted-text-color); }
    mat-dialog-actions { gap: 12px; padding: 16px 24px 24px; }
    button { flex: 1; min-height: 48px; }
    i { margin-inline-end: 8px; }
  `,
})
export class IncomingCallComponent {
  readonly #call = inject<CallSignal>(MAT_DIALOG_DATA);
  readonly name = callerName(this.#call);
  /** The group, or who else is called. */
  readonly others = computed(() => {
    const { group, usernames } = this.#call;
    return (typeof group === 'object' ? group?.group_name : group) || usernames;
  });
}
