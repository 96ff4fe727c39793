import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { PolicyComponent, type PolicyKind } from './policy.component.ts';

@Component({
  selector: 'app-policy-dialog',
  imports: [MatButtonModule, MatDialogModule, PolicyComponent, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'POLICIES.' + kind | translate }}</h2>
    <mat-dialog-content><app-policy [kind]="kind" /></mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
})
export class PolicyDialogComponent {
  protected readonly kind = inject<PolicyKind>(MAT_DIALOG_DATA);
}
