import { booleanAttribute, Component, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import type { Params } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Screen } from '../../core/screen.ts';
import type { Offer } from '../actions/offers.ts';
import { RecordActions } from '../actions/record-actions.ts';
import type { PageTitleItem } from '../header/page-header-items.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import { AvatarComponent } from '../table/avatar.component.ts';
import type { ListRow } from '../table/list-row.ts';

/** The title line of a record's page, with its related pages, its pen and the phone's sheet. The page provides the actions. */
@Component({
  selector: 'app-record-header',
  imports: [AvatarComponent, MatButtonModule, PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader
      [pageName]="page()"
      [pageTitle]="titles()"
      [selectedMenuId]="menuQuery()['selectedMenuId']"
      [selectedSubMenuId]="menuQuery()['selectedSubMenuId']"
      [showDependencySubMenu]="true"
      [isNamedBelow]="isNamedBelow()"
      [class.unread]="!record()"
      [isEditActionEnable]="!!edit()"
      (editClicked)="actions.perform(edit()!, record()!)"
    >
      @if (face()?.imageDisplay || (face()?.imageDisplay === null && !isPhone())) {
        <app-avatar beforeTitle zooms [picture]="face()!.imageDisplay" [name]="face()!.imageName" />
      }
      @if (face()?.badge; as badge) {
        <span belowTitle class="badge tone-{{ badge.tone }}">{{ badge.text }}</span>
      }
      @if (isPhone() && record() && hasSheet()) {
        <button
          besideTitle
          matIconButton
          type="button"
          aria-haspopup="dialog"
          [attr.aria-label]="'COMMON_FIELDS.ACTIONS' | translate"
          (click)="actions.openSheet(record()!, 'view')"
        >
          <i class="fas fa-ellipsis-vertical" aria-hidden="true"></i>
        </button>
      }
    </app-pageheader>
  `,
  styles: `
    :host {
      display: contents;
    }
    app-pageheader {
      margin-bottom: 0;
    }
    app-avatar {
      flex: none;
      width: 56px;
      margin-inline: 4px 8px;
    }
    /* In line with the pen, however tall a button is here. */
    button {
      align-self: start;
      margin-block: calc((44px - var(--mat-icon-button-state-layer-size, 44px)) / 2);
    }
    .badge {
      display: inline-block;
      margin-top: 4px;
    }
  `,
})
export class RecordHeaderComponent {
  readonly page = input<PageKind>();
  readonly titles = input.required<readonly PageTitleItem[]>();
  readonly menuQuery = input.required<Params>();
  readonly record = input<StoredRecord>();
  readonly edit = input<Offer>();
  readonly hasSheet = input(true);
  readonly isNamedBelow = input(false, { transform: booleanAttribute });
  /** How the record looks in its list. */
  readonly face = input<ListRow>();

  protected readonly actions = inject(RecordActions);
  protected readonly isPhone = inject(Screen).phoneWindow;
}
