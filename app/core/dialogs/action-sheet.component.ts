import { Component, inject } from '@angular/core';
import { MAT_BOTTOM_SHEET_DATA, MatBottomSheetRef } from '@angular/material/bottom-sheet';
import { MatListModule } from '@angular/material/list';
import { TranslatePipe } from '@ngx-translate/core';
import type { SheetEntry } from './action-sheet.ts';
import { ArrowKeysDirective } from './arrow-keys.directive.ts';
import { DangerDirective } from './danger.directive.ts';
import { placeMenu } from './menu-place.ts';

const CANCEL = 'COMMON_BUTTONS.BUTTON_CANCEL';

@Component({
  selector: 'app-action-sheet',
  imports: [ArrowKeysDirective, DangerDirective, MatListModule, TranslatePipe],
  template: `
    @if (data.title) {
      <h2>{{ data.title }}</h2>
    }
    <mat-action-list appArrowKeys class="actionsheet">
      @for (entry of data.entries; track entry) {
        <button mat-list-item [appDanger]="entry.icon" (click)="sheet.dismiss(entry)">
          @if (entry.icon) {
            <i matListItemIcon class="fas fa-{{ entry.icon }}" aria-hidden="true"></i>
          }
          <span matListItemTitle>{{ entry.text | translate }}</span>
        </button>
      }
      <button mat-list-item (click)="sheet.dismiss()">
        @if (data.entries[0]?.icon) {
          <i matListItemIcon class="fas fa-xmark" aria-hidden="true"></i>
        }
        <span matListItemTitle>{{ dismissal | translate }}</span>
      </button>
    </mat-action-list>
  `,
  styles: `
    h2 {
      padding: 12px 16px;
      border-bottom: 1px solid var(--line-color);
      font-size: 1rem;
      font-weight: 600;
      overflow-wrap: anywhere;
    }
    .actionsheet i {
      width: 1.5rem;
      height: 1.5rem;
      margin-inline: 16px 12px;
      font-size: 1rem;
      display: grid;
      place-items: center;
    }
  `,
})
export class ActionSheetComponent {
  readonly data = inject<{ entries: readonly SheetEntry[]; title: string }>(MAT_BOTTOM_SHEET_DATA);
  readonly sheet = inject<MatBottomSheetRef<unknown, SheetEntry>>(MatBottomSheetRef);
  /** Not a second Cancel beside the one that cancels the record. */
  protected readonly dismissal = this.data.entries.some(({ text }) => text === CANCEL)
    ? 'COMMON_BUTTONS.BUTTON_CLOSE'
    : CANCEL;

  constructor() {
    placeMenu();
  }
}
