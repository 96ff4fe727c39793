import { Component, inject } from '@angular/core';
import { MAT_BOTTOM_SHEET_DATA, MatBottomSheetRef } from '@angular/material/bottom-sheet';
import { MatListModule } from '@angular/material/list';
import { TranslatePipe } from '@ngx-translate/core';
import type { SheetEntry } from './action-sheet.ts';

@Component({
  selector: 'app-action-sheet',
  imports: [MatListModule, TranslatePipe],
  template: `
    <mat-action-list class="actionsheet">
      @for (entry of entries; track entry) {
        <button mat-list-item (click)="sheet.dismiss(entry)">
          @if (entry.icon) {
            <i matListItemIcon class="fas fa-{{ entry.icon }}" aria-hidden="true"></i>
          }
          <span matListItemTitle>{{ entry.text | translate }}</span>
        </button>
      }
      <button mat-list-item (click)="sheet.dismiss()">{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
    </mat-action-list>
  `,
})
export class ActionSheetComponent {
  readonly entries = inject<readonly SheetEntry[]>(MAT_BOTTOM_SHEET_DATA);
  readonly sheet = inject<MatBottomSheetRef<unknown, SheetEntry>>(MatBottomSheetRef);
}
